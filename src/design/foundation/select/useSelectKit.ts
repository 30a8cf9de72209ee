import { type KeyboardEvent, useEffect, useId, useRef } from 'react'
import { createFilter } from 'react-select'
import { useIsInDialog } from '../modal/useIsInDialog'
import { titleCutParts } from '../text/titleCutText'
import { useTheme } from '../theme/ThemeProvider'
import { selectSlots } from './selectSlots'
import { selectStyles } from './selectStyles'
import type { SelectFieldProps, SelectOption } from './selectTypes'

/** The kit itself would search the values too, which nobody sees. */
const searchLabels = createFilter<SelectOption>({ stringify: ({ label }) => label })

/** The properties of the wrapper and of the kit that make a select look like the other fields. */
export function useSelectKit<Option extends SelectOption, IsMulti extends boolean>({
  searchable = false,
  defaultOpen,
  tabIndex = 0,
  elRef,
  styles: partStyles = {},
  testId,
  components,
  onKeyDown,
  ...props
}: SelectFieldProps<Option, IsMulti>) {
  const theme = useTheme()
  const fallbackId = useId()
  const wrapper = useRef<HTMLDivElement>(null)
  const isInDialog = useIsInDialog(wrapper)
  // Back may lead to a page that keeps the select: its open menu would go on covering that one.
  useEffect(() => {
    function closeMenu() {
      const focused = document.activeElement
      const isOpen = isExpanded(focused) && wrapper.current?.contains(focused)
      if (isOpen && focused instanceof HTMLElement) focused.blur()
    }
    addEventListener('popstate', closeMenu)
    return () => removeEventListener('popstate', closeMenu)
  }, [])
  const field = { ...props, partStyles }
  const isDisabled = props.disabled || props.readOnly
  return {
    // The disabled kit ignores the pointer: its cursor and hover title have to come from the wrapper.
    wrapperProps: {
      testId,
      elRef: wrapper,
      cursor: props.disabled && 'not-allowed',
      onMouseOver: isDisabled ? titleCutParts : undefined,
      ...partStyles.root,
    },
    kitProps: {
      inputId: props.name ?? fallbackId,
      placeholder: props.label ?? '',
      isSearchable: searchable,
      filterOption: searchLabels,
      isDisabled,
      defaultMenuIsOpen: defaultOpen,
      // A dialog's kit holds any input with a tab stop for reachable, and in Safari Tab would end there.
      tabIndex: isDisabled ? -1 : Number.parseInt(String(tabIndex), 10) || 0,
      'aria-label': typeof props.label === 'string' ? props.label : undefined,
      'aria-invalid': props.error ? true : undefined,
      // A dialog's scrolling content would cut the menu off.
      ...(isInDialog && { menuPortalTarget: document.body, menuPosition: 'fixed' as const }),
      ...field,
      ref: elRef,
      components: { ...selectSlots, ...components },
      styles: selectStyles<Option, IsMulti>(theme, field),
      onKeyDown(event: KeyboardEvent<HTMLDivElement>) {
        // The Escape that closes the menu must not also close a dialog around the select.
        if (event.key === 'Escape' && isExpanded(event.target)) event.stopPropagation()
        onKeyDown?.(event)
      },
    },
  }
}

/** Not by the property `ariaExpanded`, which some of the browsers that we serve lack. */
function isExpanded(target: EventTarget | null) {
  return target instanceof Element && target.getAttribute('aria-expanded') === 'true'
}
