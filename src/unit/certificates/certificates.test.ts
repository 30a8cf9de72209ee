/*
 * Runs the certificate functions against a simulated unit that a user has logged in to. One test
 * reads the elements of the signing command that reached the unit; the other sets a trouble before
 * the upload and compares the text made from the rejection.
 */
import { expect, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble } from '../../../simulator/trouble'
import { logInToSite } from '../../../testing/logInToSite'
import { XmlErrorCode } from '../wire/errorCodes'
import { describeUploadFailure, generateCsrFile, uploadCertificateFile } from './certificates'

vi.mock('@/lib/saveFile')

test.each([
  ['a.example', '', ['domain=a.example']],
  ['', '10.0.0.1', ['ip=10.0.0.1']],
  ['a.example', '10.0.0.1', ['domain=a.example', 'ip=10.0.0.1']],
])('a signing request for %j and %j names only what is given', async (domain, ip, hosts) => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  await generateCsrFile('Fish & <Chips>', domain, 'GB', ip, user, url)

  // The whole list is compared, so an empty domain or ip must leave its element out rather than
  // send it blank.
  expect(main.commands('gen_csr')[0]?.children.map(({ name, text }) => `${name}=${text}`)).toEqual([
    'organization=Fish & <Chips>',
    'country=GB',
    ...hosts,
  ])
})

test.each<[Trouble, string]>([
  [{ error: XmlErrorCode.FAILED_TO_OPEN_FILE, message: 'Disk is full' }, 'Disk is full'],
  ['closed-connection', 'An error occurred during upload.'],
  ['broken-xml', 'An error occurred during upload.'],
])('an upload that meets %j reads %j', async (trouble, text) => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  const file = new File([await main.issueCertificate()], 'store.pem')
  main.trouble(trouble)

  // An upload that went through would give its reply instead of a text, so this fails too when
  // nothing is rejected.
  expect(await uploadCertificateFile(file, user, url).catch(describeUploadFailure)).toBe(text)
})
