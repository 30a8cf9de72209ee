import { BigValue } from '@/design/components/big-value/BigValue'
import { mediaExtraSmall } from '@/design/foundation/styling/mediaQueries'
import { keyframes, styled } from '@/design/foundation/styling/styled'

interface StatusBigValueProps {
  label?: string
  value?: string
  symbol?: string
  isLoading?: boolean
  valueTestId?: string
}

export function StatusBigValue(props: StatusBigValueProps) {
  const { label, value, symbol, isLoading, valueTestId = 'currentValue' } = props
  return (
    <Block>
      <Label>{label}</Label>
      {isLoading ? (
        <BigValue loading styles={{ bigValue: { minWidth: '8em' } }} />
      ) : (
        <StatusSlideIn>
          <BigValue value={value} testId={valueTestId} />
          {symbol && <UnitSymbol>{symbol}</UnitSymbol>}
        </StatusSlideIn>
      )}
    </Block>
  )
}

const Block = styled('div')`
  display: flex;
  flex: 1 0 auto;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
  min-height: 100px;
  font-size: ${({ theme }) => theme.typography.fontSizeBase};
  text-align: center;

  ${({ theme }) => mediaExtraSmall(theme)`min-height: 75px;`}
`

const Label = styled('div')`
  min-height: 1lh;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: ${({ theme }) => theme.typography.fontSizeLarge};

  /* Such a theme paints a ground behind the large value, which would cover half of the name. */
  @media (forced-colors: active) {
    position: relative;
  }
`

const slideDown = keyframes`
  from { transform: translateY(-20px); }
`

const StatusSlideIn = styled('div')`
  display: flex;
  align-items: baseline;
  gap: ${({ theme }) => theme.spacing.xxs}px;

  @media (prefers-reduced-motion: no-preference) {
    > * {
      animation: ${slideDown} 250ms ease-out backwards;
    }

    > * + * {
      animation-delay: 80ms;
    }
  }
`

const UnitSymbol = styled('span')`
  font-size: ${({ theme }) => theme.typography.h4.fontSize};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`
