/*
 * Samples for looking over the theme by eye: the heading and label styles, the main palette
 * colours, and a block whose width depends on the screen.
 */
import { Div, P } from '../styling/primitives'
import { useTheme } from '../theme/ThemeProvider'
import { FieldLabel } from './FieldLabel'
import { Heading3, Heading4, Heading5, TitleHeading } from './Headings'

export function Typography() {
  return (
    <div className="gallery-column">
      <Heading3>Medium temperature rack</Heading3>
      <Heading4>Suction group A1</Heading4>
      <Heading5>Dairy case 3</Heading5>
      <TitleHeading>Active alarms</TitleHeading>
      <FieldLabel>Cut-out temperature</FieldLabel>
      <P my={0}>The case has been above its limit for 30 minutes.</P>
    </div>
  )
}

export function Colours() {
  const { palette } = useTheme()
  // The const assertion keeps the names as literals, so the compiler checks that each one is a
  // palette entry with a main colour.
  const names = [
    'brand',
    'primary',
    'secondary',
    'success',
    'info',
    'warning',
    'error',
    'defrost',
  ] as const
  return (
    <div className="gallery-row">
      {names.map((name) => (
        <Div key={name} width={80} pt={1} borderTop={`40px solid ${palette[name].main}`}>
          {name}
        </Div>
      ))}
    </div>
  )
}

export function ResponsiveWidth() {
  const { palette } = useTheme()
  // Five widths go with the default theme's four breakpoints: a base width and one more for each
  // breakpoint.
  return <Div width={['100%', '80%', '60%', '50%', '40%']} height={24} bg={palette.info.main} />
}
