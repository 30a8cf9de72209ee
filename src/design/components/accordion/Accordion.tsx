import { Children, cloneElement, isValidElement, type ReactNode, useState } from 'react'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { AccordionSectionProps } from './AccordionSection'

export interface AccordionProps {
  /** `AccordionSection`s, or components that hand `isOpen` and `onToggle` on to one. */
  children?: ReactNode
  onSectionToggle?: (name: string, isOpen: boolean) => void
  /** Told the names of all open sections after each toggle. */
  onChange?: (openNames: string[]) => void
  enableSingleSectionOpen?: boolean
  /** The names of sections that start open, as with their own `defaultOpen`. */
  preExpanded?: readonly string[]
  /** The names of the open sections, for an owner that holds them itself. */
  openNames?: readonly string[]
  /** Off, the last open section cannot be closed. */
  allowZeroExpanded?: boolean
  styles?: PartStyles
}

/** Section name to open flag. A section that goes away is remembered, in case it comes back. */
type OpenMap = ReadonlyMap<string, boolean>

export function Accordion({
  children,
  onSectionToggle,
  onChange,
  enableSingleSectionOpen,
  preExpanded = [],
  openNames: givenNames,
  allowZeroExpanded = true,
  styles,
}: AccordionProps) {
  const theme = useTheme()
  const sections = Children.toArray(children).filter(isValidElement<AccordionSectionProps>)
  const [held, setHeld] = useState<OpenMap>(new Map())
  const ownMap = withNewSections(
    held,
    sections.map(({ props: { name, defaultOpen } }) => [
      name,
      defaultOpen || preExpanded.includes(name),
    ]),
  )
  if (ownMap !== held) setHeld(ownMap)
  const openMap = givenNames ? new Map(givenNames.map((name) => [name, true])) : ownMap

  function onToggle(name: string) {
    const toggled = withToggled(openMap, name, enableSingleSectionOpen)
    const openNames = sections.map(({ props }) => props.name).filter((one) => toggled.get(one))
    if (openNames.length === 0 && !allowZeroExpanded) return
    setHeld(toggled)
    onSectionToggle?.(name, openNames.includes(name))
    onChange?.(openNames)
  }

  return (
    <Div
      data-component="Accordion"
      bg="inherit"
      color={theme.palette.text.primary}
      {...bodyText(theme)}
      {...styles?.root}
    >
      {sections.map((section) =>
        cloneElement(section, { isOpen: openMap.get(section.props.name) ?? false, onToggle }),
      )}
    </Div>
  )
}

/** The same map when it knows every section already. */
function withNewSections(map: OpenMap, defaults: [name: string, isOpen: boolean][]): OpenMap {
  const added = defaults.filter(([name]) => !map.has(name))
  return added.length > 0 ? new Map([...map, ...added]) : map
}

function withToggled(map: OpenMap, name: string, closeOthers = false): OpenMap {
  const others = [...map].map(([other, isOpen]) => [other, isOpen && !closeOthers] as const)
  return new Map(others).set(name, !map.get(name))
}
