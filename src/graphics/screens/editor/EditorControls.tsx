/*
 * Provides the buttons an editor adds to its canvas: saving, reopening the property panel, and
 * setting a background picture. Their state and actions come from the canvas through the control
 * props, and a particular editor adds its own buttons as children.
 */
import { type PropsWithChildren, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useModal } from '@/runtime/modals/useModal'
import { createBackgroundNode } from '@/unit/graphics/model/graphNode'
import { type BackgroundPicture, BackgroundUploadModal } from '../editing/BackgroundUploadModal'
import { UnsavedChangesDot } from '../frame/UnsavedChangesDot'
import { CanvasButton, CanvasControls } from '../node-graph/CanvasControls'
import type { CanvasControlsProps } from '../node-graph/canvasProps'

interface EditorControlsProps extends CanvasControlsProps, PropsWithChildren {
  /** Why this view cannot be saved. */
  saveRefusal?: string
}

/**
 * While `pending`, the spinner takes the place of the icon and the button is disabled, so a second
 * click cannot start another save. A `saveRefusal` disables it as well and shows as its title. The
 * dot for unsaved changes waits until no save is running.
 */
export function EditorControls(props: EditorControlsProps) {
  const { execute, pending, hasChanges, panelOpen, selectFirstRule, saveRefusal } = props
  const { t } = useTranslation()
  return (
    <CanvasControls fit={props.fit}>
      {props.children}
      <CanvasButton
        label={t('t266')}
        title={saveRefusal}
        glyph={pending ? undefined : ICON.SAVE}
        disabled={pending || Boolean(saveRefusal)}
        onClick={execute}
      >
        {pending && <Spinner size={SpinnerSize.xxSmall} styles={{ circle: { size: 16 } }} />}
        {!pending && hasChanges && <UnsavedChangesDot />}
      </CanvasButton>
      {!panelOpen && (
        <CanvasButton label={t('t2222')} glyph={ICON.SETTINGS} onClick={selectFirstRule} />
      )}
    </CanvasControls>
  )
}

export function BackgroundButton({
  getNodes,
  setNodes,
  onBackgroundImageChange,
}: CanvasControlsProps) {
  const { t } = useTranslation()
  const findBackground = () => getNodes().find(({ data }) => data.isBackgroundImage)

  function onPicture({ image, width, height }: BackgroundPicture) {
    const former = findBackground()
    const made = createBackgroundNode(image, width, height)
    // A new picture takes over the id and position of the former one, so it appears in the same
    // place. The rest comes from the new node.
    const background = former ? { ...made, id: former.id, position: former.position } : made
    // The filter removes the former background, whose id the new one has taken. Without it two
    // nodes would share an id.
    setNodes([background, ...getNodes().filter(({ id }) => id !== background.id)])
    onBackgroundImageChange()
  }

  const [currentSize, setCurrentSize] = useState({})
  const [openDialog] = useModal(BackgroundUploadModal, { onPicture, currentSize })
  function open() {
    // Looked up on the click, as the nodes may have changed since the last render. Without a
    // background both sizes are undefined.
    const { width, height } = findBackground()?.data ?? {}
    setCurrentSize({ width, height })
    openDialog()
  }

  return <CanvasButton label={t('t3200')} glyph={ICON.GRAPHICEDIT} onClick={open} />
}
