import { Children, cloneElement, isValidElement, type ReactNode, useState } from 'react'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { AccordionSectionProps } from './AccordionSection'
import { type OpenMap, withNewSections, withToggled } from './openMap'

export interface AccordionProps {
  /** `AccordionSection`s, or components that hand `isOpen` and `onToggle` on to one. */
  children?: ReactNode
  onSectionToggle?: (name: string, isOpen: boolean) => void
  enableSingleSectionOpen?: boolean
  styles?: PartStyles
}

export function Accordion({
  children,
  onSectionToggle,
  enableSingleSectionOpen,
  styles,
}: AccordionProps) {
  const theme = useTheme()
  const sections = Children.toArray(children).filter(isValidElement<AccordionSectionProps>)
  const [held, setHeld] = useState<OpenMap>(new Map())
  const openMap = withNewSections(
    held,
    sections.map(({ props }) => props),
  )
  if (openMap !== held) setHeld(openMap)

  function onToggle(name: string) {
    setHeld(withToggled(openMap, name, enableSingleSectionOpen))
    onSectionToggle?.(name, !openMap.get(name))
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
        cloneElement(section, { isOpen: openMap.get(section.props.name), onToggle }),
      )}
    </Div>
  )
}
