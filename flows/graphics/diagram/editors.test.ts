/*
 * Edits views on the diagram canvas of a simulated site and checks what reaches the units' files,
 * along with undo, failed saves, views that cannot be opened and the change between the canvases
 * and the draw editor. Stored state is altered in `prepare`, before the app reads it. From there a
 * test works through the page objects `diagramScreen` and `graphicEditor`, and where it saves, it
 * reads the result back with `storedView` or `readFile`. A read must wait for a sign that the save
 * is over, such as the notice, a replaced file or the vanished unsaved mark.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { pngOf } from '../../../simulator/graphics/pictures'
import { CORNER_SHOP } from '../../../simulator/graphics/plans'
import { STORAGE_NAME } from '../../../simulator/graphics/siteGraphics'
import { storedIdOf } from '../../../simulator/graphics/storedViews'
import { siteForTest } from '../../../simulator/siteForTest'
import { olderSite } from '../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../simulator/sites/supermarket'
import { dashboardOf } from '../../pages/dashboard'
import { DIAGRAM_SITE, diagramScreen, drawRoute } from '../../pages/diagram'
import { editRoute, graphicEditor, LOCAL_EDIT_ROUTE } from '../../pages/graphicEditor'
import { graphicViewer, viewRoute } from '../../pages/graphicViewer'
import { mainLayout } from '../../pages/mainLayout'
import { test } from '../../support/fixtures'
import { readFile, storedView, storeOnly, VIZ, VZ2, without } from '../unitBytes'

const PICTURE = { name: 'shop.png', mimeType: 'image/png', buffer: pngOf(CORNER_SHOP) }
const PLANT_ROOM = storedIdOf('Plant room')
const SALES_FLOOR = storedIdOf('Sales floor')

test('points are dropped, styled, deleted and saved', async ({ enterApp }) => {
  const { page, site } = await enterApp(editRoute(PLANT_ROOM), DIAGRAM_SITE)
  const [main] = site.units
  const screen = diagramScreen(page)
  const editor = graphicEditor(page)
  const before = storedView(main, 'Plant room')
  const water = screen.label(/Heat reclaim water.*°C/)

  // Neither a click nor a new value is a change.
  await screen.click(water)
  await screen.properties.getByText('Heat reclaim water').waitFor()
  // Setting the simulated device's value stands for a change on the site. It has to reach the
  // label through the app's own reading, without raising the unsaved mark.
  main.device('Heat reclaim water').value = 61.5
  await screen.label('61.5 °C').waitFor()
  expect(await editor.unsavedMark.count()).toBe(0)

  // Text is left in the filter field first, so that the keys below could go astray. Clicking the
  // label has to move them to the canvas: if Delete or undo still reached the field, `Stock` would
  // not be there unchanged afterwards.
  await editor.filter.pressSequentially('Stock')
  await screen.click(water)
  await page.keyboard.press('Delete')
  await editor.unsavedMark.waitFor()
  await page.keyboard.press('Control+z')
  // A label brought back by undo has to be live again, and its next value must not count as an
  // edit on top of the undone one.
  main.device('Heat reclaim water').value = 62.5
  await screen.label('62.5 °C').waitFor()
  expect(await editor.filter.inputValue()).toBe('Stock')
  expect(await editor.unsavedMark.count()).toBe(0)
  await screen.click(water)
  await page.keyboard.press('Delete')

  await screen.dropPoint('Stockroom temp', 0.3, 0.7)
  await screen.label(/Stockroom temp.*°C/).waitFor()
  // This flag governs the unit, which is why °C is gone from the label below and `unit` is stored
  // as false.
  await screen.flag(en.t3784).uncheck()
  await screen.chooseFontSize('24')
  await screen.color('background').fill('#ffe082')
  await screen.canvas.locator('rect[fill="#ffe082"]').waitFor()
  expect(await screen.label('Stockroom temp').textContent()).not.toContain('°C')
  await screen.button(en.t3200).click()
  await editor.backgroundInput.setInputFiles(PICTURE)
  // `*|href` matches the attribute in whatever namespace it was set, so the selector finds both
  // `href` and `xlink:href` on an SVG image.
  await screen.canvas.locator('image[*|href^="data:image/png"]').waitFor()

  // A clicked label is white for the moment only.
  await screen.click(screen.label('Stockroom temp'))
  await screen.button(en.t266).click()
  await screen.savedNotice.waitFor()
  expect(await editor.unsavedMark.count()).toBe(0)

  const { rules, _xml } = storedView(main, 'Plant room')
  // The deleted label's rule was the last one and the new label's rule is appended. Leaving the
  // last entry out on both sides therefore compares the untouched rules, in their order.
  expect(rules.slice(0, -1)).toEqual(before.rules.slice(0, -1))
  // The label was selected when it was saved, so `#000` shows that the white of the selection
  // stayed out of the stored style.
  expect(rules.at(-1)).toMatchObject({
    name: 'Stockroom temp',
    display: { assetName: false, parameterName: true, unit: false, address: true },
    styles: { fontSize: '24', color: '#000', backgroundColor: '#ffe082' },
  })
  expect(_xml).toContain('fillColor=#ffe082')
  // Entries of a cell's style are parted by semicolons, so the stored address goes without the
  // usual `;base64`, and the pattern stops at the next semicolon. Comparing the whole list of
  // matches also proves that the picture is stored once.
  expect(_xml.match(/image=data:[^;"]*/g)).toEqual([
    `image=data:image/png,${PICTURE.buffer.toString('base64')}`,
  ])
})

