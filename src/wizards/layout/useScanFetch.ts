/*
 * Gives the wizard a function that scans for devices, by the HVAC or the refrigeration command as
 * the layout says.
 */
import { useTranslation } from 'react-i18next'
import { fetchHvacScan, fetchRefrigScan } from '@/unit/layout/commands'
import { requireAnswer } from '@/unit/site/absentUnits'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { useRefriglayout } from './RefrigLayoutProvider'
import { useLayoutTarget } from './useLayoutTarget'

/** Always with the offline devices: the discovery's check box only filters them. */
export function useScanFetch() {
  const { t } = useTranslation()
  const { unit, isHvac } = useRefriglayout()
  const [url, user] = useLayoutTarget(unit)
  return async () => {
    // Must come first: if the unit does not answer, this rejects and no scan is sent.
    await requireAnswer(getUnitUrl(url, unit))
    return (isHvac ? fetchHvacScan : fetchRefrigScan)([url, user, t, true, unit])
  }
}
