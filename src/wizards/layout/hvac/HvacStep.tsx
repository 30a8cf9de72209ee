/*
 * Lets the user edit the HVAC devices that the discovery found. Once the model list arrives, the
 * discovered rows are copied into a separate final table in the layout provider, and from then on
 * all edits go to that copy. The table component draws it and turns each user action into a
 * function from old rows to new rows, applied through `update`.
 */
import { useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { DeviceModelClass } from '@/unit/layout/enumerations'
import {
  addHvacRow,
  canAddHvacRow,
  changeHvacModel,
  copyHvacRows,
  isHvacAddressLocked,
  isHvacModelLocked,
  withHvacListName,
} from '@/unit/layout/hvacRows'
import type { HvacLayoutConstraints } from '@/unit/layout/hvacScan'
import type { DeviceModelList, DiscoveryTableRow } from '@/unit/layout/layoutRow'
import { changeRow, modelNamesOf, type Rows } from '@/unit/layout/rowEdits'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { ERROR_NOTICE } from '../../window/useFailureNotice'
import { DeviceTable } from '../cells/DeviceTable'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { useDeviceModelList } from '../useDeviceModelList'

export function HvacStep() {
  const { t } = useTranslation()
  const { unit, scan, hvacDeviceTypeModelList, getLayout, update } = useRefriglayout()
  const { deviceModelList: models, poll } = useDeviceModelList(
    DeviceModelClass.HVAC,
    unit,
    't3364',
    'hvacFinal-content-notification',
  )

  // Fills the final table once. The guard asks `getLayout` whether a model list is already stored,
  // so coming back to this step does not replace edited rows with the discovered ones. As a layout
  // effect it runs before the browser paints.
  useLayoutEffect(() => {
    if (!models || getLayout().hvacDeviceTypeModelList) return
    const names = modelNamesOf(models)
    // Models and rows are stored in one update. The display below waits for the stored models, not
    // for the fetched ones, so the table does not appear before its rows are there.
    update(({ discoveryTableData: rows }) => ({
      hvacDeviceTypeModelList: models,
      hvacFinalTableData: rows.map((row) => withHvacListName(row, names)),
    }))
  }, [models, getLayout, update])

  // Only a scan without `caseTypes` is taken as an HVAC scan, which also narrows its type. For any
  // other scan, or none, there are no limits and the table is not drawn.
  const limits = scan && !('caseTypes' in scan) && scan.deviceConstraintsData
  return (
    <>
      <LayoutFlowTitle title={t('t87')} subTitle={t('t3375')} helpText={t('t3372')} />
      <Div flex="1 1 0">
        <PollDisplay poll={{ ...poll, data: hvacDeviceTypeModelList ?? undefined }}>
          {(models) => limits && <HvacLayoutTable {...{ models, limits }} />}
        </PollDisplay>
      </Div>
    </>
  )
}

interface HvacLayoutTableProps {
  models: DeviceModelList
  limits: HvacLayoutConstraints
}

function HvacLayoutTable({ models, limits }: HvacLayoutTableProps) {
  const { t } = useTranslation()
  const { showWarning } = useNotices()
  const { hvacFinalTableData: rows, update } = useRefriglayout()
  // The model cell reports a position in this list, and `changeHvacModel` looks it up in the same
  // list, so both must be given the same names in the same order.
  const names = modelNamesOf(models)

  // The change works on the rows that `update` hands over, not on those of this render, so it does
  // not depend on a closure that may be out of date.
  const edit = (change: (rows: Rows) => DiscoveryTableRow[]) =>
    update(({ hvacFinalTableData: rows }) => ({ hvacFinalTableData: change(rows) }))

  // The new device is a copy of the first row if there is one; only an empty table gets a row
  // built from the model names. The limit is checked beforehand, and a full table gives a warning
  // and stays as it is.
  function add() {
    if (!canAddHvacRow(rows, limits)) return showWarning('t3800', ERROR_NOTICE)
    edit((rows) =>
      rows[0] ? copyHvacRows(1, rows[0], rows, limits, t) : addHvacRow(rows, names, t),
    )
  }

  // Edits find their row by `deviceId`, not by its place in the table, so they still hit the right
  // one after rows have been added or deleted.
  return (
    <DeviceTable
      testId="hvac-final-table"
      rows={rows}
      modelNames={names}
      maxNameLength={limits.max_namelen}
      maxAddress={limits.max_naddr}
      isAddressLocked={(row) => isHvacAddressLocked(names, row, limits.gen_ofs_ah)}
      isModelLocked={isHvacModelLocked}
      onChange={({ deviceId }, change) => edit((rows) => changeRow(rows, deviceId, change))}
      onModelChange={({ deviceId }, position) =>
        edit((rows) =>
          rows.map((row) =>
            row.deviceId === deviceId
              ? changeHvacModel(row, position, names, limits.gen_ofs_ah, t)
              : row,
          ),
        )
      }
      handleOnCopyOk={(count, row) => edit((rows) => copyHvacRows(count, row, rows, limits, t))}
      handleDeleteSelectedRow={({ deviceId }) =>
        edit((rows) => rows.filter((row) => row.deviceId !== deviceId))
      }
      add={{ label: t('t3374'), testId: 'hvac-layout-addDevice-button', onClick: add }}
    />
  )
}
