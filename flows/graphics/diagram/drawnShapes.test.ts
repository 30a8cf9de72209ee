/*
 * Takes one stored view through two editors in turn and compares the saved XML line by line.
 * Before the app opens, `prepare` adds older drawn cells to the Plant room view and hangs one of
 * its labels into their group. The draw editor then adds two shapes and saves, after which the
 * node graph opens the same view, moves one label and saves again. The first save is the yardstick
 * for the second, so the order of the two halves matters.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { STORAGE_NAME } from '../../../simulator/graphics/siteGraphics'
import { storedIdOf } from '../../../simulator/graphics/storedViews'
import { DIAGRAM_SITE, diagramScreen, drawRoute } from '../../pages/diagram'
import { editRoute, graphicEditor } from '../../pages/graphicEditor'
import { test } from '../../support/fixtures'
import { storedView, storeOnly } from '../unitBytes'

const PLANT_ROOM = storedIdOf('Plant room')
const linesOf = ({ _xml }: { _xml: string }) => _xml.split('\n')

/** As the earlier diagram editor wrote them: a title, a line without a style of its own, a group. */
const EARLIER_SHAPES = [
  '<mxCell id="title" value="Machine room &amp; yard" style="text;html=1;fontSize=20;" vertex="1" ',
  'parent="1"><mxGeometry x="60" y="8" width="260" height="30" as="geometry"/></mxCell>',
  '<mxCell id="pipe" value="" style="endArrow=classic;html=1;strokeColor=#0055ff;strokeWidth=4;" ',
  'edge="1" parent="1"><mxGeometry width="50" height="50" relative="1" as="geometry">',
  '<mxPoint x="80" y="300" as="sourcePoint"/><mxPoint x="420" y="300" as="targetPoint"/>',
  '</mxGeometry></mxCell>',
  '<mxCell id="group" value="" style="fillColor=#ffe082;strokeColor=#aa5500;" vertex="1" ',
  'connectable="0" parent="1"><mxGeometry x="300" y="60" width="220" height="90" as="geometry"/>',
  '</mxCell><mxCell id="note" value="Receiver" style="text;html=1;" vertex="1" parent="group">',
  '<mxGeometry x="10" y="60" width="80" height="20" as="geometry"/></mxCell>',
].join('')

test('what was drawn on a view survives the node graph, at its place and in its order', async ({
  enterApp,
}) => {
  const { page, site, url } = await enterApp(drawRoute(PLANT_ROOM), {
    ...DIAGRAM_SITE,
    flags: {},
    prepare({ site: { units } }) {
      const view = storedView(units[0], 'Plant room')
      const [, grouped] = view.rules
      const id = grouped?.mappings.mappings[0]?.shapeIdentifier
      // One label joins the group, and is placed from there.
      const label = new RegExp(
        `(<mxCell id="${id}"[^>]* parent=")[^"]*("[^>]*><mxGeometry) x="[^"]*" y="[^"]*"`,
      )
      // The cells go in before the closing tag, which puts them last in the drawing order. A
      // child's place counts from its parent: with the group at 300, 60, the label's 20, 10 comes
      // to 320, 70 on the page.
      view._xml = view._xml
        .replace('</root>', `${EARLIER_SHAPES}</root>`)
        .replace(label, '$1group$2 x="20" y="10"')
      storeOnly(units[0], view)
    },
  })
  const [main] = site.units
  const screen = diagramScreen(page)
  const editor = graphicEditor(page)
  async function save() {
    const former = main.files.get(`user/${STORAGE_NAME}`)
    await screen.button(en.t266).click()
    // A notice from an earlier save may still be showing, so the replaced file is what proves that
    // this save has arrived.
    await expect.poll(() => main.files.get(`user/${STORAGE_NAME}`) !== former).toBe(true)
    await screen.savedNotice.first().waitFor()
    return storedView(main, 'Plant room')
  }

  await screen.texts.first().waitFor()
  await screen.button(en.t2222).click()
  await screen.button(en.t4951).click()
  await screen.dropAt(page.getByRole('img', { name: en.t4753 }), 0.3, 0.6)
  await screen.dropAt(page.getByRole('img', { name: en.t4755 }), 0.5, 0.6)
  const drawn = linesOf(await save())

  await page.goto(`${url}#${editRoute(PLANT_ROOM)}`)
  await page.getByText(en.t5265).waitFor()
  const water = editor.label(/Heat reclaim water.*°C/s)
  await water.waitFor()
  expect(await editor.label('N/A').count()).toBe(0)
  await editor.move(water, -40, 30)
  const moved = linesOf(await save())

  // The filter yields lines of the first save, so 1017 and 481 are the place before the move by
  // -40 and 30. It cannot see lines appended at the end, hence the comparison of lengths as well.
  const changed = drawn.filter((line, index) => line !== moved[index])
  expect(changed).toEqual([expect.stringMatching(/x="1017" y="481" width="126" height="44"/)])
  expect(moved.length).toBe(drawn.length)
})
