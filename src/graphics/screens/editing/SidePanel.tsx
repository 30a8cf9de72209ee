/*
 * Frames its children as a named region with a title bar and a close button. It holds no open
 * state: the button calls `onClose`, and the parent must stop rendering the panel.
 */
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div, type DivProps } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { TitleHeading } from '@/design/foundation/text/Headings'

/**
 * `width` and `testId` pass through `box` to the outer column.
 */
interface SidePanelProps extends PropsWithChildren, Pick<DivProps, 'width' | 'testId'> {
  title: string
  onClose: () => void
}

/** A panel beside an editor's canvas: a column of full height under a bar with its close button. */
export function SidePanel({ title, onClose, children, ...box }: SidePanelProps) {
  const { t } = useTranslation()
  return (
    <Column role="region" aria-label={title} {...box}>
      <Bar>
        <TitleHeading role="heading" aria-level={2} textTransform="uppercase">
          {title}
        </TitleHeading>
        <Button
          variant="tertiary"
          aria-label={t('t3236')}
          iconProps={{ glyph: ICON.CLOSE, size: 24 }}
          size={42}
          p={0}
          onClick={onClose}
        />
      </Bar>
      {children}
    </Column>
  )
}

const Column = styled(Div)`
  display: flex;
  flex-direction: column;
  max-width: 100%;
  height: 100%;
  background: ${({ theme }) => theme.palette.common.white};
`

/**
 * `flex: none` keeps the bar at its height when the children need more room than the column has.
 * With `border-box` the bottom border counts within `commandBarHeight`, so the bar does not grow
 * by that pixel.
 */
const Bar = styled(Div)`
  display: flex;
  flex: none;
  align-items: center;
  justify-content: space-between;
  box-sizing: border-box;
  height: ${({ theme }) => theme.shape.commandBarHeight}px;
  padding: 0 ${({ theme }) => theme.spacing.xxs}px 0 ${({ theme }) => theme.spacing.md}px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.grey[20]};
`
