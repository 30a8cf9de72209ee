// Outside a page, or in one that may have no cookies, nothing is read and nothing is written.

/** An attribute whose value is `true` is written as its bare name. */
export type CookieAttributes = Record<string, string | number | true>

const DEFAULT_ATTRIBUTES: CookieAttributes = {
  path: '/',
  samesite: 'strict',
  'max-age': 30 * 24 * 60 * 60,
}

export function getCookie(name: string): string | undefined {
  try {
    const prefix = `${encodeURIComponent(name)}=`
    const cookie = document.cookie.split('; ').find((entry) => entry.startsWith(prefix))
    return cookie && decodeURIComponent(cookie.slice(prefix.length))
  } catch {
    return undefined
  }
}

export function setCookie(name: string, value: string, attributes?: CookieAttributes): void {
  const attributeTexts = Object.entries({ ...DEFAULT_ATTRIBUTES, ...attributes }).map(
    ([key, setting]) => (setting === true ? key : `${key}=${setting}`),
  )
  try {
    const pair = `${encodeURIComponent(name)}=${encodeURIComponent(value)}`
    // biome-ignore lint/suspicious/noDocumentCookie: the Cookie Store API is missing over plain HTTP
    document.cookie = [pair, ...attributeTexts].join('; ')
  } catch {
    // Cookies only carry conveniences: where they are blocked, the page goes on without.
  }
}

export function deleteCookie(name: string): void {
  setCookie(name, '', { 'max-age': -1 })
}
