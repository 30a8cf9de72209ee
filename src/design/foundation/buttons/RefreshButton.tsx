import { useTranslation } from 'react-i18next'
import { Spinner } from '../feedback/Spinner'
import { ICON } from '../icons/glyphs'
import { SpinnerSize } from '../theme/spinnerSize'
import { Button, type ButtonProps } from './Button'

/** For the far end of a bar. While it reads, it spins and takes no click. */
export function RefreshButton({ isReading, ...button }: ButtonProps & { isReading: boolean }) {
  const { t } = useTranslation()
  return (
    <Button
      variant="tertiary"
      aria-label={t('t60')}
      iconOnly
      {...(isReading
        ? { frontComponent: <Spinner size={SpinnerSize.xSmall} isInline /> }
        : { iconProps: { glyph: ICON.REFRESH } })}
      disabled={isReading}
      keepsFocus
      width={50}
      p={0}
      borderRadius={0}
      {...button}
    />
  )
}
