/*
 * Drives the certificate dialog against simulated units and checks what it shows against the
 * commands and files those units keep. A fault or a hold is set on a unit by action name before
 * the click that sends the action, and a hold lasts until the function it returned is called. The
 * tests follow a certificate through reset, signing request and upload, then look at the tab that
 * displays it and at the desktop variant.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { createCertificate, getCertificate } from '../../simulator/http/certificate'
import { certificateDialog } from '../pages/certificate'
import { siteInformation } from '../pages/information'
import { test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

test('a reset shows the new certificate, and the old one never passes for it', async ({
  enterApp,
  allowErrors,
}) => {
  // Both faults forced in this test answer with status 500, so such errors are expected here.
  allowErrors(/status of 500/)
  const { page, site } = await enterApp()
  const [main] = site.units
  const dialog = certificateDialog(page)
  const shown = () => dialog.text.textContent()
  const { cert: first } = await getCertificate()
  await dialog.open()
  await expect.poll(shown).toBe(first)
  expect(await dialog.unitName.innerText()).toBe('Unit 0: Main')

  // The fault is used up by one request: the next reset succeeds without anything being lifted.
  main.trouble('http-500', { action: 'gen_ssc' })
  await dialog.button.click()
  expect(await dialog.error.textContent()).toBe('An error occurred during reset')
  expect(await shown()).toBe(first)

  // With the answer held back, the busy label can be observed, and the second half of the double
  // click falls into a running reset.
  const release = main.hold({ action: 'gen_ssc' })
  await dialog.button.dblclick()
  await expect.poll(() => dialog.button.textContent()).toBe('Resetting..')
  expect(await dialog.error.count()).toBe(0)
  release()
  await expect.poll(() => dialog.button.textContent()).toBe('Reset to default')
  // Being different from the first certificate is not enough, as an error text would be too; the
  // unit's own file settles it.
  expect(await shown()).not.toBe(first)
  expect(await shown()).toBe(main.files.get('ramdisk/server.crt')?.toString())
  // One command from the failed reset and one from the double click.
  expect(main.commands('gen_ssc')).toHaveLength(2)

  // Here the reset itself goes through and only reading the result back fails, so the old text has
  // to give way to an error.
  main.trouble('http-500', { action: 'read_cert' })
  await dialog.button.click()
  await expect.poll(shown).toBe('Error occurred loading file')
})

test('a signing request is checked, then saved as the unit wrote it', async ({ enterApp }) => {
  const { page, site } = await enterApp()
  const [main] = site.units
  const dialog = certificateDialog(page)
  const messages = () => dialog.messages.allTextContents()
  await dialog.open('Generate')
  // Typing and clearing before the first submit must not raise messages; after it they follow the
  // typing without another click.
  await dialog.field('Domain').fill('*')
  await dialog.field('Domain').clear()
  expect(await messages()).toEqual([])

  await dialog.button.click()
  await expect
    .poll(messages)
    .toEqual([
      'Country is required',
      'Domain or ip is required',
      'Ip or domain is required',
      'Company is required',
    ])
  await dialog.chooseCountry('Denmark')
  await dialog.field('Organization').fill('Northfield')
  // A wildcard directly under a top-level name is refused, while one under store.example passes.
  // Domain alone also settles the demand for an ip.
  await dialog.field('Domain').fill('*.com')
  await expect.poll(messages).toEqual(['Domain is not valid'])
  await dialog.field('Domain').fill('*.store.example')
  await expect.poll(messages).toEqual([])
  expect(main.commands('gen_csr')).toEqual([])

  // The bytes are compared with the unit's own file, so any re-encoding on the way to the download
  // would show.
  const csr = await savedFile(page, () => dialog.button.click())
  expect(csr).toEqual({ name: 'server.csr', bytes: main.files.get('ramdisk/server.csr') })
  // The country goes out as its code, DK for Denmark, and the exact list shows that fields left
  // blank add no children.
  expect(main.commands('gen_csr')[0]?.children.map(({ text }) => text)).toEqual([
    'Northfield',
    'DK',
    '*.store.example',
  ])
  await dialog.success.waitFor()

  main.trouble('broken-xml', { action: 'gen_csr' })
  // Enter in a field submits like the button, and the failure has to remove the success message of
  // the request before.
  await dialog.field('Organization').press('Enter')
  expect(await dialog.error.textContent()).toBe('An error occurred during generation')
  expect(await dialog.success.count()).toBe(0)
})

test('an upload tells why the unit refuses a file, and one that it takes is shown', async ({
  enterApp,
}) => {
  const { page, site, url } = await enterApp()
  const [main] = site.units
  const dialog = certificateDialog(page)
  await dialog.open('Upload')
  await dialog.button.click()
  expect(await dialog.messages.textContent()).toBe('Minimum one file is required')
  expect(main.commands('load_cert')).toEqual([])

  // The first content is no certificate at all; the second is one, but the unit holds no key for
  // it.
  for (const [content, reason] of [
    ['a shopping list', 'certificate file is not valid'],
    [(await createCertificate()).cert, 'no matching private key found'],
  ] as const) {
    await dialog.chooseFile('wrong.pem', content)
    await dialog.button.click()
    expect(await dialog.error.textContent()).toBe(`An error occurred - ${reason}.`)
    await dialog.removeButton.click()
    // Without this wait the next round could read the error of the round before.
    await dialog.error.waitFor({ state: 'detached' })
  }

  const issued = await main.issueCertificate()
  await dialog.chooseFile('store.pem', issued)
  await dialog.button.click()
  // Waiting for the page starts together with the click, since a page opened before anyone listens
  // would be missed.
  const [opened] = await Promise.all([
    page.context().waitForEvent('page'),
    dialog.reloadButton.click(),
  ])
  await opened.waitForURL(`${url}index.html*`)
  await opened.close()
  // The refused files may have left commands too, so the last one counts. Its offset equals the
  // full length of the file.
  expect(main.commands('load_cert').at(-1)?.attributes).toMatchObject({
    done: '1',
    index: '1',
    filename: 'store.pem',
    offset: String(issued.length),
  })

  await dialog.tab('Info').click()
  await expect.poll(() => dialog.text.textContent()).toBe(issued)
})

test('an upload that ends behind the first tab replaces the certificate shown there', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp()
  const [main] = site.units
  const dialog = certificateDialog(page)
  const issued = await main.issueCertificate()
  const release = main.hold({ action: 'load_cert' })
  await dialog.open('Upload')
  await dialog.chooseFile('store.pem', issued)
  await dialog.button.click()
  await dialog.tab('Info').click()
  // The tab must have read the old certificate before the upload ends; otherwise a first read
  // after the release would pass for a replacement.
  await expect.poll(() => dialog.text.textContent()).toBe((await getCertificate()).cert)

  release()
  await expect.poll(() => dialog.text.textContent()).toBe(issued)
})

test('the desktop window has no page to accept a certificate on, and none to load again', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/info/site', {
    settings: { IS_DESKTOP_PACKAGE: 'true' },
    // A restart that does not end keeps the second unit unreachable, which brings up the
    // connection error.
    prepare: ({ site }) => site.units[1].restart(Infinity),
  })
  const [main, annex] = site.units
  // The whole text is compared, so nothing may follow the plain address.
  await expect
    .poll(siteInformation(page).section('Annex').status)
    .toBe(`error: ${en.t128} - ${en.t3324} ${annex.baseUrl}`)

  const dialog = certificateDialog(page)
  await dialog.open('Upload')
  await dialog.chooseFile('store.pem', await main.issueCertificate())
  await dialog.button.click()
  // Counting does not wait, so the upload has to be finished before a count of zero says anything.
  await dialog.success.waitFor()
  expect(await dialog.reloadButton.count()).toBe(0)
})
