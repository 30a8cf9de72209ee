/*
 * Checks in a browser that the highest number of copies on offer depends on the installation
 * version of the login unit.
 */
import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { setUnitMetadata } from '@/unit/wire/metadata'
import { LayoutRowMenu } from './LayoutRowMenu'

it.each([
  ['3.9', 100],
  ['4.1.2', 160],
])('a login unit of version %s takes up to %i copies of a circuit', async (version, most) => {
  // Set before rendering, since the menu reads the version while it renders.
  setUnitMetadata('http://main.test', { 'Installation-version': version })
  await render(
    <AppStateProvider presetState={{ xmlBackendIp: 'main.test' }}>
      <LayoutRowMenu isCircuitScreen handleOnCopyOk={() => {}} handleDeleteSelectedRow={() => {}} />
    </AppStateProvider>,
  )
  await page.getByTestId('dropdownMenu-button').click()
  await page.getByTestId('dropdownMenuItem-copy').click()
  // One more than the limit must find no option and the limit itself exactly one: for 3.9, 101
  // finds none and 100 finds one.
  for (const count of [most + 1, most]) {
    await page.getByRole('combobox').fill(String(count))
    const option = page.getByRole('option', { name: String(count), exact: true })
    await expect.poll(() => option.elements()).toHaveLength(count > most ? 0 : 1)
  }
})
