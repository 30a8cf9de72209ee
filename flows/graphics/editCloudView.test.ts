/*
 * Edits stored views on the default canvas and checks the saved drawing and rules, the ways out of
 * the editor, background pictures and the room that the properties take. The tests act through
 * `graphicEditor` and read back with `storedView` what the first unit keeps. Held or failing
 * commands put a save or a poll into a chosen state, and the clock is replaced before the app
 * starts where a test has to pass time until the next poll.
 */
import type { Locator } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { pngOf } from '../../simulator/graphics/pictures'
import { CORNER_SHOP } from '../../simulator/graphics/plans'
import { storedIdOf } from '../../simulator/graphics/storedViews'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { editRoute, graphicEditor } from '../pages/graphicEditor'
import { GRAPHIC_LIST, graphicList, newViewDialog } from '../pages/graphicList'
import { graphicViewer } from '../pages/graphicViewer'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'
import { storedView } from './unitBytes'

const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }
const PICTURE = { name: 'shop.png', mimeType: 'image/png', buffer: pngOf(CORNER_SHOP) }
/**
 * A whole route and not just the view's id, so it can be compared with what `layout.route`
 * returns.
 */
const SALES_FLOOR = editRoute(storedIdOf('Sales floor'))

test('a view is made, drawn on and saved, and is live after a new login', async ({ enterApp }) => {
  const app = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  const { page, site, url } = app
  const editor = graphicEditor(page)
  await newViewDialog(page).create(en.t3812, { name: 'Kiosk', file: PICTURE })
  await graphicList(page).link('Kiosk').click()
  await editor.background.waitFor()
  // The id of a new view is not known beforehand. It is kept from the route here, and its last
  // part opens the viewer after the second login.
  const editPath = mainLayout(page).route()

  await editor.drop('Plant room temp', 0.1, 0.2)
  await editor.drop('Stockroom temp', 0.1, 0.6)
  await editor.drop('Freezer room door', 0.4, 0.4)
  await editor.label(/Stockroom temp.*°C/s).waitFor()
  // Waits until something follows the name, whatever the state of the door is. This shows that the
  // label is live before it is removed.
  await editor.label(/Freezer room door\s+\S/).waitFor()
  await editor.remove(editor.label('Freezer room door'))

  await editor.label('Plant room temp').click()
  await editor.flag(en.t57).uncheck()
  await editor.chooseFontSize('16')
  await editor.label('Stockroom temp').click({ modifiers: ['ControlOrMeta'] })
  await editor.properties.getByText(en.t3782).waitFor()
  // The first label has the flag off and the second still has it on, so the box for both is
  // neither. In the same way the font size shows a dash, as 16 meets the size of the untouched
  // label.
  expect(await editor.flag(en.t57).evaluate((box: HTMLInputElement) => box.indeterminate)).toBe(
    true,
  )
  await editor.properties.getByText('-', { exact: true }).waitFor()
  // Clicking the undecided box switches the flag on for both labels, which is why `address` is
  // expected to be true in both rules.
  await editor.flag(en.t57).click()
  await editor.chooseFontSize('20')
  await editor.color('background').fill('#ffe082')
  // The browser writes the color in decimal: `#ffe082` is 255, 224, 130. Two matches mean that
  // both selected labels took it.
  await expect.poll(() => editor.labels.locator('[style*="255, 224, 130"]').count()).toBe(2)

  // In the filter field the key belongs to the text.
  await editor.filter.press('Delete')
  await editor.saveButton.click()
  await page.getByText(en.t3059).waitFor()
  await editor.unsavedMark.waitFor({ state: 'detached' })

  const { rules, _xml } = storedView(site.units[0], 'Kiosk')
  const look = {
    display: { address: true },
    styles: { fontSize: '20', backgroundColor: '#ffe082' },
  }
  // An array has to match in length too, so this also proves that the removed door left no rule
  // behind.
  expect(rules).toMatchObject([
    { name: 'Plant room temp', ...look },
    { name: 'Stockroom temp', ...look },
  ])
  expect(_xml).toContain(PICTURE.buffer.toString('base64'))

  await mainLayout(page).logOut()
  // The value changes between the two sessions, so 31.4 has to come from a reading after the new
  // login.
  site.units[0].device('Plant room temp').value = 31.4
  await logIn(app)
  await page.goto(`${url}#/graphic-viewer/${editPath.split('/').at(-1)}`)
  await editor.label('31.4 °C').waitFor()
  expect(await editor.labels.count()).toBe(2)
})

