import { unstable_serialize } from 'swr'
import type { UnitRecord } from '@/unit/site/unitRecord'

type ReadKey = readonly unknown[] | null | undefined | false

/**
 * The key under which the cache holds a read. In it, each unit stands for its address and URL: the
 * names, marks and counts of its record change while somebody works on it, which begins no other read.
 */
export function toCacheKey(key: ReadKey): readonly unknown[] | null {
  return key ? (shorten(key) as readonly unknown[]) : null
}

/** As a text, for `mutate` and for comparing keys. */
export function getCacheId(key: ReadKey): string {
  return unstable_serialize(toCacheKey(key))
}

/** Most parts of a key are the same from one drawing to the next. */
const shortParts = new WeakMap<object, unknown>()

function shorten(part: unknown): unknown {
  if (!isListOrRecord(part)) return part
  if (!shortParts.has(part)) {
    shortParts.set(part, isUnit(part) ? reachOf(part) : shortenMembers(part))
  }
  return shortParts.get(part)
}

function shortenMembers(part: object): unknown {
  const members = Object.entries(part).map(([name, member]) => ({
    ...{ name, member },
    short: shorten(member),
  }))
  if (members.every(({ member, short }) => member === short)) return part
  if (Array.isArray(part)) return members.map(({ short }) => short)
  return Object.fromEntries(members.map(({ name, short }) => [name, short]))
}

function isListOrRecord(part: unknown): part is object {
  return Array.isArray(part) || Object.prototype.toString.call(part) === '[object Object]'
}

function isUnit(part: object): part is UnitRecord {
  return 'unit_addr' in part
}

function reachOf({ unit_addr, url }: UnitRecord) {
  return [unit_addr, url]
}
