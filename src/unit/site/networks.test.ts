import { beforeEach, describe, expect, it } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { setSessionToken } from '../wire/tokens'
import { classifyUnitNetworks, findCurrentUnit, listAllNetworks } from './networks'
import { findNetworkWarnings, isPrivateIpv4 } from './networkWarnings'
import { endsIdleLogin, setInitialUnit, setSelectedUnit } from './storedUnits'
import { getSiteName, isSameAddress, type UnitNetwork, type UnitRecord } from './unitRecord'
import { buildNetworkUrl, findNetworkByUrl } from './unitUrls'

const network = (addr: string, ip: string, more?: Partial<UnitNetwork>): UnitNetwork => ({
  addr,
  ip,
  ip1: '0',
  ip2: '0',
  port: '443',
  ...more,
})

const HOST: UnitRecord = {
  unit_addr: '0',
  macAddr: 'a',
  domain_name: 'store',
  domain: 'Example.com',
  unit: [network('0', '10.0.0.5'), network('1', '10.0.0.6')],
  unit_internet: [network('0', '203.0.113.1'), network('1', '203.0.113.1', { port: '8443' })],
}
const SUB_UNIT: UnitRecord = { ...HOST, unit_addr: '1', macAddr: 'b' }

const classify = (base: string, unit = HOST) => classifyUnitNetworks(`${base}/xml.cgi`, unit, true)

beforeEach(() => sessionStore.clear())

it.each([
  ['01', '1', true],
  ['00', '0', true],
  ['1', '10', false],
  ['', '0', false],
  ['', '', false],
  [undefined, undefined, false],
  ['none', 'none', false],
])('the addresses %j and %j are the same: %s', (first, second, isSame) => {
  expect(isSameAddress(first, second)).toBe(isSame)
})

describe('classifying networks', () => {
  it.each([
    ['https://10.0.0.5', ['10.0.0.5:443', '10.0.0.6:443'], []],
    ['http://10.0.0.5', ['10.0.0.5:80', '10.0.0.6:443'], []],
    ['https://203.0.113.1:8080', ['203.0.113.1:8080', '203.0.113.1:8443'], ['isExternal']],
    ['https://10.9.9.9', ['10.9.9.9:443', '203.0.113.1:8443'], ['isMisconfigured']],
    ['https://other.test', ['other.test:443', '203.0.113.1:8443'], ['isDNS']],
    [
      'https://store.example.com',
      ['store.example.com:443', '203.0.113.1:8443'],
      ['isDNS', 'isValidDomainName'],
    ],
    ['https://0', [], []],
  ])('a login to %s reaches %j', (base, addresses, flags) => {
    const info = classify(base)
    expect(info.validUnitNetworks.map(({ ip, port }) => `${ip}:${port}`)).toEqual(addresses)
    expect(Object.entries(info).flatMap(([name, value]) => (value === true ? name : []))).toEqual(
      flags,
    )
  })

  it.each([
    ['store', false],
    ['other', true],
  ])('a domain %j that is in both lists is misconfigured: %s', (host, isMisconfigured) => {
    const unit = { ...HOST, unit: network('0', host), unit_internet: network('0', host) }
    expect(classify(`https://${host}`, unit)).toMatchObject({
      isMisconfigured,
      isExternal: !isMisconfigured,
    })
  })

  it('sets aside entries without a host or a port, and leaves the record as it was', () => {
    const unit = {
      unit_addr: '10',
      unit: [
        network('10', '10.0.0.5'),
        network('1', '0'),
        network('2', '10.0.0.7', { port: undefined }),
        network('3', '10.0.0.8', { port: '65536' }),
        network('4', '0', { ip1: 'unit.test' }),
      ],
    }
    const before = structuredClone(unit)
    const info = classify('https://10.0.0.5', unit)
    const all = listAllNetworks(info)

    expect(all.map(({ addr, error }) => `${addr} ${error || 'valid'}`)).toEqual([
      '1 Error in IP',
      '2 Error in IP',
      '3 Error in IP',
      '4 valid',
      '10 valid',
    ])
    expect(findCurrentUnit([unit, { unit_addr: '4' }], all)?.unit_addr).toBe('4')
    expect(all.map((each) => buildNetworkUrl(each, 'http:')).slice(-2)).toEqual([
      'http://unit.test:443/xml.cgi',
      'http://10.0.0.5:443/xml.cgi',
    ])
    expect(unit).toEqual(before)
  })

  it('forgets no unit that is listed for the inside only, and names none twice', () => {
    const info = classify('https://store', { ...HOST, unit_internet: network('0', '203.0.113.1') })
    expect(info.validUnitNetworks).toHaveLength(1)
    expect(listAllNetworks(info).map(({ addr }) => addr)).toEqual(['0', '1'])

    // The login unit's own word for its number, beside that of its table.
    const unlisted = classify('https://store', {
      ...HOST,
      unit_addr: '00',
      unit_internet: undefined,
    })
    expect(listAllNetworks(unlisted).map(({ ip }) => ip)).toEqual(['store', '10.0.0.6'])
  })

  it('falls back on the login address when no entry is valid, but not when there is none', () => {
    const valid = (unit: UnitRecord) => classify('http://10.0.0.5', unit).validUnitNetworks
    expect(valid({ unit_addr: '0', unit_internet: network('1', '0') })).toMatchObject([
      { addr: '0', ip: '10.0.0.5' },
    ])
    expect(valid({ unit_addr: '0' })).toEqual([])
  })
})

