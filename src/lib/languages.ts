import { LANGUAGES } from './languageTable'

// A language has three notations: the name that a unit reports ("Danish"), the three-letter code
// that commands carry ("dan"), and the two-letter code of the message catalogue ("da").

/** Catalogue code of a language name. Not for three-letter codes: "eng" is part of "Bengali". */
export function getLanguageCode(languageName: string | null | undefined): string {
  if (!languageName) return 'en'
  const wanted = languageName.toLowerCase()
  const language = LANGUAGES.find(
    ({ name, nativeName }) =>
      name.toLowerCase().includes(wanted) || nativeName.toLowerCase().includes(wanted),
  )
  return language?.code ?? 'en'
}

export function getUnitLanguageCode(languageName: string | null | undefined): string {
  if (!languageName) return 'eng'
  return IRREGULAR_UNIT_CODES.get(languageName) ?? abbreviate(languageName)
}

export function getLanguageCodeFromUnitCode(unitCode: string | null | undefined): string {
  if (!unitCode) return 'en'
  return (
    PREFERRED_LANGUAGES.get(unitCode) ??
    LANGUAGES.find(({ name }) => unitCode.includes(abbreviate(name)))?.code ??
    'en'
  )
}

/** The tag by which browsers know a catalogue's language: "pr" and "sp" are our own codes. */
export function toLanguageTag(code = 'en'): string {
  return LANGUAGE_TAGS.get(code) ?? code
}

const LANGUAGE_TAGS = new Map([
  ['pr', 'pt-BR'],
  ['pt', 'pt-PT'],
  ['sp', 'es-419'],
  ['zh', 'zh-Hans'],
])

const IRREGULAR_UNIT_CODES = new Map([
  ['Spanish (Spain)', 'esp'],
  ['Portuguese (Portugal)', 'prt'],
])

/** Codes for which the table's first match (Esperanto, Chichewa ...) is not what a unit means. */
const PREFERRED_LANGUAGES = new Map([
  ['esp', 'es'],
  ['prt', 'pt'],
  ['chi', 'zh'],
  ['rom', 'ro'],
  ['tur', 'tr'],
])

function abbreviate(languageName: string): string {
  return languageName.slice(0, 3).toLowerCase()
}
