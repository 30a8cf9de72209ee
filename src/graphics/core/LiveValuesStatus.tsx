import { useTranslation } from 'react-i18next'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import type { GraphicValues } from './useGraphicValues'

/** Does the polling for `useGraphicValues`, and names the units whose values are not live. */
export function LiveValuesStatus({ values }: { values: GraphicValues }) {
  const { t } = useTranslation()
  const units = values.unreadUnits.join(', ')
  return (
    <>
      {values.pollers}
      {units && <StaleWarning>{`${t('t4100')} ${t('t4110', { units })}`}</StaleWarning>}
    </>
  )
}
