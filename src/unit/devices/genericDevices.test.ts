import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { fetchGenericDevices } from './genericDevices'

test('doubles, other node types and devices without a description are left out', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  const device = (name: string, node: number, filex = 1, nodetype = 16) =>
    `<device host="0" name="${name}" nodetype="${nodetype}" node="${node}" mod="0" point="0" filex="${filex}"/>`
  const devices = [
    device('First', 1),
    device('Undescribed', 2, -1),
    device('Second', 3),
    device('Double', 1),
    device('Meter', 4, 1, 6),
  ]
  main.trouble({ reply: `<resp error="0">${devices.join('')}</resp>` })

  expect(await fetchGenericDevices(url, user, true)).toMatchObject([
    { name: 'First' },
    { name: 'Second' },
  ])
  expect(main.log[0]?.attributes).toMatchObject({ action: 'read_generic', session_update: 'no' })
})

test('the fourth attempt is the last', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  main.trouble('http-500', { times: 7 })

  await expect(fetchGenericDevices(url, user)).rejects.toThrow('1000')
  expect(await fetchGenericDevices(url, user)).not.toHaveLength(0)
  expect(main.log).toHaveLength(8)
})
