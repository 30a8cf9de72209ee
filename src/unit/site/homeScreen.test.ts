import { expect, test } from 'vitest'
import { PreferredUrl } from '../session/appState'
import { findHomeScreen } from './homeScreen'

const byToken = { token: '4|{Home_Screen}', li: '12', iVal: PreferredUrl.Alarms }
const byPlace = { token: '4|{Other}', li: '9', iVal: PreferredUrl.Equipment }

test.each([
  { when: 'the token outranks the place', l: [byPlace, byToken], expected: '3' },
  { when: 'only the place fits', l: [{ li: '1' }, byPlace], expected: '1' },
  { when: 'the item has no value', l: [{ token: byToken.token }, byPlace], expected: '0' },
  { when: 'the reply holds a single item', l: byToken, expected: '0' },
  { when: 'the reply holds none', l: undefined, expected: '0' },
])('the home screen is $expected when $when', ({ l, expected }) => {
  expect(findHomeScreen({ items: { l } })).toBe(expected)
})
