// What the two lists of the page are drawn with.
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/design/components/dropdown/Dropdown'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { A, Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'

export const PanelLabel = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  flex: 'none',
  px: `${theme.spacing.md}px`,
  fontWeight: 'bold',
}))`
  text-transform: uppercase;
`

/** Stands in an element with the role "table", as does `ListHeader`. */
export const ListLine = styled(Div).attrs(({ theme }) => ({
  role: 'row',
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  minHeight: 48,
  px: `${theme.spacing.xs}px`,
  borderBottom: `1px solid ${theme.palette.divider}`,
}))``

/**
 * A role given by the caller replaces "cell", as the header does with "columnheader". The border
 * box keeps the padding inside the given width, so header and row cells of equal width line up,
 * and `minWidth` 0 lets a cell shrink below its content, where long words then break.
 */
export const Cell = styled(Div).attrs(({ theme, role = 'cell' }) => ({
  role,
  display: 'flex',
  alignItems: 'center',
  boxSizing: 'border-box',
  minWidth: 0,
  px: `${theme.spacing.xs}px`,
}))`
  overflow-wrap: anywhere;
`

/** Drawn `as` a router link. */
export const NameLink = styled(A)`
  padding: 12px 0;
  color: ${({ theme }) => theme.palette.text.primary};
  font-weight: bold;
  text-decoration: none;
  &:hover {
    text-decoration: underline;
  }
`

/**
 * The titles serve as React keys, so no two columns may have the same one.
 */
export function ListHeader({ columns }: { columns: { title: string; width: string }[] }) {
  const { palette, typography } = useTheme()
  return (
    <ListLine minHeight={40} color={palette.text.secondary} fontSize={typography.fontSizeSmall}>
      {columns.map(({ title, width }) => (
        <Cell key={title} role="columnheader" width={width} style={{ textTransform: 'uppercase' }}>
          {title}
        </Cell>
      ))}
    </ListLine>
  )
}

/** The room for a spinner, an empty state or an error in place of the rows. */
export function ListState({ height = 200, children }: { height?: number; children: ReactNode }) {
  // The grid centres the content vertically within `height`, and the relative position makes this
  // box the frame for anything inside that is placed absolutely.
  return (
    <Div position="relative" display="grid" alignItems="center" height={height}>
      {children}
    </Div>
  )
}

interface RowMenuProps {
  /** What the row stands for. */
  name: string
  /**
   * Drawn in the order given. The label is the React key, so it must be unique within one menu.
   */
  entries: RowMenuEntry[]
  /**
   * Puts a spinner in place of the dots and disables the button, so that no second command can be
   * picked from this menu while one is running.
   */
  isBusy?: boolean
}

interface RowMenuEntry {
  label: string
  glyph: string
  onSelect: () => void
  /**
   * A disabled entry stays in the menu, greyed out. A click on it neither closes the menu nor
   * calls `onSelect`.
   */
  disabled?: boolean
}

/**
 * The button's label carries the row's name, so the menus of a long list can be told apart, while
 * its title holds just the general text.
 */
export function RowMenu({ name, entries, isBusy }: RowMenuProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  // Changes only the looks of a disabled entry. The refusal itself is in the click handler.
  const barred = { color: palette.text.disabled, cursor: 'not-allowed', hoverBg: 'transparent' }
  return (
    <Dropdown
      iconOnly
      label={`${t('t2218')}: ${name}`}
      icon={isBusy ? undefined : { glyph: ICON.DOTS_HORIZONTAL }}
      placement="bottom-end"
      isDisabled={isBusy}
      buttonProps={{
        variant: 'tertiary',
        small: true,
        keepsFocus: true,
        frontComponent: isBusy && BUTTON_SPINNER,
        styles: { text: { width: 'auto', ml: 0 } },
        title: t('t2218'),
        toolTip: {
          message: isBusy && t('t3827'),
          placement: 'left',
          styles: { root: { width: 'auto' } },
        },
      }}
      testIds={{ button: 'row-menu-button', contentContainer: 'row-menu' }}
      styles={{ menu: { zIndex: 4 } }}
      renderList={({ closeDropdown }) =>
        entries.map(({ label, glyph, onSelect, disabled }) => (
          <Dropdown.Item
            key={label}
            aria-disabled={disabled}
            {...(disabled && barred)}
            onClick={() => {
              // `aria-disabled` announces the state but stops no click, so the handler has to turn
              // it away.
              if (disabled) return
              // The menu is closed before the entry acts, so that a dialog opened by `onSelect`
              // does not come up while the menu is still being shown.
              closeDropdown()
              onSelect()
            }}
          >
            <Icon glyph={glyph} size={20} styles={{ root: { mr: '12px' } }} />
            {label}
          </Dropdown.Item>
        ))
      }
    />
  )
}
