/*
 * Reads and parses the picked file, then merges its sites at once or from within a password
 * prompt, depending on whether the file carries a hash.
 */
import { useNotices } from '@/runtime/hooks/useNotices'
import {
  checkImportedFilePassword,
  convertImportedSites,
  parseAddressBookFile,
} from '@/unit/address-book/exportFile'
import { mergeImportedSites } from '@/unit/address-book/handOver'
import { useAskForPassword } from './usePasswordPrompt'

/** Merges an export file into the book, after asking for the file's password if it has one. */
export function useImportAddressBookFile(onImported: () => void) {
  const askForPassword = useAskForPassword()
  const { attempt, showSuccess } = useNotices()

  async function importAddressBookFile(file: File, addressBookPassword: string) {
    const book = parseAddressBookFile(await file.text())

    // The check comes first, so that a throw from it leaves the book untouched. Under the prompt
    // such a throw allows another try; without a prompt it ends in the `attempt` below.
    function merge(filePassword: string) {
      checkImportedFilePassword(book, filePassword)
      mergeImportedSites(
        convertImportedSites(book.data, filePassword, addressBookPassword, book.version),
      )
      onImported()
      showSuccess('t3461')
    }

    if (book.hash) askForPassword({ message: 't3494', buttonLabel: 't74' }, merge)
    else merge('')
  }

  return (file: File, addressBookPassword: string) =>
    attempt(() => importAddressBookFile(file, addressBookPassword))
}
