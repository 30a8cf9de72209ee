/*
 * Shows the address book as a dialog with a searchable table and commands to add, import, export
 * and clear. The list comes from useSiteList, and the commands from useAddressBookActions, which
 * is given the list's reload. Whether a password hash is stored decides the notice, the footer
 * buttons and which commands are enabled. On closing, the dialog has the view beneath it
 * refreshed.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useWindowBreakpoint } from '@/design/foundation/layout/useWindowBreakpoint'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { getAddressBookEntries, getAddressBookHash } from '@/unit/address-book/entries'
import { AddressBookTable } from './AddressBookTable'
import { SiteSearchInput } from './SiteSearchInput'
import { useAddressBookActions } from './useAddressBookActions'
import type { SwitchToLoginForm } from './useLogInToSite'
import { useSiteList } from './useSiteList'

interface AddressBookModalProps extends ModalProps {
  switchToLoginForm: SwitchToLoginForm
  /**
   * Called on each close through this dialog's own buttons or frame, whether or not the book
   * changed.
   */
  updateRecentsView: () => void
}

export function AddressBookModal(props: AddressBookModalProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const isNarrow = ['xs', 'sm'].includes(useWindowBreakpoint())
  // The search also covers the user, although the table hides that column on narrow screens.
  const book = useSiteList(getAddressBookEntries, ['name', 'ipAddress', 'user'])
  // Takes the list's reload, so the list has to be set up first.
  const actions = useAddressBookActions(props.switchToLoginForm, book.reload)
  // Read anew at each render and not kept in state, so a password that was just created or cleared
  // shows with the next render.
  const hasPassword = getAddressBookHash() !== ''

  // The list of recent sites marks those already in the book, so it is reloaded before the dialog
  // goes away. Every way of closing has to pass through here, or that list would keep old marks.
  function close() {
    props.updateRecentsView()
    props.onClose()
  }

  // Adding needs the book's password to exist, so the command waits until one has been created.
  // Searching has no such condition.
  const items: CommandItem[] = [
    {
      ...iconItem(ICON.ADD, t('t3464'), 'right'),
      testId: 'addAddressBookItem',
      disabled: !hasPassword,
      onClick: actions.add,
    },
    {
      onRender: () => (
        <SiteSearchInput
          {...book.searchProps}
          name="treeFilter"
          testId="search-input"
          addonProps={{ testId: 'login-addressTreeFilter-inputAddOn' }}
        />
      ),
    },
  ]
  // Import has the same condition as adding. Export also needs a book with something in it, and
  // asks isEmpty for that, not the matches, which depend on the search.
  const farItems: CommandItem[] = [
    {
      ...iconItem(ICON.UPLOAD, t('t3462'), 'left'),
      testId: 'importAddressBook',
      disabled: !hasPassword,
      onClick: actions.importFile,
    },
    {
      ...iconItem(ICON.DOWNLOAD, t('t3463'), 'left'),
      testId: 'exportAddressBook',
      disabled: !hasPassword || book.isEmpty,
      onClick: actions.exportFile,
    },
  ]

  // The main button follows the state: without a password it is the one that creates it, and
  // closing is secondary; with a password, closing is primary and clearing takes the other place.
  return (
    <Modal
      isOpen={props.isOpen}
      onClose={close}
      testId="addressBook-modal"
      style={{ content: { width: isNarrow ? 360 : 800, maxWidth: '100%' } }}
      styles={{
        contentContainer: { display: 'flex', flexDirection: 'column', pb: 0 },
        actionsContainer: { display: 'flex', justifyContent: 'space-between', py: 3 },
      }}
      header={<Modal.Header title={t('t3458')} testId="addressBook-modal-header" />}
      actions={
        <>
          {hasPassword ? (
            <Button variant="secondary" testId="clear-address-book" onClick={actions.clear}>
              {t('t3499')}
            </Button>
          ) : (
            <Button
              variant="primary"
              testId="create-address-book-pwd"
              onClick={actions.createPassword}
            >
              {t('t3491')}
            </Button>
          )}
          <Button
            variant={hasPassword ? 'primary' : 'secondary'}
            minWidth={100}
            testId="close-address-book"
            onClick={close}
          >
            {t('t108')}
          </Button>
        </>
      }
    >
      <Div flex="none">
        {!hasPassword && <Alert type="warning" testId="warning-Alert" message={t('t3467')} />}
        {hasPassword && <Alert type="info" testId="info-Alert" message={t('t3460')} closable />}
      </Div>
      <CommandBar
        testId="addressBook-commandBar"
        items={items}
        farItems={farItems}
        styles={{ root: { mb: 2 }, leftSide: { flex: '0 1 340px' } }}
      />
      <Div
        height={isNarrow ? 300 : 382}
        minHeight={150}
        borderBottom={`1px solid ${palette.divider}`}
      >
        <AddressBookTable
          sites={book.matches}
          onEdit={actions.edit}
          onRemove={actions.remove}
          onLogIn={actions.logIn}
        />
      </Div>
      {actions.fileInput}
    </Modal>
  )
}

/** The tooltip points into the dialog, whose edge would cut it off. */
function iconItem(glyph: string, text: string, placement: 'left' | 'right'): CommandItem {
  // Items on the left pass 'right' and far items pass 'left', so each bubble opens towards the
  // middle. With pointer events off, a bubble does not catch clicks meant for the neighbouring
  // button.
  const tooltipProps = { placement, styles: { bubble: { pointerEvents: 'none' } } }
  return { text, iconOnly: true, iconProps: { glyph }, tooltipProps }
}