it('finds the network of a URL without port by the default port', () => {
  const networks = [network('0', '10.0.0.5', { port: '80' }), network('1', '10.0.0.5')]
  expect(findNetworkByUrl(true, 'https://10.0.0.5/xml.cgi', networks)?.addr).toBe('1')
  expect(findNetworkByUrl(false, 'https://10.0.0.5/xml.cgi', networks)?.addr).toBe('0')
})

it('lets the login unit end an idle login while no unit with a session is selected', () => {
  const selected = { ...SUB_UNIT, url: 'https://10.0.0.6/xml.cgi' }
  const ending = () => [HOST, selected].filter(endsIdleLogin)
  expect(ending()).toEqual([])
  setInitialUnit(HOST)
  expect(ending()).toEqual([HOST])
  setSelectedUnit(selected)
  expect(ending()).toEqual([HOST, selected])
  setSessionToken('https://10.0.0.6', 'token')
  expect(ending()).toEqual([selected])
})

it.each<[UnitRecord[], string]>([
  [[], ''],
  [[{ ...HOST, store_name: 'Market' }], 'Market'],
  [[{ ...HOST, unit_internet: network('0', '203.0.113.1', { name: 'North' }) }], 'North'],
  [[SUB_UNIT], '203.0.113.1:8443'],
  [[{ unit_addr: '0', unit_name: 'Plant room' }], 'Plant room'],
])('names site %#', (units, name) => expect(getSiteName(units)).toBe(name))

describe('network warnings', () => {
  it('knows the private ranges', () => {
    const inside = ['10.255.0.1', '172.16.0.1', '172.31.0.1', '192.168.1.5:8080']
    const outside = ['172.15.0.1', '172.32.0.1', '192.169.0.1', '10.0.0.256:80', '10.0.0', '0']
    expect([...inside, ...outside].filter(isPrivateIpv4)).toEqual(inside)
  })

  it.each<[string, Partial<UnitRecord>, string[]]>([
    ['10.0.0.5', {}, []],
    ['store:443', {}, []],
    ['other.test:443', {}, ['connectedIpNotFound']],
    ['other.test', { unit_internet: network('0', '0', { ip2: 'other.test' }) }, []],
    ['10.0.0.5', { unit: network('0', '0') }, ['publicIpInInternalUnit']],
    [
      '10.0.0.5',
      { macAddr: 'b', unit_internet: network('0', '0', { ip2: '10.0.0.9' }) },
      ['privateIpInExternalUnit', 'macAddrSameForMasterSlaveUnits', 'multipleWarnings'],
    ],
  ])('a login to %s with %j raises %j', (address, changes, expected) => {
    const unit = { ...HOST, ...changes }
    const warnings = findNetworkWarnings(
      [unit, SUB_UNIT],
      classify(`https://${address}`, unit),
      address,
    )
    expect(Object.entries(warnings).flatMap(([name, isRaised]) => (isRaised ? name : []))).toEqual(
      expected,
    )
  })
})
