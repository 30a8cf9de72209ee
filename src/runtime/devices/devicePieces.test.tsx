import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ICON } from '@/design/foundation/icons/glyphs'
import { i18nInstance, loadTexts } from '../messages/i18n'
import { productFinderUrl } from '../settings/addresses'
import { DeviceInfoColumn } from './DeviceInfoColumn'
import { DeviceKindIcon } from './DeviceKindIcon'
import { EquipmentItemHeader } from './EquipmentItemHeader'
import { EquipmentValueCell } from './EquipmentValueCell'

const CASE = {
  name: 'Dairy 1',
  type: 'EVAP',
  host: '0',
  addr: '00-4',
  modelname: 'CC-210',
  ordernum: '997Q0402',
}
const SUCTION = { type: 'PACK', combo: '2' }

test.each([
  [{ type: 'PACK', stype: '3' }, ICON.PACK_RACK],
  [{ ...SUCTION, items: [SUCTION] }, ICON.PACK_RACK],
  [{ ...SUCTION, items: [CASE] }, ICON.SUCTION_GROUP],
  [{ type: 'LIGHTING', nodetype: '1' }, ICON.LIGHTING],
  [{ type: 'MISC', nodetype: '1' }, ICON.MISC_RELAY_OUTPUT],
  [{ type: 'DRIVE' }, undefined],
])('%o has the glyph %s', async (device, glyph) => {
  const { container } = await render(<DeviceKindIcon device={device} />)
  expect(container.querySelector('svg')?.id).toBe(glyph)
})

test.each([
  [{ device: CASE }, 'NameDairy 1Address00-4Unit0DetailsCC-210Product code997Q0402Loading'],
  [{ device: { host: '1' }, noTimeStamp: true }, 'NameUnknownAddress-Unit1'],
  [{ lastFetched: '14:07:00' }, 'Updated14:07:00'],
])('the header of %o reads %s', async (props, text) => {
  const { container } = await render(<EquipmentItemHeader {...props} />)
  expect(container.textContent).toBe(text)
})

test.each([
  [undefined, 'Online'],
  ['0', 'Offline'],
])('with online %s the device is marked %s', async (online, name) => {
  await render(<EquipmentItemHeader device={{ ...CASE, online }} lastFetched="14:07:00" />)
  await expect.element(page.getByRole('img', { name })).toBeVisible()
})

test('a narrow header shows the model, and still opens the product finder', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await page.viewport(400, 800)
  onTestFinished(() => page.viewport(1280, 800))
  const { container, rerender } = await render(<EquipmentItemHeader device={CASE} noTimeStamp />)
  expect(container.textContent).toBe('CC-210Unit: 0 - Address: 00-4Product code997Q0402')

  await page.getByRole('button', { name: 'Open the product finder' }).click()
  expect(open.mock.lastCall?.[0]).toBe(`${productFinderUrl}p-997Q0402`)

  await rerender(<EquipmentItemHeader device={{ name: 'Flowers', host: '0' }} noTimeStamp />)
  expect(container.textContent).toBe('FlowersUnit: 0')
})

test.each([
  ['fan only', 'Fan Only'],
  ['53.8 kW', '53.8 kW'],
  ['-4 mA', '-4 mA'],
])('the value %s reads %s', async (value, shown) => {
  const { container } = await render(<EquipmentValueCell value={value} />)
  // biome-ignore lint/performance/useDomNodeTextContent: the capitals come from a style
  expect(container.innerText).toBe(shown)
})

test('a narrow cell keeps both of its marks', async () => {
  const { container } = await render(
    <div style={{ display: 'flex', width: 70 }}>
      <EquipmentValueCell isDefrosting hasAlarm />
    </div>,
  )
  const { left } = container.getBoundingClientRect()
  expect(container.textContent).toBe('-')
  for (const name of ['Defrost', 'Alarm']) {
    const mark = page.getByRole('img', { name }).element()
    expect(mark.getBoundingClientRect().right - left).toBeLessThanOrEqual(70)
  }
})

test('in the column of a phone words are cut, and neither number, in any language', async () => {
  const before = i18nInstance.language
  onTestFinished(async () => void (await i18nInstance.changeLanguage(before)))
  await render(
    <div style={{ width: 99 }}>
      <DeviceInfoColumn name="Dairy 1" host="12" addr="00-121" />
    </div>,
  )
  const files = Object.keys(import.meta.glob('../messages/*.json'))
  const cut = []
  for (const language of files.map((file) => file.slice(-7, -5))) {
    await loadTexts(language)
    await i18nInstance.changeLanguage(language)
    const title = `${i18nInstance.t('t136')}: 12 - ${i18nInstance.t('t57')}: 00-121`
    await expect.element(page.getByTitle(title)).toBeVisible()
    const line = page.getByTitle(title).element()
    if (line.scrollWidth > line.clientWidth) cut.push(language)
  }
  expect(files).not.toEqual([])
  expect(cut).toEqual([])
})
