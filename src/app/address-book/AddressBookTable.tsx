/*
 * Lays out the address book's entries by describing columns and row actions to SiteTable, which
 * draws them. It holds no state: edit, remove and log in go to the caller's handlers together with
 * the row's site. Dates are formatted for display but sorted by their time value, as their local
 * text would not sort in order of time.
 */
import { useTranslation } from 'react-i18next'
import { DropdownMenu } from '@/design/components/dropdown/DropdownMenu'
import { ICON } from '@/design/foundation/icons/glyphs'
import { MenuItem } from '@/design/foundation/layout/MenuItem'
import { EMPTY_VALUE } from '@/lib/text'
import type { AddressBookEntry } from '@/unit/address-book/entries'
import { LogInButton, RowButton, type SiteColumn, SiteTable, textColumn } from './SiteTable'

interface AddressBookTableProps {
  sites: AddressBookEntry[]
  onEdit: (site: AddressBookEntry) => void
  onRemove: (site: AddressBookEntry) => void
  onLogIn: (site: AddressBookEntry) => void
}

/**
 * Spread into a column to keep it off smaller screens, where name, address and actions remain.
 */
const WIDE_SCREENS_ONLY = { columnBreakpoints: ['md', 'lg'] } as const

export function AddressBookTable({ sites, onEdit, onRemove, onLogIn }: AddressBookTableProps) {
  const { t } = useTranslation()

  // The widths here come to 85%; the actions column takes the other 15%.
  const columns: SiteColumn[] = [
    textColumn('name', t('t76'), '17%'),
    textColumn('ipAddress', t('t3386'), '20%'),
    { ...textColumn('user', t('t71'), '15%'), ...WIDE_SCREENS_ONLY },
    {
      key: 'password',
      title: t('t72'),
      width: '15%',
      // A fixed mask that does not read the entry, so it gives away neither the password nor its
      // length.
      render: () => '********',
      ...WIDE_SCREENS_ONLY,
    },
    {
      dataIndex: 'lastAccessed',
      title: t('t3459'),
      width: '18%',
      render: formatLastAccess,
      // Subtracting works because both sides are numbers, never NaN.
      sorter: (a, b) => timeOfLastAccess(a) - timeOfLastAccess(b),
      ...WIDE_SCREENS_ONLY,
    },
  ]

  // The menu button passes no tooltipTestId and so has no tooltip, unlike the log in button beside
  // it.
  const renderActions = (site: AddressBookEntry) => (
    <>
      <DropdownMenu
        closeOnSelect
        button={
          <RowButton
            site={site}
            label={t('t3478')}
            iconProps={{ glyph: ICON.DOTS_HORIZONTAL }}
            testId="address-book-options-btn"
          />
        }
      >
        <MenuItem testId="address-book-btn-edit" onClick={() => onEdit(site)}>
          {t('t2204')}
        </MenuItem>
        <MenuItem testId="address-book-btn-remove" onClick={() => onRemove(site)}>
          {t('t2215')}
        </MenuItem>
      </DropdownMenu>
      <LogInButton
        site={site}
        testId="addressBook-loginSite-button"
        tooltipTestId="addressBook-loginSite-tooltip"
        onClick={() => onLogIn(site)}
      />
    </>
  )

  return (
    <SiteTable
      testId="addressbook-table"
      sites={sites}
      columns={columns}
      actions={{ width: '15%', render: renderActions }}
    />
  )
}

function formatLastAccess(lastAccessed: string) {
  // The placeholder for "never" is shown as it stands instead of being read as a date.
  if (lastAccessed === EMPTY_VALUE) return EMPTY_VALUE
  const time = new Date(lastAccessed)
  return `${time.toLocaleDateString()} ${time.toLocaleTimeString()}`
}

/** A site that was never visited counts as the oldest. */
function timeOfLastAccess({ lastAccessed }: AddressBookEntry) {
  // Date.parse gives NaN for text that is no date, and `|| 0` turns that into the start of 1970,
  // before any real visit.
  return Date.parse(lastAccessed) || 0
}
