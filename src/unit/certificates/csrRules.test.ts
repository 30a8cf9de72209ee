/*
 * Checks the rules for a signing request by adding a domain or an ip to otherwise complete fields.
 * The whole result is compared, so a fault reported on the wrong field fails as well.
 */
import { expect, test } from 'vitest'
import { COUNTRY_LIST, findCsrFaults } from './csrRules'

/**
 * Passes only once a test adds a domain or an ip; as it stands, both would be reported as
 * required.
 */
const SOUND = { country: 'DK', company: 'Northfield', domain: '', ip: '' }
const label = (length: number) => 'a'.repeat(length)
/**
 * Three labels of 62 with their dots take 189 characters and ".com" takes 4, hence 193. For 254
 * the last label has 61, so the total length is the only thing wrong.
 */
const ofLength = (length: number) => `${`${label(62)}.`.repeat(3)}${label(length - 193)}.com`

test.each([
  ['example.com', true],
  ['Unit-1.Store.Example.COM.', true],
  ['*.example.com', true],
  ['_unit.example.com', true],
  ['xn--bcher-kva.xn--p1ai', true],
  ['1.2.3.x4', true],
  [`${label(63)}.com`, true],
  [`${ofLength(253)}.`, true],
  [ofLength(254), false],
  [`${label(64)}.com`, false],
  ['localhost', false],
  ['*.com', false],
  ['a.*.example.com', false],
  ['*a.example.com', false],
  ['my_store.com', false],
  ['-a.example.com', false],
  ['a-.com', false],
  ['a--b.com', false],
  ['a..com', false],
  ['example.com..', false],
  ['example.c-m', false],
  ['10.0.0.1', false],
  ['bücher.de', false],
  ['example.com\n', false],
])('the domain %j is valid: %s', (domain, isValid) => {
  expect(findCsrFaults({ ...SOUND, domain })).toEqual(
    isValid ? {} : { domain: 'Domain is not valid' },
  )
})

test.each([
  ['0.10.200.255', true],
  ['10.0.0.1:8443', true],
  ['10.0.0.256', false],
  ['example.com', false],
])('the address %j is valid: %s, also beside a domain', (ip, isValid) => {
  const faults = isValid ? {} : { ip: 'Ip address is not valid' }
  expect(findCsrFaults({ ...SOUND, ip })).toEqual(faults)
  // A valid domain does not excuse a wrong address beside it.
  expect(findCsrFaults({ ...SOUND, ip, domain: 'example.com' })).toEqual(faults)
})

test('the countries are the 249 assigned ones, in the order of their codes', () => {
  const codes = COUNTRY_LIST.map(({ value }) => value)
  expect(codes).toHaveLength(249)
  expect(codes.slice(0, 3)).toEqual(['AD', 'AE', 'AF'])
  expect(COUNTRY_LIST).toContainEqual({ value: 'BO', label: 'Bolivia, Plurinational State of' })
})
