/*
 * Finds the faults in the fields of a signing request and lists the countries to choose from. The
 * result has one message at most for each field, and is empty when all is well.
 */
import { iso31661 } from 'iso-3166'
import { isValidAddress } from '../session/address'

/** Whom a certificate signing request names. */
export interface CsrFields {
  /** The ISO code. */
  country: string
  domain: string
  ip: string
  company: string
}

enum CertificateValidationMessage {
  COUNTRY_REQUIRED = 'Country is required',
  DOMAIN_REQUIRED = 'Domain or ip is required',
  DOMAIN_INVALID = 'Domain is not valid',
  IP_REQUIRED = 'Ip or domain is required',
  IP_INVALID = 'Ip address is not valid',
  COMPANY_REQUIRED = 'Company is required',
}

const Message = CertificateValidationMessage

/** In the order of the codes. */
export const COUNTRY_LIST = iso31661
  .map(({ alpha2, name }) => ({ value: alpha2, label: name }))
  .sort((first, second) => (first.value < second.value ? -1 : 1))

/** The message for each field that is wrong. */
export function findCsrFaults({ country, domain, ip, company }: CsrFields) {
  const faults: Partial<Record<keyof CsrFields, CertificateValidationMessage>> = {}
  if (!country) faults.country = Message.COUNTRY_REQUIRED
  if (!company) faults.company = Message.COMPANY_REQUIRED
  // One of the two is enough, so both are marked when neither is given. Faults found above are
  // kept.
  if (!domain && !ip) return { ...faults, domain: Message.DOMAIN_REQUIRED, ip: Message.IP_REQUIRED }
  if (domain && !isValidDomain(domain)) faults.domain = Message.DOMAIN_INVALID
  if (ip && !isValidAddress(ip, false)) faults.ip = Message.IP_INVALID
  return faults
}

const LONGEST_DOMAIN = 253
const TOP_LEVEL = /^(?!\d+$)(xn--)?[a-z\d]+$/
const LABEL = /^(?!-)[a-z\d_-]{1,63}(?<!-)$/

function isValidDomain(text: string): boolean {
  const name = text.toLowerCase().replace(/\.$/, '')
  // "a.b.example.com" gives "com", "example" and ["b", "a"]. A part that is missing becomes '',
  // which no pattern accepts, so "localhost" fails.
  const [topLevel = '', registered = '', ...subdomains] = name.split('.').reverse()
  // The leftmost label is now the last. In "*.com" the asterisk is `registered` instead, and fails
  // as a label.
  if (subdomains.at(-1) === '*') subdomains.pop()
  return (
    name.length <= LONGEST_DOMAIN &&
    TOP_LEVEL.test(topLevel) &&
    !registered.includes('_') &&
    [registered, ...subdomains].every((label) => LABEL.test(label) && !/(?<!xn)--/.test(label))
  )
}
