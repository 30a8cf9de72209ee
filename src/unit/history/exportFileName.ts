export enum HistoryFileExtension {
  HST = '.hst',
  CSV = '.csv',
  PDF = '.pdf',
}

/** Many scripts write their vowels as marks, which so count as letters. */
const UNSAFE_FILE_NAME_CHARS = /[^\p{L}\p{M}\p{Nd}\s\-'!#()&=[\]_~^.,]/gu

const WEEKDAY = 'Mon|Tue|Wed|Thu|Fri|Sat|Sun'
const MONTH =
  'Jan(uary)?|Feb(ruary)?|Mar(ch)?|Apr(il)?|May|June?|July?|Aug(ust)?|Sep(tember)?|Oct(ober)?|Nov(ember)?|Dec(ember)?'
const DATE_TEXT = new RegExp(
  String.raw`\s*\b((${WEEKDAY}) )?(${MONTH}) \d\d? (\d{4}|\d\d)( \d{4})?\b`,
)

/** "Store 12 Main Mon Dec 21 2026 1805.hst" */
export function historyExportFileName(
  storeName: string | undefined,
  unitName: string | undefined,
  extension: HistoryFileExtension,
  time = new Date(),
) {
  const clock = time.toTimeString().slice(0, 5).replace(':', '')
  const name = [storeName, unitName, time.toDateString(), clock].join(' ') + extension
  return name.trim().replace(UNSAFE_FILE_NAME_CHARS, '-')
}

/** The time of the export would pass for that of the samples. */
export function stripDateText(text: string) {
  return DATE_TEXT.test(text) ? text.replace(DATE_TEXT, '').trim() : text
}