test('a pasted label is live, and one that is dragged by its middle moves', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(editRoute(PLANT_ROOM), DIAGRAM_SITE)
  const [main] = site.units
  const screen = diagramScreen(page)
  const before = storedView(main, 'Plant room')
  const water = screen.label(/Heat reclaim water.*°C/)
  // The rows of the tree switch the drawing of connections on.
  await graphicEditor(page).filter.fill('Stockroom temp')
  await graphicEditor(page).points.first().waitFor()
  await screen.move(water, -60, 40)

  await page.keyboard.press('Control+x')
  await water.waitFor({ state: 'detached' })
  await page.keyboard.press('Control+v')
  await page.keyboard.press('Control+v')
  main.device('Heat reclaim water').value = 61.5
  // Index 1 is the second match, so the wait ends when both pasted copies show the new value.
  await screen.label('61.5 °C').nth(1).waitFor()

  await screen.button(en.t266).click()
  await screen.savedNotice.waitFor()
  const { rules, _xml } = storedView(main, 'Plant room')
  // One rule is cut and two are pasted, which makes one more than before. The cut label's rule was
  // the last one, so the last styles on both sides belong to the same point.
  expect(rules.length).toBe(before.rules.length + 1)
  expect(rules.at(-1)?.styles).toEqual(before.rules.at(-1)?.styles)
  // With connections switched on, a drag from the middle of a label could have drawn an edge
  // instead of moving it. A stored edge would give that away.
  expect(_xml).not.toContain('edge="1"')

  // Another view does not know the label's point.
  await page.goto(page.url().replace(PLANT_ROOM, SALES_FLOOR))
  await screen.click(screen.label(/Stockroom temp.*°C/))
  await page.keyboard.press('Control+v')
  await screen.label('N/A').waitFor()
})

