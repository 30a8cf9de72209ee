/*
 * Gives a row its menu entries, its busy state and the function that renames its view. `stored`
 * decides the path: a view that has it is changed through `actions.change`, which is handed
 * `remove`, `copy` or the renaming to apply to the storage. A view without it is a file on the
 * unit, handled by name through commands that read the listing again when they end. Deleting goes
 * through a confirming dialog in both cases.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useModal } from '@/runtime/modals/useModal'
import { askBeforeClosing } from '@/runtime/routing/useLeaveGuard'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { exportUnitView } from '@/unit/graphics/exportViews'
import { duplicateUnitViewFile } from '@/unit/graphics/files/newFiles'
import { deleteGraphicFile } from '@/unit/graphics/files/replaceFile'
import type { View } from '@/unit/graphics/model/View'
import { ZipViewConvertor } from '@/unit/graphics/storage/convertors'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { isOldUnitView, type ListedView } from '@/unit/graphics/viewList'
import { UnitChangeConfirmModal } from '../save/UnitChangeConfirmModal'
import { useListCommand } from './useListCommand'
import type { StoredViewActions } from './useStoredViewActions'
import type { ViewList } from './useViewList'

interface RowMenuSource {
  view: ListedView
  level: number
  list: ViewList
  actions: StoredViewActions
}

/** What may be done is judged by the whole storage and listing, of which a search shows only a part. */
export function useRowMenu({ view, level, list, actions }: RowMenuSource, onRename: () => void) {
  const { id, name, stored } = view
  const { site, storage } = list
  const { t } = useTranslation()

  // Wrapped once more so that this row has a running state of its own. `actions.isWriting` is
  // shared by all rows and would make every menu look busy.
  const change = useUserCommand(actions.change)
  // The listing is read also after a failure: a command without an answer may have been carried out.
  const finish = (work: Promise<unknown>) => askBeforeClosing(work.finally(list.rereadUnitFiles))
  const duplicateFile = useListCommand(
    async () => site && finish(duplicateUnitViewFile(site.url, site.user, name)),
    { usualFailure: 't3817' },
  )
  const deleteFile = useListCommand(
    async () => site && finish(deleteGraphicFile({ kind: 'flp', name }, { ...site, t })),
    { usualFailure: 't3816' },
  )
  // A unit view is exported by its name alone. For a stored view the storage is renewed first and
  // the id looked up after that, because the view may be gone by then.
  const exportView = useListCommand(async () => {
    if (!stored) return site && exportUnitView(name, site)
    await list.readAnew()
    if (!storage?.getViewById(id)) throw new Error('t4915')
    return storage.exportView(new ZipViewConvertor(), id)
  })

  // Judged again when its turn has come: a change before it may have been made, or taken back.
  function remove(storage: ViewStorage, { subViews }: View) {
    if (subViews.length > 0) throw new Error('t5030')
    storage.removeView(id)
  }

  /** The storage copies what the rules do, without their looks. */
  function copy(storage: ViewStorage, original: View) {
    // Copies and originals are matched by their place, so both lists must have the same order.
    // Each copy gets a style object of its own, or setting a style on one rule would show on the
    // other. Without a duplicate the list is empty and the loop does nothing.
    const copies = storage.duplicateView(id)?.rules.getRules() ?? []
    const looks = original.rules.getRules().map(({ styles }) => styles)
    for (const [place, rule] of copies.entries()) rule.styles = { ...looks[place] }
  }

  // Deleting requires name, content and rules to be still as the list shows them, since that is
  // what the user confirmed. Renaming requires this of the name only, and copying of nothing.
  const [confirmDelete] = useModal(UnitChangeConfirmModal, {
    question: t('t2216', { name }),
    restartsUnit: false,
    onConfirm: stored ? () => change.run(stored, ['name', 'xml', 'rules'], remove) : deleteFile.run,
  })

  const isOld = isOldUnitView(view)
  // A full storage bars the copy only at level 0, so a view at level 1 can still be duplicated
  // then.
  const duplicate = stored
    ? {
        onSelect: () => change.run(stored, [], copy),
        disabled: level === 0 && list.isStorageFull,
      }
    : { onSelect: duplicateFile.run, disabled: list.isUnitFull || isOld || list.servesOlderUi }
  const hasSubViews = Boolean(stored?.subViews.length)

  return {
    entries: [
      { label: t('t2212'), glyph: ICON.PENCIL, onSelect: onRename, disabled: !stored },
      { label: t('t2213'), glyph: ICON.COPY, ...duplicate },
      { label: t('t2214'), glyph: ICON.SHARE, onSelect: exportView.run, disabled: isOld },
      { label: t('t2215'), glyph: ICON.TRASH, onSelect: confirmDelete, disabled: hasSubViews },
    ],
    isBusy: [change, duplicateFile, deleteFile, exportView].some(({ isRunning }) => isRunning),
    // Does nothing for a unit view, whose rename entry is disabled too. The caller gets no promise
    // to wait for.
    rename: (newName: string) =>
      stored && void change.run(stored, ['name'], (storage) => storage.renameView(id, newName)),
  }
}