test('every way out asks once, and edits that are thrown away stay away', async ({ enterApp }) => {
  const { page, site } = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  const [main] = site.units
  const editor = graphicEditor(page)
  const layout = mainLayout(page)
  // The view is kept as it was before the edits, to be compared with the store at the end.
  const { _xml, rules } = storedView(main, 'Sales floor')
  await graphicList(page).link('Sales floor').click()
  await editor.remove(editor.label(/Bakery ovens.*kw/s))
  await editor.label('Plant room temp').click()
  await editor.flag(en.t57).check()

  // Neither does a write that fails leave them in the storage's memory.
  main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file' })
  await editor.saveButton.click()
  await page.getByText(`${en.t3819} ${en.t2107}`).waitFor()
  await editor.unsavedMark.waitFor()

  // Presses a button in the question about leaving. The click waits for the button, so the
  // question has to appear for it to succeed.
  const answer = (name: string) => editor.leaveQuestion.getByRole('button', { name }).click()
  // The header's only tab is the editor's own.
  await layout.tab('Edit').click()
  // Each way is wrapped in a function so that it runs in its turn, after the question of the one
  // before has been answered and closed.
  const waysOut = [
    () => layout.homeButton.click(),
    () => page.evaluate('history.back()'),
    () => layout.header.getByRole('button', { name: 'Back' }).click(),
    () => layout.openSideMenu().then(() => layout.tiles.first().click()),
  ]
  for (const leave of waysOut) {
    await leave()
    await answer(en.t45)
    await editor.leaveQuestion.waitFor({ state: 'detached' })
    // Staying has to leave the route as it was, also after going back in the history, where the
    // browser has already changed the address by the time the question appears.
    await expect.poll(layout.route).toBe(SALES_FLOOR)
  }
  expect(await editor.label('Bakery ovens').count()).toBe(0)

  await page.evaluate('history.back()')
  await answer(en.t4131)
  await graphicList(page).link('Plant room').click()
  // Saving another view writes the file that both share. Edits still held in memory would be
  // stored with it, although they were thrown away.
  await editor.saveButton.click()
  await page.getByText(en.t3059).waitFor()

  const stored = storedView(main, 'Sales floor')
  // The edits changed one rule's display flags and removed another rule, so comparing the list of
  // displays covers both.
  const displayOf = (rule: unknown) => (rule as { display: object }).display
  expect(stored._xml).toBe(_xml)
  expect(stored.rules.map(displayOf)).toEqual(rules.map(displayOf))
})

test('polls leave the editing alone, and a lost session does not ask', async ({ enterApp }) => {
  const app = await enterApp(SALES_FLOOR, {
    ...SUPERMARKET,
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, site } = app
  const [main] = site.units
  const editor = graphicEditor(page)
  await editor.label(/Plant room temp.*°C/s).click()
  // A handle stays with this one element, while a locator would look for a new one each time. So
  // `isConnected` tells whether the color field outlived the poll or was built again.
  const chooser = await editor.color('font').elementHandle()

  main.device('Plant room temp').value = 31.4
  await passTimeUntil(app, editor.label('31.4 °C'))
  expect(await chooser?.evaluate(({ isConnected }) => isConnected)).toBe(true)
  expect(await editor.unsavedMark.count()).toBe(0)

  await editor.move(editor.label('Plant room temp'), -40, 30)
  await editor.unsavedMark.waitFor()
  // This error ends the session during the save. The login form has to come up although there are
  // unsaved edits, with no question in between.
  main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'load_file' })
  await editor.saveButton.click()
  await loginPage(page).form.waitFor()
})

test('a change during a save is not taken for saved', async ({ enterApp }) => {
  const { page, site } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const [main] = site.units
  const editor = graphicEditor(page)
  await editor.label(/Plant room temp.*°C/s).click()

  const release = main.hold({ action: 'load_file' })
  await editor.saveButton.click()
  // The command must have reached the unit before the next edit is made. Only then does the font
  // size come too late for the running save.
  await expect.poll(() => main.commands('load_file')).toHaveLength(1)
  await editor.chooseFontSize('48')
  release()
  await page.getByText(en.t3059).waitFor()
  // The notice belongs to the save without the new font size, so the mark has to be there even
  // after it.
  await editor.unsavedMark.waitFor()
})