test('a phone has room to drop a point, and undo covers the look of its label', async ({
  enterApp,
}) => {
  const { page } = await enterApp(editRoute(PLANT_ROOM), {
    ...DIAGRAM_SITE,
    context: { viewport: { width: 390, height: 800 } },
  })
  const screen = diagramScreen(page)
  const { tree, unsavedMark } = graphicEditor(page)
  const dropped = screen.label('Stockroom temp')
  await screen.dropPoint('Stockroom temp', 0.3, 0.7)
  await screen.label(/Stockroom temp.*°C/).waitFor()
  await tree.getByRole('button', { name: en.t3236 }).click()
  const size = await screen.fontSizeOf(dropped)
  // Measured as a ratio to the size at the drop, because the size on screen also depends on the
  // zoom. The default is 14, so choosing 60 gives 60 / 14, about 4.29.
  const growth = async () => (await screen.fontSizeOf(dropped)) / size

  await screen.chooseFontSize('60')
  await screen.flag(en.t3784).uncheck()
  await screen.label(/°C/).filter({ hasText: 'Stockroom' }).waitFor({ state: 'detached' })
  // The undo keys here are plain letters. The canvas needs the focus, or they would go to the
  // field that was used last.
  await screen.canvas.focus()
  await page.keyboard.press('z')
  await screen.label(/Stockroom temp.*°C/).waitFor()
  // The first undo took back the flag alone, so the size is still the chosen one. The second
  // brings the ratio to 1, and a redo brings back the size without the flag.
  expect(await growth()).toBeCloseTo(60 / 14)
  await page.keyboard.press('z')
  await expect.poll(growth).toBeCloseTo(1)
  await page.keyboard.press('y')
  await expect.poll(growth).toBeCloseTo(60 / 14)

  // As the chooser gives them while it is dragged through.
  const ground = screen.color('background')
  // Both colors count as one step: a single undo goes from the second color past the first to
  // `#686868`, and a single redo returns to the second.
  for (const color of ['#ffee11', '#ffe082']) {
    await ground.fill(color)
    await screen.canvas.locator(`rect[fill="${color}"]`).waitFor()
  }
  await screen.canvas.focus()
  await page.keyboard.press('z')
  await expect.poll(() => ground.inputValue()).toBe('#686868')
  await page.keyboard.press('y')
  await expect.poll(() => ground.inputValue()).toBe('#ffe082')
  // Three steps are left at this point: the color, the size and the drop itself. The flag is not
  // among them, since its redo was given up when the color changed. Undoing all three reaches the
  // stored state, which clears the mark.
  for (const key of 'zzz') await page.keyboard.press(key)
  await unsavedMark.waitFor({ state: 'detached' })
})

test('a failed save keeps the edits, and thrown away they stay away', async ({ enterApp }) => {
  const { page, site, url } = await enterApp(editRoute(PLANT_ROOM), DIAGRAM_SITE)
  const [main] = site.units
  const screen = diagramScreen(page)
  const { unsavedMark, leaveQuestion } = graphicEditor(page)
  const before = storedView(main, 'Plant room')
  await screen.move(screen.label(/Heat reclaim water.*°C/), -60, 40)
  // The flag applies to the label that was just moved, as the drag leaves it selected. The view
  // thus has two kinds of unsaved edits, one in the drawing and one in a rule.
  await screen.flag(en.t57).check()

  // The trouble is meant for the write of the view alone, and it is used up by it: the save
  // further down goes through.
  main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file' })
  await screen.button(en.t266).click()
  await page
    .getByTestId(/useFetch-view-notification/)
    .first()
    .waitFor()
  await unsavedMark.waitFor()
  expect(await screen.savedNotice.count()).toBe(0)

  await mainLayout(page).homeButton.click()
  await leaveQuestion.getByRole('button', { name: en.t4131 }).click()
  await dashboardOf(page).waitUntilFilled()

  // A label that still waits for its value is not saved blank.
  site.units[1].trouble('no-answer', { action: 'read_sensor', times: Infinity })
  await page.goto(`${url}#${editRoute(SALES_FLOOR)}`)
  await screen.temperatures.first().waitFor()
  await screen.button(en.t266).click()
  await screen.savedNotice.waitFor()
  expect(storedView(main, 'Sales floor')._xml.match(/value=""/)).toBe(null)
  // Both views live in the same stored file, so saving the sales floor writes the plant room along
  // with it. Edits that had been thrown away but kept in memory would surface here.
  expect(storedView(main, 'Plant room')).toMatchObject({ _xml: before._xml, rules: before.rules })
})

