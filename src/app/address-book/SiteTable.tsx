/*
 * Supplies the table, columns and row buttons shared by the two site lists. A caller builds its
 * columns, mostly with textColumn, and passes a render function for the actions, which SiteTable
 * appends as the last column. There is no paging: the rows are shown in one list, and the header
 * cells stick to the top while it scrolls. Rows are keyed by the site's id, so ids must be unique
 * within a list.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { Button, type ButtonProps } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useWindowBreakpoint } from '@/design/foundation/layout/useWindowBreakpoint'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { compareLocaleInsensitive, EMPTY_VALUE } from '@/lib/text'
import type { AddressBookEntry } from '@/unit/address-book/entries'

export type SiteColumn = TableColumnConfig<AddressBookEntry>

interface SiteTableProps {
  sites: AddressBookEntry[]
  /**
   * The width is set by the caller, because it has to make up 100% with the caller's other
   * columns.
   */
  columns: SiteColumn[]
  /** The last column. */
  actions: { width: string; render: (site: AddressBookEntry) => ReactNode }
  testId: string
}

/** What the list of recent sites and the address book have in common. */
export function SiteTable({ sites, columns, actions, testId }: SiteTableProps) {
  const { t } = useTranslation()
  // Has no sorter, as buttons have no order.
  const actionColumn: SiteColumn = {
    key: 'actions',
    title: t('t3478'),
    width: actions.width,
    onHeaderCell: () => ({ textAlign: 'right' }),
    // The first argument is the cell's value, of which this column has none; the row's site is the
    // second.
    render: (_, site) => (
      <Div display="flex" alignItems="center" justifyContent="flex-end" mr="-4px">
        {actions.render(site)}
      </Div>
    ),
  }
  return (
    <Table
      testId={testId}
      rowKey="id"
      dataSource={sites}
      columns={[...columns, actionColumn]}
      pagination={false}
      emptyPlaceholder={<TitledEmptyState title={t('t3402')} styles={{ root: { pt: 5 } }} />}
      styles={{ th: { position: 'sticky', top: 0, zIndex: 1, px: 2 }, td: { px: 2, py: '6px' } }}
    />
  )
}

/**
 * A column that shows and sorts one text field. Sites without a value sort as empty text, not by
 * the placeholder they display.
 */
export function textColumn(
  field: 'name' | 'ipAddress' | 'user',
  title: string,
  width: string,
): SiteColumn {
  return {
    key: field,
    title,
    width,
    ellipsis: true,
    // The login page is always in English.
    sorter: (a, b) => compareLocaleInsensitive(a[field] ?? '', b[field] ?? '', 'en'),
    // The title attribute gives the full text where the ellipsis cuts it. `||` and not `??`, so
    // that an empty string shows the placeholder too.
    render: (_, site) => <span title={site[field]}>{site[field] || EMPTY_VALUE}</span>,
  }
}

interface RowButtonProps extends ButtonProps {
  site: AddressBookEntry
  label: string
  /** Without it the button has no tooltip. */
  tooltipTestId?: string
}

/**
 * An icon button for one row. The remaining props are spread last, so a caller can override the
 * defaults set here, the accessible name included.
 */
export function RowButton({ site, label, tooltipTestId, ...props }: RowButtonProps) {
  const isPhone = useWindowBreakpoint() === 'xs'
  // On a phone or a disabled button the tooltip is left out even if an id is given. The aria-label
  // still names the button there.
  const hasTooltip = tooltipTestId && !isPhone && !props.disabled
  return (
    <Button
      small
      variant="tertiary"
      // The button of each row has a name of its own.
      aria-label={`${label}: ${site.name || site.ipAddress}`}
      display="flex"
      flex="none"
      padding="4px"
      toolTip={
        hasTooltip
          ? {
              message: label,
              testId: tooltipTestId,
              // Above or below, the table's edge would cut it off in the outer rows.
              placement: 'left',
              styles: { root: { width: 'auto' }, bubble: { pointerEvents: 'none' } },
            }
          : undefined
      }
      {...props}
    />
  )
}

/**
 * Spreads the caller's props after its own, so the icon can be replaced; the label cannot, as the
 * type leaves it out.
 */
export function LogInButton(props: Omit<RowButtonProps, 'label'>) {
  const { t } = useTranslation()
  return (
    <RowButton
      label={t('t3471')}
      iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: -90 }}
      {...props}
    />
  )
}
