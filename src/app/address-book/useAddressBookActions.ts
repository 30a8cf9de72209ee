/*
 * Joins the password gate, the modals, the file picker and the login into the set of actions for
 * the open book. Every action but `clear` first passes the gate, which checks the typed password,
 * runs the action and then calls `reload`. Modals and picker outlive the prompt, so they take the
 * password from state, while the other actions get it as an argument.
 */
import { useState } from 'react'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useModal } from '@/runtime/modals/useModal'
import {
  type AddressBookEntry,
  findAddressBookEntry,
  getAddressBookEntries,
  removeFromAddressBook,
} from '@/unit/address-book/entries'
import { decryptSitePassword } from '@/unit/address-book/passwords'
import { AddressEntryModal } from './AddressEntryModal'
import { ClearAddressBookModal } from './ClearAddressBookModal'
import { ExportAddressBookModal } from './ExportAddressBookModal'
import { useImportAddressBookFile } from './useImportAddressBookFile'
import { type SwitchToLoginForm, useLogInToSite } from './useLogInToSite'
import { usePasswordGate } from './usePasswordGate'
import { CREATE_BOOK_PASSWORD, ENTER_BOOK_PASSWORD } from './usePasswordPrompt'

/** All that can be done in the open book. The typed password lives here, and only in memory. */
export function useAddressBookActions(switchToLoginForm: SwitchToLoginForm, reload: () => void) {
  const [addressBookPassword, keepPassword] = useState('')
  // Stays an empty object for a new site; editing puts the stored entry here before the modal
  // opens.
  const [selectedAddress, setSelectedAddress] = useState<Partial<AddressBookEntry>>({})

  const withPassword = usePasswordGate(reload)
  const { showError } = useNotices()
  const logInToSite = useLogInToSite(switchToLoginForm)
  const importAddressBookFile = useImportAddressBookFile(reload)
  const picker = useFilePicker({
    accept: '.json',
    onPick: ([file]) => importAddressBookFile(file, addressBookPassword),
  })
  const [openExport] = useModal(ExportAddressBookModal, { addressBookPassword })
  const [openEntry] = useModal(AddressEntryModal, {
    selectedAddress,
    addressBookPassword,
    onInfoModalClose: reload,
  })
  const [clear] = useModal(ClearAddressBookModal, {
    // The kept password belonged to the book that is now gone, so it is dropped before the list is
    // read again.
    onCleared() {
      keepPassword('')
      reload()
    },
  })

  // For steps that read the password from state: it has to be set here, or the export modal and
  // the import would work with the earlier value, at first an empty string.
  const unlockThen = (proceed: () => void) =>
    withPassword((password) => {
      keepPassword(password)
      proceed()
    })

  /** With the site as it is stored now: another window may have changed it since the list was read. */
  const unlockSite = (
    { id }: AddressBookEntry,
    proceed: (site: AddressBookEntry, password: string) => void,
  ) =>
    withPassword((password) => {
      const site = findAddressBookEntry(id)
      // A site that is gone gives an error notice instead of a throw, so the prompt closes and the
      // gate still reloads the list, which then no longer shows it.
      if (site) proceed(site, password)
      else showError('t3475', { title: 't17', seconds: 3 })
    })

  function openSite(site: Partial<AddressBookEntry>, password: string) {
    keepPassword(password)
    setSelectedAddress(site)
    openEntry()
  }

  function createPassword() {
    // Entries without a password came from the other scheme, and need the one they had there.
    const question = getAddressBookEntries().length > 0 ? ENTER_BOOK_PASSWORD : CREATE_BOOK_PASSWORD
    withPassword(keepPassword, { question, success: 't3495' })
  }

  return {
    createPassword,
    clear,
    add: () => withPassword((password) => openSite({}, password)),
    edit: (site: AddressBookEntry) => unlockSite(site, openSite),
    // The password itself is not used for removing; asking for it only guards the action.
    remove: (site: AddressBookEntry) =>
      withPassword(() => removeFromAddressBook(site.id), { success: 't3475' }),
    // The stored site password is decrypted only at this point. If that throws, the gate's prompt
    // shows the failure and stays open.
    logIn: (site: AddressBookEntry) =>
      unlockSite(site, (stored, password) =>
        logInToSite({ ...stored, password: decryptSitePassword(stored, password) }),
      ),
    exportFile: () => unlockThen(openExport),
    importFile: () => unlockThen(picker.open),
    fileInput: picker.input,
  }
}
