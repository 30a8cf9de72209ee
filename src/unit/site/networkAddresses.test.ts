import { expect, test } from 'vitest'
import { findAddresses, findConnectedIp, getFailedNetworkAddress } from './networkAddresses'
import { classifyUnitNetworks } from './networks'

const annex = { addr: '1', name: 'Annex', ip: '10.0.0.6', port: '443' }
const mainOf = (external_internet: string, annexOutside = '203.0.113.6') => ({
  unit_addr: '0',
  unit_name: 'Main',
  external_internet,
  unit: [annex, { addr: '0', name: 'Main', ip: '10.0.0.5', port: '443' }],
  unit_internet: [
    { ...annex, ip: annexOutside, port: '8443' },
    { addr: '0', name: 'Main', ip: '203.0.113.5', port: '8442' },
  ],
})

test.each([
  ['0', '203.0.113.6', undefined, 'https://10.0.0.6:443'],
  ['1', '203.0.113.6', '203.0.113.6', 'https://203.0.113.6:8443'],
  ['1', '0', undefined, 'https://10.0.0.6:443'],
])('external_internet %s with the outside host %s', (isOn, host, shown, link) => {
  const main = mainOf(isOn, host)
  const { internal, external } = findAddresses(main, '1')
  expect([internal, external?.ip]).toEqual([annex, shown])
  expect(getFailedNetworkAddress(annex, main, 'https:')).toBe(link)
})

test.each([
  ['0', '10.0.0.5', '10.0.0.5'],
  ['1', '10.0.0.5', '203.0.113.5'],
  ['1', 'store.example.com', 'store.example.com'],
])('external_internet %s, logged in at %s: connected to %s', (isOn, host, connected) => {
  const main = mainOf(isOn)
  const info = classifyUnitNetworks(`https://${host}/xml.cgi`, main, true)
  expect(findConnectedIp(main, info)).toBe(connected)
})
