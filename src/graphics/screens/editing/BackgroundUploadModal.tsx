/*
 * Shows a dialog for choosing a background picture and hands the result to the caller. Its main
 * button opens the file picker; the chosen file is checked by type, read together with its size
 * and turned into a data address for `onPicture`. A refused type or a failed read shows an error
 * and does not call back. While a file is being read, both buttons are disabled.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { ICON } from '@/design/foundation/icons/glyphs'
import { P } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { toShortDataUrl } from '@/unit/graphics/drawing/styles'
import { readImageWithSize, SVG_IMAGE_TYPE } from '../../core/files/backgroundFile'
import { ACCEPTED_IMAGE_TYPES } from '../frame/constants'

export interface BackgroundPicture {
  /** A short data address. */
  image: string
  width: number
  height: number
  isSvg: boolean
}

interface BackgroundUploadModalProps extends ModalProps {
  onPicture: (picture: BackgroundPicture) => void
  /** Of the present background, which the new one should match. */
  currentSize?: { width?: string; height?: string }
  /** As soon as a file is chosen, whatever it turns out to be. */
  closesAtOnce?: boolean
}

const REFUSAL = { title: 't17' }

export function BackgroundUploadModal(props: BackgroundUploadModalProps) {
  const { isOpen, onClose, onPicture, currentSize, closesAtOnce } = props
  const { t } = useTranslation()
  const { showError } = useNotices()
  const [isReading, setReading] = useState(false)

  // With `closesAtOnce` the dialog closes before any check, so errors appear after it has gone.
  // Otherwise it closes only after `onPicture` was called, and a refused file leaves it open for
  // another try.
  async function take(file: File) {
    if (closesAtOnce) onClose()
    // The picker's `accept` is a hint to the browser that does not bind the user, so the type is
    // checked here as well.
    if (!ACCEPTED_IMAGE_TYPES.includes(file.type)) {
      return showError(`${file.name} ${t('t3205')}`, REFUSAL)
    }
    setReading(true)
    // Turning a failure into undefined lets the next line run in both cases; a rejection would
    // leave the buttons disabled.
    const picture = await readImageWithSize(file).catch(() => undefined)
    setReading(false)
    if (!picture) return showError('t4721', REFUSAL)

    const { base64, width, height } = picture
    onPicture({ image: toShortDataUrl(base64), width, height, isSvg: file.type === SVG_IMAGE_TYPE })
    if (!closesAtOnce) onClose()
  }

  const picker = useFilePicker({
    accept: '.png,.jpg,.jpeg,.svg',
    testId: 'background-upload',
    // Only the first file of a pick is taken.
    onPick: ([file]) => void take(file),
  })
  const { width: imageWidth, height: imageHeight } = currentSize ?? {}
  // The sizes are strings and may be missing. '800' and '600' pass, while '800' and '0' do not,
  // nor does a missing width, since it becomes NaN and NaN > 0 is false.
  const hasSize = Number(imageWidth) > 0 && Number(imageHeight) > 0
  // The leading space belongs to this part, so the sentence below has no double space when there
  // is no size to name.
  const size = hasSize ? ` ${t('t3848', { imageWidth, imageHeight })}` : ''

  return (
    <ActionDialog
      {...{ isOpen, onClose }}
      testId="background-upload-modal"
      glyph={ICON.GRAPHICEDIT}
      title={t('t3200')}
      width={460}
      isBusy={isReading}
      buttons={[
        { children: t('t45'), variant: 'secondary', disabled: isReading, onClick: onClose },
        {
          children: t('t810'),
          variant: 'primary',
          disabled: isReading,
          isWorking: isReading,
          onClick: picker.open,
        },
      ]}
    >
      <P mt={0}>{t('t3209')}</P>
      <P mb={0}>{t('t3210')}</P>
      <ul>
        <li>{currentSize ? `${t('t3211')}${size} ${t('t3849')}` : t('t3211')}</li>
        <li>{t('t3212')}</li>
      </ul>
      {picker.input}
    </ActionDialog>
  )
}
