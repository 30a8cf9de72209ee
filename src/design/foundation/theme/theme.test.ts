/*
 * Pins the figures that the theme, shade and transition helpers derive, so a change to a default
 * or a formula shows up here.
 */
import { expect, test } from 'vitest'
import { alpha, darken, lighten } from './colors'
import { createTheme, defaultTheme } from './theme'
import { createTransition } from './transitions'

test('derived tokens', () => {
  expect(defaultTheme.typography.h4).toMatchObject({
    fontSize: '1.5rem',
    letterSpacing: '0.01563em',
  })
  expect(defaultTheme.spacing).toMatchObject({ xxs: 4, md: 16, xxlg: 28 })
  expect(defaultTheme.shadows[1]).toBe(
    '0px 1px 3px -2px rgba(48,48,48,0.4),0px 1px 1px -1px rgba(48,48,48,0.1),0px 2px 1px -1px rgba(48,48,48,0.15)',
  )
})

test('an override merges records, replaces lists and leaves the default theme alone', () => {
  // The empty first argument keeps the default options, so the list arrives as an override and
  // replaces the four widths. Given as an option, it would be appended to them.
  const theme = createTheme({}, { palette: { text: { primary: '#000000' } }, breakpoints: ['1px'] })
  expect(theme.palette.text).toMatchObject({ primary: '#000000', secondary: '#686868' })
  expect(theme.breakpoints).toEqual(['1px'])
  // Guards the palette records that built themes share: a merge that wrote into them would change
  // the default theme too.
  expect(defaultTheme.palette.text.primary).toBe('#303030')
})

// The capitals kept in the first row show that an amount of 0 returns the input itself, since a
// mixed colour comes out in lower case.
test.each([
  [darken('#FAFAFA', 0), '#FAFAFA'],
  [darken('#FFFFFF', 0.2), '#cccccc'],
  [lighten('#F1C40F', 0.5), '#f8e287'],
  [alpha('#46b9f3', 0.25), 'rgba(70, 185, 243, 0.25)'],
  [lighten('transparent', 0.5), 'transparent'],
])('shade %s', (shade, expected) => {
  expect(shade).toBe(expected)
})

test('a transition has one part per property', () => {
  expect(
    createTransition(['color', 'top'], { duration: 'shorter', easing: 'sharp', delay: 5 }),
  ).toBe('color 200ms cubic-bezier(0.4, 0, 0.6, 1) 5ms,top 200ms cubic-bezier(0.4, 0, 0.6, 1) 5ms')
})
