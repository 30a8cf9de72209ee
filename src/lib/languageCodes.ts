// What can be told of a language without the table of all languages, which the login page spares.

/** The three-letter code that commands carry. */
export function getUnitLanguageCode(languageName: string | null | undefined): string {
  if (!languageName) return 'eng'
  return IRREGULAR_UNIT_CODES.get(languageName) ?? abbreviate(languageName)
}

/** The tag by which browsers know a catalogue's language: "pr" and "sp" are our own codes. */
export function toLanguageTag(code = 'en'): string {
  return LANGUAGE_TAGS.get(code) ?? code
}

export function abbreviate(languageName: string): string {
  return languageName.slice(0, 3).toLowerCase()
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
