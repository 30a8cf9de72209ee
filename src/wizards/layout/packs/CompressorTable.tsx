/*
 * Edits the compressor packs as a tree of two levels, built from one flat list of rows. The rows
 * and their limits come from `useLayoutRows`, and each change passes through its `edit` as a
 * function from old rows to new ones. Which packs are open is known only to this component, so all
 * are closed when it mounts again.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { type DiscoveryTableRow, isPackRow } from '@/unit/layout/layoutRow'
import {
  addFirstPack,
  changePackAddress,
  changePackModel,
  copyPacks,
  isPackAddressLocked,
  isPackModelLocked,
  isPackNameLocked,
  packListName,
  removePackFromLayout,
} from '@/unit/layout/packs'
import { changeRow } from '@/unit/layout/rowEdits'
import { suctionGroupsLeft, suctionGroupsOf } from '@/unit/layout/suctionGroups'
import { LayoutRowMenu } from '../cells/LayoutRowMenu'
import { LayoutTable } from '../cells/LayoutTable'
import { SelectCell } from '../cells/SelectCell'
import { AddressCell, NameCell } from '../cells/TextCells'
import { useLayoutRows } from '../useLayoutRows'
import { SuctionCountCell } from './SuctionCountCell'

/** The packs, each followed by its suction groups while it is open. */
export function CompressorTable({ modelNames }: { modelNames: readonly string[] }) {
  const { t } = useTranslation()
  const { rows, limits, maxNameLength, maxAddress, edit } = useLayoutRows()
  // Holds ids and not rows, so a pack stays open when an edit replaces its row object.
  const [openIds, setOpenIds] = useState<readonly number[]>([])
  const isOpen = ({ deviceId }: DiscoveryTableRow) => openIds.includes(deviceId)
  const packs = rows.filter(isPackRow)
  const [first] = packs

  // Opening appends the id without looking for it, so it should be called only for a closed pack;
  // the toggle sees to that. Closing is harmless for a pack that is not open: [3, 7] without 5
  // stays [3, 7].
  function setOpen({ deviceId }: DiscoveryTableRow, opens: boolean) {
    setOpenIds(opens ? [...openIds, deviceId] : openIds.filter((id) => id !== deviceId))
  }

  // An empty name is ignored for a suction group but accepted for a pack.
  function rename(row: DiscoveryTableRow, name: string) {
    if (name || isPackRow(row)) edit((rows) => changeRow(rows, row.deviceId, { name }))
  }

  // Used by the row menu with the chosen count and by the add button with 1. The rows to extend
  // are those that `edit` supplies, not those of this render.
  const copy = (count: number, pack: DiscoveryTableRow) =>
    edit((rows) => copyPacks(count, pack, rows, limits, t))

  // Every column but the name is made by `packColumn` and so stays blank for suction groups. The
  // chevron is disabled for a pack without groups, as there would be nothing to unfold.
  const columns: TableColumnConfig<DiscoveryTableRow>[] = [
    packColumn(undefined, '8%', (pack) => (
      <Button
        small
        variant="tertiary"
        aria-label={t('t4790', { name: pack.name })}
        aria-expanded={isOpen(pack)}
        disabled={suctionGroupsOf(pack, rows).length === 0}
        iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: isOpen(pack) ? 0 : -90 }}
        onClick={() => setOpen(pack, !isOpen(pack))}
      />
    )),
    {
      title: t('t76'),
      width: '28%',
      // The one cell drawn for both kinds of row. The indent of 24px marks a suction group as
      // belonging to the pack above it.
      render: (_: unknown, row: DiscoveryTableRow) => (
        <Div flex={1} pl={isPackRow(row) ? 0 : '24px'}>
          <NameCell
            row={row}
            maxLength={maxNameLength}
            disabled={isPackNameLocked(row)}
            onChange={(name) => rename(row, name)}
          />
        </Div>
      ),
    },
    packColumn(t('t57'), '12%', (pack) => (
      <AddressCell
        row={pack}
        allRows={rows}
        maxAddress={maxAddress}
        disabled={isPackAddressLocked(pack)}
        noticeTestId="compressor-validateSaveAddress-notification"
        onChange={(address) => edit((rows) => changePackAddress(pack, address, rows))}
      />
    )),
    packColumn(t('t355'), '26%', (pack) => (
      <SelectCell
        searchable
        label={t('t355')}
        entries={modelNames}
        value={packListName(pack, modelNames, t)}
        disabled={isPackModelLocked(pack)}
        onChange={(at) => edit((rows) => changePackModel(modelNames, at, pack, rows, t))}
      />
    )),
    packColumn(t('t519'), '17%', (pack) => <SuctionCountCell pack={pack} />),
    packColumn(undefined, '9%', (pack) => (
      <LayoutRowMenu
        handleOnCopyOk={(count) => copy(count, pack)}
        handleDeleteSelectedRow={() => {
          // The open ids are kept apart from the rows, so removing the pack does not clear its id.
          // Left in place, it would show a later pack with the same id as open from the start.
          setOpen(pack, false)
          edit((rows) => removePackFromLayout(pack, rows))
        }}
      />
    )),
  ]

  // The rows to show are put together anew on each render. If pack A is open with two groups and
  // pack B is closed, the table gets A, its two groups, then B. Adding is limited by the suction
  // groups still left, not by the number of packs, and is disabled at 0 or below.
  return (
    <LayoutTable
      testId="compressorFlow-addPack-treeviewtable"
      rows={packs.flatMap((pack) => (isOpen(pack) ? [pack, ...suctionGroupsOf(pack, rows)] : pack))}
      columns={columns}
      minWidth={820}
      emptyTitle={t('t3365')}
      add={{
        label: t('t3369'),
        testId: 'refrig-layout-addPack-button',
        disabled: suctionGroupsLeft(rows, limits) <= 0,
        // A further pack is a copy of the first one. Only an empty layout goes through
        // `addFirstPack`, which needs the model names because there is no pack to copy.
        onClick: () =>
          first ? copy(1, first) : edit((rows) => addFirstPack(rows, modelNames, limits, t)),
      }}
    />
  )
}

/** A column that is empty in the row of a suction group. */
function packColumn(
  title: string | undefined,
  width: string,
  draw: (pack: DiscoveryTableRow) => ReactNode,
): TableColumnConfig<DiscoveryTableRow> {
  return {
    title,
    width,
    // There is no `dataIndex`, so the cell value is ignored and the whole row is used. For a
    // suction group the result is `false`, which React renders as nothing, and `draw` is not
    // called, so it can rely on getting a pack.
    render: (_: unknown, row: DiscoveryTableRow) => isPackRow(row) && draw(row),
  }
}
