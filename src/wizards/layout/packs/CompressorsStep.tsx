/*
 * Shows the wizard page on which compressors are edited. The unit comes from the layout context,
 * its rack models from useDeviceModelList, and PollDisplay hands the list to the table once there
 * is one. The title and the warning stand outside PollDisplay, so they do not depend on the read.
 */
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { DeviceModelClass } from '@/unit/layout/enumerations'
import { modelNamesOf } from '@/unit/layout/rowEdits'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { WarningLine } from '../cells/WarningLine'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { useDeviceModelList } from '../useDeviceModelList'
import { CompressorTable } from './CompressorTable'

export function CompressorsStep() {
  const { t } = useTranslation()
  const { unit } = useRefriglayout()
  const notice = 'compressorFlow-content-notification'
  // The text id is the same as the hook's default; it is spelled out because the notice's test id
  // comes after it.
  const { poll } = useDeviceModelList(DeviceModelClass.RACK, unit, 't3364', notice)
  return (
    <Div testId="compressor-flow-page-div" display="flex" flexDirection="column" flex="1 1 0">
      <LayoutFlowTitle title={t('t3358')} subTitle={t('t3359')} helpText={t('t3360')} />
      <WarningLine text={t('t3676')} />
      <Div flex="1 1 0">
        <PollDisplay poll={poll}>
          {(list) => <CompressorTable modelNames={modelNamesOf(list)} />}
        </PollDisplay>
      </Div>
    </Div>
  )
}
