import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { EMPTY_VALUE } from '@/lib/text'

interface DeviceFactProps {
  label: string
  value: string | undefined
  isBold?: boolean
}

/** A read-only field, as wide as its text: a label above a value that can be selected and copied. */
export function DeviceFact({ label, value, isBold }: DeviceFactProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  return (
    <Div role="group" aria-label={label} minWidth={0} px={spacingPx(theme).sm}>
      <OneLine color={palette.text.secondary}>{label}</OneLine>
      <OneLine
        title={value}
        fontSize={typography.fontSizeBase}
        fontWeight={isBold && typography.fontWeightBold}
      >
        {value || EMPTY_VALUE}
      </OneLine>
    </Div>
  )
}

export function ProductCode({ code, link }: { code: string; link?: () => void }) {
  const { t } = useTranslation()
  return (
    <Div display="flex" alignItems="center" flex="none">
      <DeviceFact label={t('t3559')} value={code} />
      <Button
        variant="tertiary"
        padding={spacingPx(useTheme()).xs}
        iconProps={{ glyph: ICON.EXTERNAL, size: 16 }}
        toolTip={{ message: t('t3560'), placement: 'bottom', styles: { root: { width: 'auto' } } }}
        onClick={link}
      />
    </Div>
  )
}

export const OneLine = styled(Div).attrs(({ theme: { palette, typography } }) => ({
  color: palette.text.primary,
  fontFamily: typography.fontFamily,
  fontSize: typography.fontSizeSmall,
  lineHeight: 1.3,
  overflow: 'hidden',
  whiteSpace: 'nowrap',
  textOverflow: 'ellipsis',
}))``
