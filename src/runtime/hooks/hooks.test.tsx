import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { persistentStore } from '@/lib/stores'
import { useAsyncWithCount } from './useAsync'
import { useFuzzySearch } from './useFuzzySearch'
import { usePersistentSet, usePersistentValue } from './usePersistentValue'

const KEY = 'hookProbe'

afterEach(() => {
  vi.useRealTimers()
  persistentStore.remove(KEY)
})

test('an operation on demand keeps its value or its failure, and counts both', async () => {
  const parse = async (text: string): Promise<unknown> => JSON.parse(text)
  const { result, act } = await renderHook(() => useAsyncWithCount(parse, false))
  expect(result.current.executeCount).toBe(0)

  await act(() => result.current.execute('7'))
  expect(result.current).toMatchObject({ value: 7, pending: false, executeCount: 1 })

  await act(() => result.current.execute('{'))
  expect(result.current).toMatchObject({ value: undefined, pending: false, executeCount: 2 })
  expect(result.current.error).toBeInstanceOf(SyntaxError)
})

test('a search ranks after a pause, and clearing it shows everything at once', async () => {
  vi.useFakeTimers()
  const sites = [
    { name: 'Hall v10.0', ipAddress: '172.16.0.1' },
    { name: 'Depot', ipAddress: '192.168.7.7' },
    { name: 'Store', ipAddress: '10.0.0.5' },
  ]
  const { result, act } = await renderHook(() => useFuzzySearch([...sites], ['name', 'ipAddress']))
  const search = (value: string) =>
    act(() => result.current.onSearchInputChange({ target: { value } }))

  await search('10.0 ')
  expect(result.current.data).toEqual(sites)
  await act(() => vi.advanceTimersByTime(500))
  expect(result.current.data).toEqual([sites[2], sites[0]])
  await search(' ')
  expect(result.current.data).toEqual(sites)
})

test('equal matches are in the order of their numbers', async () => {
  vi.useFakeTimers()
  const sites = ['Store 10', 'Store 2'].map((name) => ({ name }))
  const { result, act } = await renderHook(() => useFuzzySearch(sites, ['name']))
  await act(() => result.current.onSearchInputChange({ target: { value: 'store' } }))
  await act(() => vi.advanceTimersByTime(500))
  expect(result.current.data).toEqual(sites.toReversed())
})

test('a search follows a list that arrives late', async () => {
  const { result, rerender } = await renderHook((items?: { name: string }[]) =>
    useFuzzySearch(items, ['name']),
  )
  await rerender([{ name: 'Store' }])
  expect(result.current.data).toEqual([{ name: 'Store' }])
})

test.each([
  ['nothing', '', 1, '1'],
  ['a value', '0', 0, '0'],
  ['a damaged text', '{', 1, '{'],
])('a persistent value over %s', async (_, stored, value, storedAfterwards) => {
  persistentStore.set(KEY, stored)
  const { result } = await renderHook(() => usePersistentValue(KEY, 1))
  expect(result.current[0]).toBe(value)
  expect(persistentStore.get(KEY)).toBe(storedAfterwards)
})

test('a persistent set holds each value once, and removing it only drops the stored list', async () => {
  const { result, act } = await renderHook(() => usePersistentSet(KEY))
  await act(() => ['a', 'b', 'a'].forEach(result.current.add))
  expect(persistentStore.getJson(KEY)).toEqual(['a', 'b'])

  await act(result.current.remove)
  expect(persistentStore.get(KEY)).toBeUndefined()
  expect(result.current.all).toEqual(['a', 'b'])
})
