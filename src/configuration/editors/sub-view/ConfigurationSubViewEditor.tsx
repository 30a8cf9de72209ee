/*
 * Shows one row whose value opens a table of its own in a dialog and, for rows of the calculations
 * menu, offers to delete it. One state holds which dialog is open and the path it was opened on,
 * so the view and the question never show together. The question hands back a write instead of
 * running it. This row then runs that write, so its progress and result stay visible here after
 * the question has closed.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { LazyDialog } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import { isEquipmentPath } from '@/unit/menus/listRules'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { StatusMark } from '../../rows/ListEditInputAddOn'
import { ControlLine } from '../../rows/rowLayout'
import type { EditorProps } from '../../rows/rowTypes'
import { useKeepRow } from '../../rows/useKeepRow'
import { useWriteStatus } from '../../rows/useWriteStatus'
import { ValueText } from '../../rows/ValueBox'
import { useOpenModalEntry } from '../../state/ConfigurationModalContext'
import { RowButton } from '../RowButton'
import { SubViewDeleteModal } from './SubViewDeleteModal'

/**
 * Loaded on demand. The dialog's rows can open further sub-views, so its code is fetched at the
 * first opening, not with the list.
 */
const SubViewDialog = lazyComponent(async () => (await import('./SubViewDialog')).SubViewDialog)

/** A row that stands for a table of its own. Anyone may open it; a calculation can be deleted. */
export function ConfigurationSubViewEditor(props: EditorProps) {
  const { item, htmlId, isAuthorized, getList, onReset } = props
  const { t } = useTranslation()
  const { pathname } = useLocation()
  const { menuId, ...list } = getList()
  const unit = useReachedUnit(list.unit)
  const isCalculation = menuId === ConfigurationMenuId.MISC_CALCULATIONS

  // With the path that it was opened on: after the browser's Back it is gone at once.
  const [opened, setOpened] = useState<{ dialog: 'view' | 'delete'; pathname: string }>()
  // Setting state during render makes React render again before it draws the children, so a dialog
  // of the former path is not shown even for one frame. The new state is undefined, which ends the
  // loop.
  if (opened && opened.pathname !== pathname) setOpened(undefined)
  const dialog = opened?.dialog
  const close = () => setOpened(undefined)
  useKeepRow(Boolean(dialog))
  // Not for the question: the list has to go on behind it, so that it goes when its row has moved.
  useOpenModalEntry(`${item.name}${item.li}`, dialog === 'view')

  // Kept here because the dialog unmounts on closing. Only a calculation gets it back as its first
  // tab; other rows open on their first tab again.
  const [keptTabId, setKeptTabId] = useState<string>()
  const deletion = useWriteStatus()
  // Success counts as well as writing: the row may still stand in the list until that is read
  // again, and its table must not be opened meanwhile.
  const isGoing = deletion.status === 'writing' || deletion.status === 'succeeded'

  function askToDelete() {
    // The list of calculations is not polled, and may be hours old.
    onReset()
    setOpened({ dialog: 'delete', pathname })
  }

  // The question closes first, so it cannot be confirmed twice. The outcome of the run is not
  // looked at here: the list is reset after a refused write too, and the status mark tells which
  // it was.
  async function remove(write: () => Promise<unknown>) {
    close()
    await deletion.run(write)
    onReset()
  }

  const name = item.name?.trim()
  return (
    <ControlLine>
      <ValueAndButton>
        <ValueText value={item.value} />
        {!isEquipmentPath(pathname) && (
          <RowButton
            id={htmlId}
            block={false}
            title={undefined}
            aria-label={`${t('t3000')}: ${name}`}
            disabled={isGoing}
            onClick={() => setOpened({ dialog: 'view', pathname })}
          >
            {t('t3000')}
          </RowButton>
        )}
      </ValueAndButton>
      {isCalculation && deletion.status === 'idle' && (
        <Button
          variant="tertiary"
          p="4px"
          title={t('t2215')}
          aria-label={`${t('t2215')}: ${name}`}
          iconProps={{ glyph: ICON.TRASH, size: 24 }}
          disabled={!isAuthorized}
          onClick={askToDelete}
        />
      )}
      <StatusMark status={deletion.status} />
      {dialog === 'view' && (
        <LazyDialog onFailure={close}>
          <SubViewDialog
            {...{ item, unit }}
            firstTabId={isCalculation ? keptTabId : undefined}
            onTabChange={setKeptTabId}
            onClose={close}
          />
        </LazyDialog>
      )}
      {dialog === 'delete' && (
        <SubViewDeleteModal
          {...{ item, unit }}
          onConfirm={(write) => void remove(write)}
          onClose={close}
        />
      )}
    </ControlLine>
  )
}

const ValueAndButton = styled('div')`
  display: grid;
  grid-template-columns: minmax(0, 1fr) auto;
  align-items: center;
`
