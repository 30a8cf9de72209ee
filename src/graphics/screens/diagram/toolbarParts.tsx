/*
 * Supplies the toolbar strip and the buttons that stand in it. The editors' toolbar sets its
 * children between a button for the point tree, there when the caller passes a way to open it, and
 * one for the right panel, there while the viewer's context has that panel closed. The save button
 * is built on the same icon button and trades its glyph for a spinner during a save.
 */
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '@/design/foundation/buttons/Button'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { TitleHeading } from '@/design/foundation/text/Headings'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { UnsavedChangesDot } from '../frame/UnsavedChangesDot'

/**
 * `flex: none` keeps the bar at the theme's height when its column runs short of space, and
 * `border-box` counts the bottom border within that height.
 */
export const Toolbar = styled(Div)`
  display: flex;
  flex: none;
  align-items: center;
  justify-content: flex-end;
  box-sizing: border-box;
  height: ${({ theme }) => theme.shape.commandBarHeight}px;
  padding: 0 ${({ theme }) => theme.spacing.xxs}px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.grey[20]};
`

interface EditorToolbarProps extends PropsWithChildren {
  viewName: string
  /** While the point tree is closed. */
  openTree?: () => void
}

/** The view's name and the editor's buttons, between those that bring a closed panel back. */
export function EditorToolbar({ viewName, openTree, children }: EditorToolbarProps) {
  const { t } = useTranslation()
  const { panelOpen, setPanelOpen } = useGraphicViewer()
  return (
    <Toolbar>
      {openTree && <ToolButton label={t('t895')} glyph={ICON.NO_EQUIPMENT} onClick={openTree} />}
      <TitleHeading
        role="heading"
        aria-level={2}
        title={viewName}
        flex={1}
        minWidth={0}
        mx="12px"
        {...singleLineStyles}
      >
        {viewName}
      </TitleHeading>
      {children}
      {!panelOpen && (
        <ToolButton label={t('t2222')} glyph={ICON.SETTINGS} onClick={() => setPanelOpen(true)} />
      )}
    </Toolbar>
  )
}

/**
 * `frontComponent` is for a button that shows an element of its own instead of a glyph, as the
 * save button does with its spinner.
 */
interface ToolButtonProps
  extends Pick<ButtonProps, 'onClick' | 'disabled' | 'title' | 'frontComponent'> {
  label: string
  glyph?: string
}

/**
 * The label is the accessible name in any case, while `title` may say something else. Without a
 * glyph no icon props are passed at all.
 */
export function ToolButton({ label, glyph, ...button }: ToolButtonProps) {
  return (
    <Button
      iconOnly
      keepsFocus
      variant="tertiary"
      aria-label={label}
      title={button.title ?? label}
      iconProps={glyph ? { glyph, size: 24 } : undefined}
      styles={{ root: { flex: 'none', width: 42, height: 42 } }}
      {...button}
    />
  )
}

interface SaveButtonProps {
  /** Nothing while the drawing is not shown yet. */
  onSave?: () => void
  isSaving?: boolean
  hasChanges?: boolean
  /** Why this view cannot be saved. */
  refusal?: string
}

/**
 * A missing `onSave`, a running save or a refusal each disables the button. The refusal replaces
 * the tooltip, so the user can read the reason there. The dot for unsaved changes is held back
 * during a save and returns afterwards if `hasChanges` is still true.
 */
export function SaveButton({ onSave, isSaving, hasChanges, refusal }: SaveButtonProps) {
  const { t } = useTranslation()
  const spinner = <Spinner size={SpinnerSize.xxSmall} styles={{ circle: { size: 20 } }} />
  return (
    <Div position="relative" flex="none">
      <ToolButton
        label={t('t266')}
        title={refusal ?? t('t266')}
        disabled={!onSave || isSaving || Boolean(refusal)}
        onClick={onSave}
        {...(isSaving ? { frontComponent: spinner } : { glyph: ICON.SAVE })}
      />
      {hasChanges && !isSaving && <UnsavedChangesDot />}
    </Div>
  )
}
