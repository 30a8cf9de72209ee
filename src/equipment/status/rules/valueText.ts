import { EMPTY_VALUE } from '@/lib/text'

const OFFLINE_MARK = 'OffLn'

/** A value text cut in two, to be shown large: "4.56 °C" is "4.6" and "°C". */
export function splitMainValue(text = ''): { value: string; symbol: string } {
  const symbol = extractUnitSymbol(text)
  if (/\d|NaN/.test(text)) return { value: formatStatusNumber(text), symbol }
  // A text without digits would be formatted as 0.0, which passes for a reading.
  if (text.startsWith(EMPTY_VALUE) || !symbol) return { value: EMPTY_VALUE, symbol }
  return { value: text, symbol: '' }
}

export function formatStatusNumber(text: string | undefined): string {
  if (!text || text === EMPTY_VALUE || text.includes('NaN')) return EMPTY_VALUE
  const size = Number(text.replace(/[^\d.]/g, ''))
  if (Number.isNaN(size)) return EMPTY_VALUE
  return `${text.includes('-') ? '-' : ''}${size.toFixed(1)}`
}

export function extractUnitSymbol(text = ''): string {
  if (text.includes('NaN')) return text.split(' ')[1] ?? ''
  return text.replace('.', '').replace('-', '').replace(OFFLINE_MARK, '').replace(/\d/g, '').trim()
}
