import { useTranslation } from 'react-i18next'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { OneLine, ProductCode } from './DeviceFact'

export interface DeviceInfoColumnProps {
  name?: string
  host?: string
  addr?: string
  productCode?: string
  /** Opens the page of the product code. */
  link?: () => void
  /** The nesting level. */
  indent?: string
}

/** A device's name above its unit and address. */
export function DeviceInfoColumn(props: DeviceInfoColumnProps) {
  const { host = '', addr, productCode, link, indent = '0' } = props
  const { t } = useTranslation()
  const { palette, spacing, typography } = useTheme()
  const name = props.name || 'Unknown'
  const place = `${t('t136')}: ${host}${addr ? ` - ${t('t57')}: ${addr}` : ''}`
  const paddingLeft = (Number(indent) || 0) * spacing.xs

  return (
    <>
      <div style={{ flex: '1 1 auto', minWidth: 0, paddingLeft }}>
        <OneLine title={name}>{name}</OneLine>
        <Place title={place} color={palette.text.secondary} fontWeight={typography.fontWeightBold}>
          <span>{t('t5120')}</span>
          {`: ${host}`}
          {addr && (
            <>
              {' - '}
              <span>{t('t5121')}</span>
              {`: ${addr}`}
            </>
          )}
        </Place>
      </div>
      {productCode && <ProductCode code={productCode} link={link} />}
    </>
  )
}

// The words give way, so that both numbers stay in view: first the one before the address.
const Place = styled(OneLine)`
  display: flex;
  white-space: pre;

  > span {
    overflow: hidden;
    text-overflow: ellipsis;
  }
  > span + span {
    flex-shrink: 1000;
  }
`
