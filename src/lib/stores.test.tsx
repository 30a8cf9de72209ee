import { afterEach, expect, test, vi } from 'vitest'
import { deleteCookie, getCookie, setCookie } from './cookies'
import { persistentStore, sessionStore } from './stores'

afterEach(() => {
  vi.restoreAllMocks()
  persistentStore.remove('probe')
  sessionStore.remove('probe')
})

test("the stores are the page's own, and a text that is not JSON reads as nothing", () => {
  persistentStore.setJson('probe', { a: 1 })
  sessionStore.set('probe', '{')

  expect(localStorage.getItem('probe')).toBe('{"a":1}')
  expect(sessionStorage.getItem('probe')).toBe('{')
  expect(sessionStore.getJson('probe')).toBeUndefined()
})

test('a full store says so instead of failing', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  expect(persistentStore.set('probe', 'text')).toBe(false)
})

test('a cookie is found by its whole name, whatever name and value hold', () => {
  setCookie('xa.b (1)', 'https:; a=b')
  expect(getCookie('xa.b (1)')).toBe('https:; a=b')
  expect(getCookie('a.b (1)')).toBeUndefined()

  deleteCookie('xa.b (1)')
  expect(getCookie('xa.b (1)')).toBeUndefined()
})

test('given attributes replace the defaults in their place, or follow them', () => {
  const write = vi.spyOn(Document.prototype, 'cookie', 'set').mockImplementation(() => {})
  setCookie('nextProtocol', 'https:', { secure: true, 'max-age': 10 })
  expect(write).toHaveBeenCalledWith(
    'nextProtocol=https%3A; path=/; samesite=strict; max-age=10; secure',
  )
})
