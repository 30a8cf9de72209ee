import { abbreviate } from './languageCodes'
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

export function getLanguageCodeFromUnitCode(unitCode: string | null | undefined): string {
  if (!unitCode) return 'en'
  return (
    PREFERRED_LANGUAGES.get(unitCode) ??
    LANGUAGES.find(({ name }) => unitCode.includes(abbreviate(name)))?.code ??
    'en'
  )
}

/** Codes for which the table's first match (Esperanto, Chichewa ...) is not what a unit means. */
const PREFERRED_LANGUAGES = new Map([
  ['esp', 'es'],
  ['prt', 'pt'],
  ['chi', 'zh'],
  ['rom', 'ro'],
  ['tur', 'tr'],
])
