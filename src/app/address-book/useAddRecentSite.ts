import { useNotices } from '@/runtime/hooks/useNotices'
import { type AddressBookEntry, getAddressBookHash } from '@/unit/address-book/entries'
import { CREATE_BOOK_PASSWORD, ENTER_BOOK_PASSWORD, useAskForPassword } from './usePasswordPrompt'

/** Takes a recent site into the book: asks for the book's password, then for the site's. */
export function useAddRecentSite(onAdded: () => void) {
  const askForBookPassword = useAskForPassword()
  const askForSitePassword = useAskForPassword()
  const { showSuccess } = useNotices()

  return (site: AddressBookEntry) => {
    const question = getAddressBookHash() ? ENTER_BOOK_PASSWORD : CREATE_BOOK_PASSWORD
    askForBookPassword(question, async (bookPassword) => {
      // Only now, so that the list of recent sites loads without the cipher.
      const passwords = await import('@/unit/address-book/passwords')
      passwords.checkAddressBookPassword(bookPassword)

      askForSitePassword({ ...question, message: 't3498' }, (sitePassword) => {
        if (!sitePassword) throw new Error('t3493')
        passwords.addEntryToAddressBook(site, sitePassword, bookPassword)
        showSuccess('t3468')
        onAdded()
      })
    })
  }
}
