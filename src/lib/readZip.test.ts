import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { openZip } from './readZip'

test('a name that a Mac has packed is the one that a project lists', async () => {
  const zip = zipSync({ 'Fla\u0308che.flp': new Uint8Array() })
  const [entry] = await openZip(new Blob([new Uint8Array(zip)]))
  expect(entry?.name).toBe('Fl\u00e4che.flp')
})

test('an opened archive lists its files, and a damaged one fails only when it is read', async () => {
  const files = { views: { 'plan.flp': strToU8('plan') }, 'photo.jpg': strToU8('pixels') }
  const bytes = Buffer.from(zipSync(files, { level: 0 }))
  bytes.write('x', bytes.indexOf('pixels'))

  const zip = await openZip(new Blob([bytes]))
  expect(zip.map(({ name }) => name)).toEqual(['views/plan.flp', 'photo.jpg'])
  expect(await zip[0]?.read()).toEqual(strToU8('plan'))
  await expect(zip[1]?.read()).rejects.toThrow()
  await expect(openZip(new Blob(['no archive']))).rejects.toThrow()
})
