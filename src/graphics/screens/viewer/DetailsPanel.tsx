/*
 * Draws the scrolling side panel of a viewer, with a titled header over whatever sections the
 * caller passes in. Closing it only sets the open state in the viewer's context, so whoever reads
 * that state has to take the panel away. A section adds a heading bar with an optional action
 * above its own content.
 */
import type { PropsWithChildren, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'

/** The frame of what a viewer tells about the selected label. It fills its parent. */
export function DetailsPanel({ children }: PropsWithChildren) {
  const { t } = useTranslation()
  const { setPanelOpen } = useGraphicViewer()
  return (
    <Panel aria-label={t('t3000')} data-testid="graphic-details">
      <Header>
        <h2>{t('t3000')}</h2>
        <Button
          variant="tertiary"
          aria-label={t('t3236')}
          iconProps={{ glyph: ICON.CLOSE, size: 32 }}
          onClick={() => setPanelOpen(false)}
          styles={{ root: { width: 42, height: 42, padding: 0 } }}
        />
      </Header>
      {children}
    </Panel>
  )
}

interface DetailsSectionProps extends PropsWithChildren {
  /** With another one, the content begins anew. */
  id: string
  title: string
  action?: ReactNode
}

export function DetailsSection({ id, title, action, children }: DetailsSectionProps) {
  // The key is on the inner div, so another `id` makes React drop that div and all state beneath
  // it, while the section itself stays mounted. Without it, the children would carry their state
  // from one label to the next.
  return (
    <div key={id}>
      <Heading>
        <h3 title={title}>{title}</h3>
        {action}
      </Heading>
      {children}
    </div>
  )
}

const Panel = styled('section')`
  position: relative;
  height: 100%;
  overflow: hidden auto;
`

const Header = styled('div')`
  display: flex;
  align-items: center;
  justify-content: space-between;
  height: 50px;
  padding: 0 4px 0 ${({ theme }) => theme.spacing.sm}px;
  h2 {
    margin: 0;
    font: inherit;
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
    letter-spacing: 0.04em;
    text-transform: uppercase;
  }
`

/**
 * The title takes the width that the action leaves and is cut with an ellipsis, which is why the
 * h3 also carries the full text as its tooltip.
 */
const Heading = styled('div')`
  display: flex;
  align-items: center;
  height: 42px;
  padding: 0 4px 0 ${({ theme }) => theme.spacing.sm}px;
  background: ${({ theme }) => theme.palette.action.hover};
  h3 {
    flex: 1;
    margin: 0;
    overflow: hidden;
    font: inherit;
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
    text-overflow: ellipsis;
    white-space: nowrap;
  }
`