test('a hung unit holds back neither the drawing nor the points of the other', async ({
  enterApp,
}) => {
  const app = await enterApp(GRAPHIC_LIST, {
    ...SUPERMARKET,
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, site } = app
  const editor = graphicEditor(page)
  const warning = editor.tree.getByRole('alert')
  // The second unit's list of points is held back until the release, while the first unit answers
  // as usual. The door can therefore be found and dropped in the meantime.
  const release = site.units[1]?.hold({ action: 'read_sensors', times: Infinity })
  await graphicList(page).link('Sales floor').click()
  await editor.drop('Freezer room door', 0.4, 0.4)
  await editor.unsavedMark.waitFor()

  // The warning appears after some time without an answer, so the clock is moved on instead of
  // waiting.
  await passTimeUntil(app, warning)
  expect(await warning.textContent()).toContain(site.units[1]?.record.name)
  await editor.filter.fill('Stockroom temp')
  // The filter is already set when the answer comes, so the late points have to show up in the
  // filtered tree and take the warning away.
  release?.()
  await passTimeUntil(app, editor.points.filter({ hasText: 'Stockroom temp' }))
  expect(await warning.count()).toBe(0)
})

test('a large picture is shown without a data address, and stored whole', async ({ enterApp }) => {
  const { page, site } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  // The zero bytes come after the end of the PNG, where decoders no longer read. The file grows by
  // a million bytes and still shows the same picture.
  const buffer = Buffer.concat([PICTURE.buffer, Buffer.alloc(1_000_000)])
  await editor.backgroundButton.click()
  await editor.backgroundInput.setInputFiles({ ...PICTURE, buffer })

  const picture = editor.background.locator('img[src^="blob:"]')
  // The natural width is 0 until the image has been decoded, so the poll also proves that the blob
  // address leads to a readable picture.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBe(CORNER_SHOP.width)
  await editor.saveButton.click()
  await page.getByText(en.t3059).waitFor()
  const { _xml } = storedView(site.units[0], 'Sales floor')
  // Compares a plain boolean, as a failing `toContain` would print both texts, each more than a
  // million characters long.
  expect(_xml.includes(buffer.toString('base64'))).toBe(true)
})

test('a larger picture is fitted into the canvas', async ({ enterApp }) => {
  const { page } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  await editor.labels.first().waitFor()
  const buffer = pngOf({ ...CORNER_SHOP, width: 2400 })
  await editor.backgroundButton.click()
  await editor.backgroundInput.setInputFiles({ ...PICTURE, buffer })
  await editor.unsavedMark.waitFor()

  const rightEdgeOf = async (element: Locator) => {
    const { x = 0, width = 0 } = (await element.boundingBox()) ?? {}
    return x + width
  }
  // Fitting happens some time after the picture is set, so its right edge is measured again and
  // again until it lies inside the canvas.
  await expect
    .poll(() => rightEdgeOf(editor.background))
    .toBeLessThan(await rightEdgeOf(editor.canvas))
})

test('only a picture becomes the background, and it takes the place of the old one', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  const storedNodes = () => JSON.parse(storedView(site.units[0], 'Sales floor')._xml)
  // The first stored node is the background and the rest are labels. The later comparison relies
  // on that order.
  const [old, ...labels] = storedNodes()
  await editor.backgroundButton.click()
  await editor.backgroundDialog.getByText(`(${old.height}x${old.width})px`).waitFor()

  // The first file is refused for its type and the second for its content, as it claims to be a
  // PNG but holds plain text. Neither may count as a change.
  await editor.backgroundInput.setInputFiles({ ...PICTURE, name: 'a.gif', mimeType: 'image/gif' })
  await page.getByText(`a.gif ${en.t3205}`).waitFor()
  await editor.backgroundInput.setInputFiles({ ...PICTURE, buffer: Buffer.from('no picture') })
  await page.getByText(en.t4721).waitFor()
  expect(await editor.unsavedMark.count()).toBe(0)

  await editor.backgroundInput.setInputFiles(PICTURE)
  await editor.unsavedMark.waitFor()
  await editor.saveButton.click()
  await page.getByText(en.t3059).waitFor()

  const [{ id, width, height, data }, ...others] = storedNodes()
  // The old id with the new measures shows that the node was filled anew and not added beside the
  // old one. The count of the other nodes confirms it.
  expect([id, width, height]).toEqual([old.id, CORNER_SHOP.width, CORNER_SHOP.height])
  expect(data.base64Image.endsWith(`data:image/png,${PICTURE.buffer.toString('base64')}`)).toBe(
    true,
  )
  expect(others).toHaveLength(labels.length)
})

