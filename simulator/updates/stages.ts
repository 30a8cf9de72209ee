// An upload is checked, then unpacked, then used. No step can be left out.
import { perUnit, type Unit } from '../state'
import { filesOf } from '../topics/files'
import { type Handler, reply, withSystemAccess } from '../wire/command'
import { readPackage } from './packages'

export const PACKAGE_NAME = 'smDownload.7z'

type Stage = 'checked' | 'unpacked'

/** By content, not by name, so that a new upload starts from the beginning. */
const stagesOf = perUnit(() => new WeakMap<Buffer, Stage>())

/** A step of an update: it tells in `return_code` whether it was done, or the number of a reason. */
export function step(run: (...args: Parameters<Handler>) => boolean | number): Handler {
  return withSystemAccess((...args) => {
    const outcome = run(...args)
    return reply({ return_code: typeof outcome === 'number' ? outcome : Number(!outcome) })
  })
}

export function uploaded(unit: Unit, name: string) {
  return filesOf(unit).get(`user/${name}`)
}

export function check(unit: Unit, name: string, isGenuine: (content: Buffer) => boolean) {
  const content = uploaded(unit, name)
  if (!content || !isGenuine(content)) return false
  stagesOf(unit).set(content, 'checked')
  return true
}

export function unpack(unit: Unit, name: string) {
  const content = uploaded(unit, name)
  if (!content || !stagesOf(unit).has(content)) return false
  stagesOf(unit).set(content, 'unpacked')
  return true
}

export function unpacked(unit: Unit, name: string) {
  const content = uploaded(unit, name)
  return content && stagesOf(unit).get(content) === 'unpacked' ? content : undefined
}

export function unpackedPackage(unit: Unit) {
  const content = unpacked(unit, PACKAGE_NAME)
  return content && readPackage(content)
}

/** What was unpacked is used up. The upload itself stays, for a test to compare. */
export function discard(unit: Unit, name: string) {
  const content = uploaded(unit, name)
  if (content) stagesOf(unit).delete(content)
}
