/*
 * Shows one local graphic as a line: the name links to its editor, and a menu offers to duplicate,
 * export or delete it. Duplicating and deleting pass through a confirm dialog first, and the work
 * dialog opens on confirmation. Exporting has no restart to confirm, so its dialog opens straight
 * from the menu.
 */
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import { useModal } from '@/runtime/modals/useModal'
import { routes } from '@/runtime/routing/routes'
import type { LocalFileAccess } from '@/unit/graphics/files/localFiles'
import { Cell, ListLine, NameLink, RowMenu } from '../list/listParts'
import { UnitChangeConfirmModal } from '../save/UnitChangeConfirmModal'
import { LocalViewDeleteModal, LocalViewDuplicateModal, LocalViewExportModal } from './workModals'

interface LocalViewRowProps {
  file: string
  vizindex: string
  isMaxFiles: boolean
  access: LocalFileAccess
  onUnitChanged: () => void
}

/**
 * The rest object holds file, access and onUnitChanged, which is just what the duplicate and
 * delete dialogs take. A further prop on the row would reach them too, unless it is taken out
 * here.
 */
export function LocalViewRow({ vizindex, isMaxFiles, ...change }: LocalViewRowProps) {
  const { t } = useTranslation()
  const { file, access } = change
  // These outlive the row, which a read of the list may take away while they work.
  const [duplicate] = useBusyDialog(LocalViewDuplicateModal)
  const [remove] = useBusyDialog(LocalViewDeleteModal)
  // Called below without onUnitChanged, so closing the export does not read the list again.
  const [save] = useBusyDialog(LocalViewExportModal)
  const askToDuplicate = useQuestion(`${t('t3555')} ${file}?`, () => duplicate(change))
  const askToDelete = useQuestion(`${t('t3554')} ${file}?`, () => remove(change))
  // Everything from the first dot on is dropped: "hall.v2.viz" with vizindex "3" gives "hall-3".
  // The encoding turns a slash in a name into %2F, so that it does not count as a separator in the
  // path.
  const graphId = encodeURIComponent(`${file.split('.')[0]}-${vizindex}`)

  return (
    <ListLine testId="local-view-row">
      <Cell flex={1}>
        <NameLink
          as={Link}
          to={routes.pages.graphicLocalEditor.showLocalGraphicEdit(graphId)}
          title={file}
        >
          {file}
        </NameLink>
      </Cell>
      <Cell>
        <RowMenu
          name={file}
          entries={[
            { label: t('t2213'), glyph: ICON.COPY, onSelect: askToDuplicate, disabled: isMaxFiles },
            { label: t('t2214'), glyph: ICON.SHARE, onSelect: () => save({ file, access }) },
            { label: t('t2215'), glyph: ICON.TRASH, onSelect: askToDelete },
          ]}
        />
      </Cell>
    </ListLine>
  )
}

/**
 * Binds the shared confirm dialog to one question. The returned function merely opens it; the work
 * itself hangs on onConfirm.
 */
function useQuestion(question: string, onConfirm: () => void) {
  const [ask] = useModal(UnitChangeConfirmModal, { question, restartsUnit: true, onConfirm })
  return ask
}
