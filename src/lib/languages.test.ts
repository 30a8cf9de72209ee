import { expect, test } from 'vitest'
import { getUnitLanguageCode } from './languageCodes'
import { getLanguageCode, getLanguageCodeFromUnitCode } from './languages'

test.each([
  ['English', 'eng', 'en'],
  ['DANISH', 'dan', 'da'],
  ['German', 'ger', 'de'],
  ['French', 'fre', 'fr'],
  ['Russian', 'rus', 'ru'],
  ['Chinese', 'chi', 'zh'],
  ['Chinese (simplified)', 'chi', 'zh'],
  ['Turkish', 'tur', 'tr'],
  ['Norwegian', 'nor', 'nb'],
  ['Spanish (Spain)', 'esp', 'es'],
  ['Spanish (Americas)', 'spa', 'sp'],
  ['Portuguese (Portugal)', 'prt', 'pt'],
  ['Portuguese (Brazil)', 'por', 'pr'],
  ['Klingon', 'kli', 'en'],
  ['', 'eng', 'en'],
])('%j is %s to a unit and %s to the catalogue', (name, unitCode, code) => {
  expect(getUnitLanguageCode(name)).toBe(unitCode)
  expect(getLanguageCode(name)).toBe(code)
  expect(getLanguageCodeFromUnitCode(unitCode)).toBe(code)
})

test('a native name is understood too', () => {
  expect(getLanguageCode('Deutsch')).toBe('de')
})
