/*
 * Lets the circuits of the layout be edited once the models of the `EVAP` class have been read.
 * The table shows circuits only, but each edit is a function from all rows to new rows, so the
 * other devices of the layout are kept. Edits find their row by `deviceId`.
 */
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import {
  addFirstCircuit,
  changeCircuitModel,
  circuitListName,
  copyCircuits,
  isCircuitAddressLocked,
  isCircuitModelLocked,
} from '@/unit/layout/circuits'
import { DeviceModelClass } from '@/unit/layout/enumerations'
import { type DiscoveryTableRow, isCircuitRow } from '@/unit/layout/layoutRow'
import { changeRow, modelNamesOf } from '@/unit/layout/rowEdits'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { DeviceTable } from '../cells/DeviceTable'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { useDeviceModelList } from '../useDeviceModelList'
import { useLayoutRows } from '../useLayoutRows'

export function CircuitsStep() {
  const { t } = useTranslation()
  // The table is drawn only with a list at hand, since the model shown in each row is worked out
  // from its names.
  const { poll } = useDeviceModelList(DeviceModelClass.EVAP, useRefriglayout().unit)
  return (
    <>
      <LayoutFlowTitle title={t('t481')} subTitle={t('t3373')} helpText={t('t3372')} />
      <Div flex="1 1 0">
        <PollDisplay poll={poll}>
          {(list) => <CircuitTable modelNames={modelNamesOf(list)} />}
        </PollDisplay>
      </Div>
    </>
  )
}

function CircuitTable({ modelNames }: { modelNames: readonly string[] }) {
  const { t } = useTranslation()
  // What is left in `fieldLimits` is spread onto the table as props, so its names have to match
  // those of `DeviceTable`.
  const { rows, limits, edit, ...fieldLimits } = useLayoutRows()
  // These are copies with a `listname` for display; the rows of the layout are not touched.
  const circuits = rows
    .filter(isCircuitRow)
    .map((row) => ({ ...row, listname: circuitListName(row, modelNames) }))
  const [first] = circuits

  // The inner `rows` is what `edit` hands over and hides the outer one, so the copies are added to
  // that state.
  const copy = (count: number, row: DiscoveryTableRow) =>
    edit((rows) => copyCircuits(count, row, rows, limits, t))

  // `allRows` is the whole layout, so the address check also sees devices that are not circuits.
  return (
    <DeviceTable
      {...{ ...fieldLimits, modelNames }}
      testId="circuits-table"
      addressNoticeTestId="circuitTable-saveAddress-notification"
      rows={circuits}
      allRows={rows}
      isCircuitScreen
      isAddressLocked={isCircuitAddressLocked}
      isModelLocked={isCircuitModelLocked}
      onChange={({ deviceId }, change) => edit((rows) => changeRow(rows, deviceId, change))}
      onModelChange={(row, position) => {
        // `position` is an index into `modelNames`, the same list that the cell shows.
        const changed = changeCircuitModel(row, position, modelNames, limits, t)
        edit((rows) => changeRow(rows, row.deviceId, changed))
      }}
      handleOnCopyOk={copy}
      handleDeleteSelectedRow={({ deviceId }) =>
        edit((rows) => rows.filter((row) => row.deviceId !== deviceId))
      }
      add={{
        label: t('t3371'),
        testId: 'refrig-layout-addCircuit-button',
        // With circuits A and B the button adds one copy of A. Only an empty table, where `first`
        // is undefined, gets a circuit from `addFirstCircuit`.
        onClick: () => (first ? copy(1, first) : edit((rows) => addFirstCircuit(rows, limits, t))),
      }}
    />
  )
}
