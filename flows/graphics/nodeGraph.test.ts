/*
 * Tests the node graph editor with a real mouse and keyboard, where the outcome hangs on where
 * things are on the screen. Positions are measured with `boxOf` just before they are used, because
 * panels and moves shift them. The tests cover a resize and a drag during a poll, a double click
 * that opens a panel under the pointer, and the limits that a local view's picture sets.
 */
import type { Locator } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../../simulator/graphics/storedViews'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { editRoute, graphicEditor, LOCAL_EDIT_ROUTE } from '../pages/graphicEditor'
import { graphicViewer } from '../pages/graphicViewer'
import { test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'
import { storedView } from './unitBytes'

const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }

async function boxOf(element: Locator) {
  // `boundingBox` gives null for an element that is not visible, which here fails the test under
  // the locator's name.
  return (await element.boundingBox()) ?? expect.unreachable(`${element} is not shown`)
}

test('a resize is a change, and a poll takes neither size nor grip', async ({ enterApp }) => {
  const app = await enterApp(editRoute(storedIdOf('Sales floor')), {
    ...SUPERMARKET,
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, site } = app
  const editor = graphicEditor(page)
  const label = graphicViewer(page).label('Poultry')
  await label.getByText('°C').click()
  // Backspace must not remove the selected label: the steps below go on to resize and drag it.
  await page.keyboard.press('Backspace')
  await editor.move(page.locator('.react-flow__resize-control.bottom.right.handle'), 40, 30)
  await editor.unsavedMark.waitFor()

  const { x, y, width, height } = await boxOf(label)
  // The drag is done by hand instead of with `editor.move`, so that the button is still down when
  // the new value arrives.
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + 80, { steps: 4 })
  const held = await boxOf(label)
  site.units[0].device('Poultry').value = -12.5
  await passTimeUntil(app, label.getByText('-12.5 °C'))
  await page.mouse.move(x + width / 2, y + 100)
  await page.mouse.up()
  // The pointer went from y + 80 to y + 100 after the poll, so the label has to follow by 20 more.
  // Had the poll broken the grip, the difference would be 0.
  await expect.poll(async () => (await boxOf(label)).y - held.y).toBeCloseTo(20, 0)
  expect((await boxOf(label)).width).toBeCloseTo(width)

  await editor.saveButton.click()
  await page.getByText(en.t3059).waitFor()
  await editor.unsavedMark.waitFor({ state: 'hidden' })
  const nodes: { style?: object }[] = JSON.parse(storedView(site.units[0], 'Sales floor')._xml)
  // Among the saved nodes, the resized one alone carries a style.
  expect(nodes.filter(({ style }) => style)).toMatchObject([{ data: { assetName: 'Poultry' } }])
})

test('a double click on a label ticks no box of the panel that it opens', async ({ enterApp }) => {
  const { page } = await enterApp(editRoute(storedIdOf('Sales floor')), SUPERMARKET)
  const editor = graphicEditor(page)
  const { label: labelOf } = graphicViewer(page)
  const [label, flag] = [labelOf('Drinks'), editor.flag(en.t57)]
  // The panel is opened through another label first, to learn where the box will be once it is
  // open.
  await labelOf('Cheese').getByText('°C').click()
  const middleOf = async (element: Locator) => {
    const { x, y, width, height } = await boxOf(element)
    return [x + width / 2, y + height / 2] as const
  }
  const [x, y] = await middleOf(flag)
  await editor.properties.getByRole('button', { name: en.t3236 }).click()
  await editor.properties.waitFor({ state: 'detached' })
  const [left, top] = await middleOf(label)
  // Puts the middle of the label where the middle of the box will appear, so a click that reached
  // through to the new panel would tick it.
  await editor.move(label, x - left, y - top)

  await label.dblclick()
  await editor.properties.waitFor()
  expect(await flag.isChecked()).toBe(false)
  // A key press does tick the box, so it was not merely dead after the double click.
  await flag.press('Space')
  expect(await flag.isChecked()).toBe(true)
  await flag.uncheck()
})

test('a local view keeps its picture, and its labels stay on it', async ({ enterApp }) => {
  const { page } = await enterApp(LOCAL_EDIT_ROUTE, SUPERMARKET)
  const editor = graphicEditor(page)
  const label = graphicViewer(page).label('Dairy 1')
  await label.getByText('°C').waitFor()
  const picture = await boxOf(editor.background)

  // Aims 60 above the picture's top. With the picture at 100 and the label at 300 the move is
  // -260, which would end at 40; the label has to stop at the edge instead.
  await editor.move(label, 0, picture.y - (await boxOf(label)).y - 60)
  const gap = async () => (await boxOf(label)).y - (await boxOf(editor.background)).y
  await expect.poll(gap).toBeCloseTo(1, 0)

  await page.keyboard.press('Delete')
  await label.waitFor({ state: 'detached' })
  // A corner of the picture is clicked to select it. Delete, which has just removed the label,
  // must leave the picture there and selected.
  await editor.background.click({ position: { x: 10, y: picture.height - 10 } })
  await page.keyboard.press('Delete')
  expect(await editor.background.getAttribute('data-selected')).toBe('true')
})