test('what a rule does to a shape is neither a change nor saved', async ({ enterApp }) => {
  // The id doubles as the cell's text, so the test can find a shape on the screen by the same word
  // that the rule's mappings use.
  const shapeOf = (id: string, x: number) =>
    `<mxCell id="${id}" value="${id}" style="fillColor=#111111;" vertex="1" parent="3">` +
    `<mxGeometry x="${x}" y="-80" width="90" height="60" as="geometry"/></mxCell>`
  const { page, site } = await enterApp(editRoute(PLANT_ROOM), {
    ...DIAGRAM_SITE,
    prepare({ site: { units } }) {
      const view = storedView(units[0], 'Plant room')
      view._xml = view._xml.replace('</root>', `${shapeOf('fan', 0)}${shapeOf('lamp', 200)}</root>`)
      const [rule] = view.rules
      Object.assign(rule ?? {}, {
        conditions: { conditions: [{ id: 1, operator: 'gt', value: 5 }] },
      })
      // The three actions point at the condition through `state.id`. Once the live value is above
      // 5, the fan is hidden and the lamp turns red and gets a link, though the stored cells say
      // otherwise.
      rule?.mappings.mappings.push(
        { shapeIdentifier: 'fan', action: 'shape_hide', state: { id: 1 } },
        { shapeIdentifier: 'lamp', action: 'change_color', value: '#ff0000', state: { id: 1 } },
        {
          shapeIdentifier: 'lamp',
          action: 'link_action',
          value: 'https://a.test',
          state: { id: 1 },
        },
      )
      storeOnly(units[0], view)
    },
  })
  const screen = diagramScreen(page)
  const redLamp = screen.canvas.locator('rect[fill="#ff0000"]')
  await redLamp.waitFor()
  expect(await graphicEditor(page).unsavedMark.count()).toBe(0)

  await screen.button(en.t266).click()
  await screen.savedNotice.waitFor()
  const { _xml } = storedView(site.units[0], 'Plant room')
  // The red and the hidden state exist on the screen at the time of the save. Neither may be
  // written, or the shapes would keep them after the condition has ended.
  expect(_xml).not.toMatch(/#ff0000|visible="0"/)
  expect(_xml).toContain('id="lamp" value="lamp" style="fillColor=#111111;"')
  // Saving must not strip the effects from the screen either: the lamp is still red and the fan
  // still hidden.
  expect([await redLamp.count(), await screen.label(/^fan$/).count()]).toEqual([1, 0])
})

test('both canvases and the draw editor work on one view', { timeout: 120_000 }, async ({
  enterApp,
}) => {
  // The empty `flags` replace those of `DIAGRAM_SITE`, so the test begins on the node graph
  // instead of the diagram canvas.
  const { page, site, url } = await enterApp(editRoute(SALES_FLOOR), {
    ...DIAGRAM_SITE,
    flags: {},
    settings: { ...DIAGRAM_SITE.settings, EXPERIMENTAL: 'true' },
  })
  const [main] = site.units
  const screen = diagramScreen(page)
  const editor = graphicEditor(page)
  // The override is put into local storage and the page is loaded again, so that the app starts
  // with the other canvas. Unsaved edits would be lost on the way, so a save has to come first.
  async function takeNodeGraph(NewGraphicEditor: boolean) {
    const overrides = JSON.stringify({ NewGraphicEditor })
    await page.evaluate((text) => localStorage.setItem('featureFlagOverrides', text), overrides)
    await page.reload()
  }
  async function save() {
    // The file from before the click is kept for comparison. Waiting until it has been replaced
    // also works for the save that follows no edit, where there is no unsaved mark whose vanishing
    // could be awaited.
    const former = main.files.get(`user/${STORAGE_NAME}`)
    await screen.button(en.t266).click()
    await expect.poll(() => main.files.get(`user/${STORAGE_NAME}`) !== former).toBe(true)
    await editor.unsavedMark.waitFor({ state: 'detached' })
    return storedView(main, 'Sales floor')
  }
  // Fits a save of the node graph, which stores a JSON list of nodes. The diagram canvas stores
  // XML, so `second` cannot be passed here.
  const placesOf = ({ _xml }: { _xml: string }) =>
    (JSON.parse(_xml) as { id: string; position: object; data: { base64Image?: string } }[]).map(
      ({ id, position, data }) => ({ id, position, picture: data.base64Image }),
    )

  await editor.move(editor.label(/Stockroom temp.*°C/s), 10, 30)
  const first = await save()

  await takeNodeGraph(false)
  await screen.click(screen.label(/Stockroom temp.*°C/))
  await screen.chooseFontSize('16')
  const second = await save()
  expect(second._xml).toContain('<mxGraphModel')
  // The expected rules are those of the first save with one font size changed. A style that got
  // lost or rounded on the way between the two formats would show up as a difference.
  const restyled = first.rules.map((rule) =>
    rule.name === 'Stockroom temp' ? { ...rule, styles: { ...rule.styles, fontSize: '16' } } : rule,
  )
  expect(second.rules).toEqual(restyled)

  await takeNodeGraph(true)
  await editor.label(/Stockroom temp.*°C/s).waitFor()
  const third = await save()
  // Back on the node graph, the ids, places and picture have to equal those from before the detour
  // through XML.
  expect(placesOf(third)).toEqual(placesOf(first))
  expect(third.rules).toEqual(restyled)

  await page.goto(`${url}#${drawRoute(SALES_FLOOR)}`)
  await page.getByText(en.t4955).waitFor()
  await screen.button(en.t2222).click()
  await screen.button(en.t4951).click()
  await screen.dropAt(page.getByRole('img', { name: en.t4754 }), 0.3, 0.5)
  await page.getByLabel(en.t4952).first().fill('#00aa55')
  await screen.canvas.locator('ellipse[fill="#00aa55"]').waitFor()
  // The same button is pressed for both labels, and the one after the loop takes back the last
  // removal. So Bakery ovens returns, and Stockroom temp is the one name missing from the saved
  // rules.
  for (const name of ['Stockroom temp', 'Bakery ovens']) {
    await screen.click(screen.label(name))
    await screen.button(en.t2215).click()
  }
  await screen.button(en.t964).click()
  const drawn = await save()
  expect(
    without(
      third.rules.map(({ name }) => name),
      drawn.rules.map(({ name }) => name),
    ),
  ).toEqual(['Stockroom temp'])
  expect(drawn._xml).toMatch(/shape=ellipse;[^"]*fillColor=#00aa55/)

  await screen.button(en.t3650).click()
  // The name and type still say PNG while the bytes do not, so the refusal has to come from
  // reading the content.
  await page
    .getByTestId('inputFile')
    .setInputFiles({ ...PICTURE, buffer: Buffer.from('no picture') })
  await page.getByText(en.t4721).waitFor()
  await page.getByTestId('inputFile').setInputFiles(PICTURE)
  await screen.canvas.locator('image[*|href^="data:image/png"]').waitFor()
  await screen.button(en.t4953).click()
  expect((await save())._xml).toContain(PICTURE.buffer.toString('base64'))

  await page.goto(`${url}#${viewRoute('Sales floor')}`)
  await graphicViewer(page).liveLabels.filter({ hasText: 'Bakery ovens' }).waitFor()
})

test('the draw editor keeps the looks that a duplicate has in its list of nodes alone', async ({
  enterApp,
}) => {
  const looks: unknown[] = []
  const { page, site } = await enterApp(drawRoute(SALES_FLOOR), {
    ...DIAGRAM_SITE,
    // The styles are noted before they are emptied in the rules. The stored nodes keep their own
    // copy, so a save without any edit has to bring the noted styles back from there.
    prepare({ site: { units } }) {
      const view = storedView(units[0], 'Sales floor')
      looks.push(...view.rules.map(({ styles }) => styles))
      storeOnly(units[0], { ...view, rules: view.rules.map((rule) => ({ ...rule, styles: {} })) })
    },
  })
  await page.getByText(en.t4955).waitFor()
  await diagramScreen(page).button(en.t266).click()
  await diagramScreen(page).savedNotice.first().waitFor()
  const { rules } = storedView(site.units[0], 'Sales floor')
  expect(rules.map(({ styles }) => styles)).toEqual(looks)
})

test('what cannot be opened or saved says so', async ({ enterApp, allowErrors }) => {
  allowErrors(/Error in draw/)
  const { page, url } = await enterApp(editRoute('sitefp1.flp-2'), {
    ...DIAGRAM_SITE,
    prepare({ site: { units } }) {
      // The XML breaks off after its opening tags, which makes the view known by its id but
      // impossible to draw.
      storeOnly(units[0], {
        id: 'cut',
        name: 'Cut off',
        sortIndex: '0',
        _xml: '<mxGraphModel><root>',
      })
      units[0].files.set(VZ2.path, Buffer.from('no graphic'))
    },
  })
  const screen = diagramScreen(page)
  const saveButton = screen.button(en.t266)
  await screen.temperatures.first().waitFor()
  // A view from a unit's file can be shown here but not stored, so the button is there, disabled,
  // with the reason in its title.
  expect(await saveButton.isDisabled()).toBe(true)
  expect(await saveButton.getAttribute('title')).toBe(en.t4954)

  // Neighbouring cases expect different texts. A message left over from the former route can
  // therefore not satisfy the wait for the next one.
  for (const [route, text] of [
    [editRoute('unknown'), en.t215],
    [editRoute('cut'), en.t4916],
    [LOCAL_EDIT_ROUTE, en.t215],
    [drawRoute('cut'), en.t4916],
  ] as const) {
    await page.goto(`${url}#${route}`)
    await page.getByText(text).waitFor()
    // A view that did not open has no save button at all, unlike the disabled one above. The
    // second argument names the route if the check fails.
    expect(await saveButton.count(), route).toBe(0)
  }
})

/**
 * `growth` is the larger text size over the one a label is dropped with, 1.5 for the first unit
 * and about 1.33 for the second. `small` is the code under which the dropped size is stored.
 */
const LOCAL_CASES = [
  {
    name: 'G09',
    file: VZ2,
    site: stillSupermarket,
    point: 'Freezer room door',
    small: '00',
    growth: 12 / 8,
  },
  {
    name: 'G08',
    file: VIZ,
    site: olderSite,
    point: 'Cold room door',
    small: '01',
    growth: 16 / 12,
  },
]

test.for(LOCAL_CASES)(
  'a local view of a $name unit is saved with its picture and its size codes',
  async ({ file, site: record, point, small, growth }, { enterApp, allowErrors }) => {
    allowErrors(/net::ERR_/)
    // A second simulated site is started for the settings of its blob store. The app itself runs
    // on the site from the case.
    const { blobStore } = await siteForTest(olderSite())
    const { page, site } = await enterApp(LOCAL_EDIT_ROUTE, {
      ...DIAGRAM_SITE,
      site: record(),
      settings: blobStore.settings,
    })
    const screen = diagramScreen(page)
    const editor = graphicEditor(page)
    const before = readFile(site.units[0], file)
    await screen.temperatures.first().waitFor()
    expect(await editor.tree.getByTestId('parameter-tree-section').count()).toBe(1)

    const dropped = screen.label(`${point}${point}`)
    await screen.dropPoint(point, 0.5, 0.6)
    const smallSize = await screen.fontSizeOf(dropped)
    await screen.properties.getByText(en.t3626).click()
    await expect.poll(() => screen.fontSizeOf(dropped)).toBeCloseTo(smallSize * growth)
    // The size goes back to the one the label was dropped with, so the saved record has to carry
    // the code in `small`.
    await screen.properties.getByText(en.t3625).click()

    await screen.button(en.t266).click()
    // Declining the question has to leave the edits unsaved. The second round accepts it, and then
    // the mark goes away.
    await editor.answer(en.t299)
    await editor.unsavedMark.waitFor()
    await screen.button(en.t266).click()
    await editor.answer(en.t298)
    await editor.unsavedMark.waitFor({ state: 'detached' })

    const after = readFile(site.units[0], file)
    expect(after.picture).toBe(before.picture)
    // Checked in both directions: no former record is missing or altered, and exactly one is new.
    expect(without(before.records, after.records)).toEqual([])
    // Name, units, parameter, size, kind of point.
    expect(without(after.records, before.records).map((it) => it.slice(0, 10))).toEqual([
      `010101${small}00`,
    ])
  },
)
