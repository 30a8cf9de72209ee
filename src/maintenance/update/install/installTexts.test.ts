import { expect, test } from 'vitest'
import en from '@/runtime/messages/en.json'
import { UpdateType } from '@/unit/updates/updateTypes'
import { XmlError } from '@/unit/wire/xmlError'
import { describeInstallFailure, stageKeyOf } from './installTexts'

const texts: Record<string, string> = en
const t = (key: string) => texts[key] ?? key

test.each([
  // Somebody else updates the same unit.
  ['uploading', new XmlError({ code: 97 }), `${en.t3014} ${en.t2097}`],
  [
    'unzipping',
    new Error(undefined, { cause: new XmlError({ code: 78 }) }),
    `${en.t3016} ${en.t2078}`,
  ],
  [
    'sendingFiles',
    new Error('t3240', { cause: new XmlError({ code: 92 }) }),
    `${en.t3240} ${en.t2092}`,
  ],
  ['uploading', new TypeError('Failed to fetch'), en.t3014],
  ['installing', new Error('t5201', { cause: '4.1.2' }), `${en.t5201} 4.1.2`],
] as const)('a failure while %s gives the reason that the unit gave: %s', (stage, error, text) => {
  expect(describeInstallFailure({ stage, error }, true, t)).toBe(text)
})

test.each([
  ['SPK', 'installing', en.t3051],
  ['DPK', 'installing', en.t743],
  ['Q47', 'restarting', en.t743],
  ['EPK', 'restarting', en.t3069],
] as const)('an update of kind %s reads while %s: %s', (type, stage, text) => {
  expect(t(stageKeyOf(stage, UpdateType[type]) ?? '')).toBe(text)
})
