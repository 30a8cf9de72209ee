import type { Locator, Page } from 'playwright'
import { getAlarmIconSvg, getLoadingIconSvg } from '@/graphics/core/viewer/statusIcons'
import { isDeepEqual } from '@/lib/equality'
import { pause } from '@/lib/pause'
import en from '@/runtime/messages/en.json'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { graphicEditor } from './graphicEditor'

export const DIAGRAM_SITE = {
  site: stillSupermarket(),
  settings: { SCADA_STORAGE: 'xml' },
  flags: { NewGraphicEditor: false },
}

export const drawRoute = (id: string) => `/graphic-editor/draw/${id}`

/** The viewer and the editors of the diagram canvas. Tree and dialogs are those of `graphicEditor`. */
export function diagramScreen(page: Page) {
  const { filter, points } = graphicEditor(page)
  const canvas = page.getByTestId('diagram-canvas')
  const properties = page.getByTestId('property-panel')
  /** A label has one for each of its lines. */
  const texts = canvas.locator('text')
  const iconsOf = (svg: string) => canvas.locator(`image[*|href$="${svg}"]`)

  async function drag(from: Locator, to: (start: { x: number; y: number }) => [number, number]) {
    const start = await middleOf(from)
    await page.mouse.move(start.x, start.y)
    await page.mouse.down()
    await page.mouse.move(...to(start), { steps: 8 })
    await page.mouse.up()
  }

  /** At that share of the canvas's width and height. */
  async function dropAt(source: Locator, across: number, down: number) {
    const { x, y, width, height } = await restingBoxOf(canvas)
    await drag(source, () => [x + across * width, y + down * height])
  }

  return {
    canvas,
    properties,
    texts,
    dropAt,
    /** All lines of a label, one after the other. */
    label: (hasText: string | RegExp) => canvas.locator('g:has(> text)').filter({ hasText }),
    temperatures: texts.filter({ hasText: '°C' }),
    /** Of a unit that does not answer now. */
    staleLabels: canvas.locator('g[font-style=italic]'),
    alarmIcons: iconsOf(getAlarmIconSvg()),
    waitingIcons: iconsOf(getLoadingIconSvg()),
    button: (name: string) => page.getByRole('main').getByRole('button', { name, exact: true }),
    flag: (name: string) => properties.getByRole('checkbox', { name, exact: true }),
    color: (name: 'font' | 'background') => properties.locator(`#colorPicker-${name}-color`),
    savedNotice: page.getByText(en.t3059),
    /** At the present zoom. */
    fontSizeOf: async (label: Locator) =>
      Number.parseFloat((await label.getAttribute('font-size')) ?? ''),
    /** By so many pixels of the screen. */
    move: (label: Locator, dx: number, dy: number) => drag(label, ({ x, y }) => [x + dx, y + dy]),

    /** With the bare mouse: a text may let the click through to the shape under it. */
    async click(part: Locator) {
      const { x, y } = await middleOf(part)
      await page.mouse.click(x, y)
    },

    async doubleClick(part: Locator) {
      const { x, y } = await middleOf(part)
      await page.mouse.dblclick(x, y, { delay: 60 })
    },

    async dropPoint(name: string, across: number, down: number) {
      await filter.fill(name)
      await dropAt(points.filter({ hasText: name }).first(), across, down)
    },

    async chooseFontSize(name: string) {
      await properties.getByRole('combobox').press('ArrowDown')
      await page.getByRole('option', { name, exact: true }).click()
    },
  }
}

/** The canvas draws a label anew with each text, and fits itself a while after a panel has opened. */
async function restingBoxOf(element: Locator) {
  let box = await element.boundingBox()
  for (let former = null; !box || !isDeepEqual(box, former); ) {
    former = box
    await pause(500)
    box = await element.boundingBox()
  }
  return box
}

async function middleOf(element: Locator) {
  const { x, y, width, height } = await restingBoxOf(element)
  return { x: x + width / 2, y: y + height / 2 }
}