test('the properties open beside a label, and never for a drag', async ({ enterApp }) => {
  const { page } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  const drinks = graphicViewer(page).label('Drinks')
  await drinks.getByText('°C').waitFor()
  const leftOf = async (element: Locator) => (await element.boundingBox())?.x ?? 0
  const pictureLeft = await leftOf(editor.background)

  // The properties are looked for inside the callback as well as after the move, so a panel that
  // opens briefly during the drag would be caught too.
  await editor.move(drinks, -60, 0, async () => {
    await editor.unsavedMark.waitFor()
    expect(await editor.properties.count()).toBe(0)
  })
  await page.getByRole('button', { name: en.t2222 }).waitFor()
  expect(await editor.properties.count()).toBe(0)

  await drinks.click()
  const panelLeft = await leftOf(editor.properties)
  const edgeOf = async () => (await leftOf(drinks)) + ((await drinks.boundingBox())?.width ?? 0)
  // The panel must not cover the label it describes. The drawing shifts to make room, so the
  // label's right edge is polled until it lies left of the panel.
  await expect.poll(edgeOf).toBeLessThan(panelLeft)
  await editor.properties.getByRole('button', { name: en.t3236 }).click()
  // A precision of 0 allows less than half a pixel of difference, so the drawing has to return to
  // its former place.
  await expect.poll(() => leftOf(editor.background)).toBeCloseTo(pictureLeft, 0)

  await editor.labels.filter({ has: drinks }).press('Enter')
  await editor.properties.waitFor()
})

test('the drawing makes room for the properties, but not under a pressed pointer', async ({
  enterApp,
}) => {
  const { page } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  const drinks = graphicViewer(page).label('Drinks')
  await drinks.getByText('°C').waitFor()
  const pictureLeft = async () => Math.round((await editor.background.boundingBox())?.x ?? 0)
  const before = await pictureLeft()

  await drinks.click()
  await editor.filter.hover()
  await page.mouse.down()
  // Nothing is supposed to happen here, so there is no event to wait for. The real pause gives a
  // shift that came too early the time to show.
  await page.waitForTimeout(900)
  expect(await pictureLeft()).toBe(before)
  await page.mouse.up()
  // The shift was put off, not dropped: it follows as soon as the button is released.
  await expect.poll(pictureLeft).toBeLessThan(before)
})

test('on a phone, the properties make way for the drawing', async ({ enterApp }) => {
  const context = { viewport: { width: 390, height: 700 } }
  const { page } = await enterApp(SALES_FLOOR, { ...SUPERMARKET, context })
  const editor = graphicEditor(page)
  const drinks = graphicViewer(page).label('Drinks')
  await drinks.getByText('°C').waitFor()
  await editor.move(drinks, -60, 0)
  await editor.unsavedMark.waitFor()
  // A drag must not open the panel on a narrow screen either, where it would take the place of the
  // drawing.
  expect(await editor.properties.count()).toBe(0)

  await drinks.click()
  await editor.properties.getByRole('button', { name: en.t3783 }).click()
  await editor.properties.waitFor({ state: 'detached' })
})

test('the picture is deleted only after a question', async ({ enterApp }) => {
  const { page } = await enterApp(SALES_FLOOR, SUPERMARKET)
  const editor = graphicEditor(page)
  await editor.labels.getByText('°C').first().waitFor()
  // The corner is clicked so that the picture itself is selected and not a label lying on it.
  await editor.background.click({ position: { x: 5, y: 5 } })
  await page.keyboard.press('Delete')
  await editor.question.getByText(en.t5280).waitFor()
  await editor.answer(en.t299)
  await editor.question.waitFor({ state: 'detached' })
  expect(await editor.background.count()).toBe(1)

  // There is no new click, so the picture has to be selected still after the declined question.
  await page.keyboard.press('Delete')
  await editor.answer(en.t298)
  await editor.background.waitFor({ state: 'detached' })
  expect(await editor.labels.count()).toBeGreaterThan(0)
})
