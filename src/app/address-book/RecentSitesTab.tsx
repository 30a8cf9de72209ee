/*
 * Lists the recently visited sites with a search, and offers to log in to each or add it to the
 * address book. The list's reload is the link between the parts: it is passed to the hook that
 * adds a site and to the address book dialog, so that the rows can follow changes made there.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { type AddressBookEntry, getRecentSites } from '@/unit/address-book/entries'
import { SiteSearchInput } from './SiteSearchInput'
import { LogInButton, RowButton, SiteTable, textColumn } from './SiteTable'
import { useAddRecentSite } from './useAddRecentSite'
import { type SwitchToLoginForm, useLogInToSite } from './useLogInToSite'
import { useSiteList } from './useSiteList'

/**
 * The import sits inside a function, so the dialog's code is not loaded along with this tab. The
 * wrapper picks the named export out of the module.
 */
const AddressBookModal = lazyComponent(
  async () => (await import('./AddressBookModal')).AddressBookModal,
)

export function RecentSitesTab({ switchToLoginForm }: { switchToLoginForm: SwitchToLoginForm }) {
  const { t } = useTranslation()
  // Searches the two fields that the table shows; the address book also searches the user.
  const recents = useSiteList(getRecentSites, ['name', 'ipAddress'])
  const addToBook = useAddRecentSite(recents.reload)
  const logInToSite = useLogInToSite(switchToLoginForm)
  // The dialog calls updateRecentsView as it closes, which brings inAddressBook up to date in the
  // rows.
  const [openAddressBook] = useModal(AddressBookModal, {
    switchToLoginForm,
    updateRecentsView: recents.reload,
  })

  // A site already in the book has its add button disabled, which prevents adding it twice from
  // here.
  const renderActions = (site: AddressBookEntry) => (
    <>
      <RowButton
        site={site}
        label={t('t3470')}
        iconProps={{ glyph: ICON.LIST }}
        testId="recentSite-addAddress-button"
        tooltipTestId="recentSite-addAddress-tooltip"
        disabled={site.inAddressBook}
        onClick={() => addToBook(site)}
      />
      <LogInButton
        site={site}
        testId="recentSite-loginBack-button"
        tooltipTestId="recentSite-loginBack-tooltip"
        onClick={() => {
          logInToSite(site, true)
          // Follows at once, without waiting for a result of the login.
          recents.reload()
        }}
      />
    </>
  )

  return (
    <div>
      <Div display="flex" mb={2}>
        <SiteSearchInput
          {...recents.searchProps}
          testId="recentSite-search-input"
          addonProps={{ testId: 'recentSite-search-inputAddOn' }}
        />
        <Button
          variant="primary"
          flex="none"
          ml={2}
          py={0}
          testId="recentSite-openAddress-button"
          onClick={openAddressBook}
        >
          {t('t3458')}
        </Button>
      </Div>
      <SiteTable
        testId="recents-table"
        sites={recents.matches}
        columns={[textColumn('name', t('t76'), '30%'), textColumn('ipAddress', t('t3386'), '48%')]}
        actions={{ width: '22%', render: renderActions }}
      />
    </div>
  )
}
