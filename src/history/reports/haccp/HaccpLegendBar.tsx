/*
 * Explains the markings of the HACCP table with two swatches and offers a button that leads to the
 * configuration. It holds no state: the colours come from the theme and the action from the
 * parent.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

/**
 * Without a handler the button stays visible but disabled, so the bar keeps its layout while the
 * parent has no target yet.
 */
export function HaccpLegendBar({ onGoToConfigClicked }: { onGoToConfigClicked?: () => void }) {
  const { t } = useTranslation()
  const { grey, divergingColors } = useTheme().palette
  // Overrides both fill and outline of the swatch, whereas the second swatch sets just its outline
  // and shows a dash.
  const defrost = {
    background: divergingColors.defrostFill[100],
    borderColor: divergingColors.defrostStroke[100],
  }
  return (
    <Bar>
      <Item>
        {t('t403')}
        <Swatch style={defrost} />
      </Item>
      <Item>
        {t('t3150')}
        <Swatch style={{ borderColor: grey[20] }}>-</Swatch>
      </Item>
      <Button
        variant="tertiary"
        small
        disabled={!onGoToConfigClicked}
        onClick={onGoToConfigClicked}
      >
        <Item>
          {t('t3149')}
          <Icon glyph={ICON.CHEVRON_DOWN} size={14} rotate={-90} />
        </Item>
      </Button>
    </Bar>
  )
}

const Bar = styled('div')`
  display: flex;
  flex: none;
  flex-wrap: wrap;
  align-items: center;
  justify-content: flex-end;
  gap: 0 ${({ theme }) => theme.spacing.sm}px;
  box-sizing: border-box;
  min-height: 60px;
  padding: ${({ theme }) => `${theme.spacing.xxs}px ${theme.spacing.xs}px`};
  color: ${({ theme }) => theme.palette.text.secondary};
`

const Item = styled('span')`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
`

/**
 * The border names no colour, so a swatch without an inline borderColor would take the text
 * colour. The line height equals the height, which centres the dash vertically.
 */
const Swatch = styled('span')`
  width: 25px;
  height: 15px;
  border: 1px solid;
  line-height: 15px;
  text-align: center;
`
