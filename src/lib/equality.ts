/** Compares JSON texts: the order of members counts, members without a value do not. */
export function isJsonEqual(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}

/** Structural equality that stops at the first difference; fit for comparing React properties. */
export function isDeepEqual(a: unknown, b: unknown): boolean {
  return areEqual(a, b, [])
}

/** A React element points back to the component that made it through these members. */
const ELEMENT_BOOKKEEPING = new Set(['_owner', '__v', '__o'])

function areEqual(a: unknown, b: unknown, ancestors: object[]): boolean {
  if (a === b) return true
  if (!isObject(a) || !isObject(b)) return Object.is(a, b)
  if (Object.getPrototypeOf(a) !== Object.getPrototypeOf(b) && !(isPlain(a) && isPlain(b))) {
    return false
  }
  if (ancestors.includes(a)) {
    console.warn('get-is-equal cannot handle circular refs')
    return false
  }
  ancestors.push(a)
  const equal = haveEqualContent(a, b, ancestors)
  ancestors.pop()
  return equal
}

function haveEqualContent(a: Members, b: Members, ancestors: object[]): boolean {
  if (isPlain(a)) return haveEqualMembers(a, b, ancestors)
  if (isIndexed(a) && isIndexed(b)) {
    if (a.length !== b.length) return false
    for (let index = 0; index < a.length; index++) {
      if (!areEqual(a[index], b[index], ancestors)) return false
    }
    return true
  }
  if (a instanceof Map && b instanceof Map) {
    if (a.size !== b.size) return false
    for (const [key, value] of a) {
      if (!b.has(key) || !areEqual(value, b.get(key), ancestors)) return false
    }
    return true
  }
  if (a instanceof Set && b instanceof Set) {
    if (a.size !== b.size) return false
    for (const member of a) if (!b.has(member)) return false
    return true
  }
  if (typeof Element !== 'undefined' && a instanceof Element) return false
  if (a.valueOf !== Object.prototype.valueOf) return Object.is(a.valueOf(), b.valueOf())
  if (a.toString !== Object.prototype.toString) return a.toString() === b.toString()
  return haveEqualMembers(a, b, ancestors)
}

function haveEqualMembers(a: Members, b: Members, ancestors: object[]): boolean {
  const keys = Object.keys(a)
  if (keys.length !== Object.keys(b).length) return false
  return keys.every(
    (key) =>
      Object.hasOwn(b, key) &&
      ((a.$$typeof && ELEMENT_BOOKKEEPING.has(key)) || areEqual(a[key], b[key], ancestors)),
  )
}

type Members = Record<string, unknown>

function isObject(value: unknown): value is Members {
  return typeof value === 'object' && value !== null
}

/** Records read from a unit have no prototype, and still equal their copies. */
function isPlain(value: object): boolean {
  const prototype = Object.getPrototypeOf(value)
  return prototype === null || prototype === Object.prototype
}

function isIndexed(value: object): value is ArrayLike<unknown> {
  return Array.isArray(value) || (ArrayBuffer.isView(value) && 'length' in value)
}
