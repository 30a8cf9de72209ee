import { randomBytes } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { zipSync } from 'fflate'
import { minifySync, type Rolldown } from 'vite'
import en from '@/runtime/messages/en.json'
import { View } from '@/unit/graphics/model/View'
import { GRAPHIC_LIST, graphicList, newViewDialog } from '../flows/pages/graphicList'
import { enter } from '../flows/support/enter'
import { loadLoginScripts } from '../flows/support/firstLoad'
import type { App } from '../flows/support/fixtures'
import { pngOf } from '../simulator/graphics/pictures'
import { ROOF } from '../simulator/graphics/plans'
import { STORAGE_NAME } from '../simulator/graphics/siteGraphics'
import { measureLogin } from './dashboard'
import type { Figure } from './figures'
import { findLongestTask } from './inPage'

const GRAPHICS_MODULE = /src\/(unit\/graphics|graphics)\/|graphics-storage\/use|\/fflate\//
const STORAGE_PATH = `user/${STORAGE_NAME}`
const ROUNDS = 3

/** Packed alone, these modules take a little more than they add to the first load. */
export async function measureStorageScript(
  app: App,
  chunks: Rolldown.OutputChunk[],
): Promise<Figure[]> {
  const { urls } = await loadLoginScripts(app)
  const code = chunks
    .filter(({ fileName }) => urls.some((url) => url.endsWith(fileName)))
    .flatMap(({ modules }) => Object.entries(modules))
    .flatMap(([id, { code }]) => (GRAPHICS_MODULE.test(id) && code) || [])
    .join('\n')
  // Compressing would drop all of it: here nothing calls these functions.
  const value = gzipSync(minifySync('graphics.js', code, { compress: false }).code).length / 1000
  return [
    { name: 'Compressed script of the graphic views before login', value, unit: 'KB', aim: 2 },
  ]
}

export async function measureStorageOpening(app: App): Promise<Figure[]> {
  const { page, site } = app
  const [main] = site.units
  const storage = fullStorage()
  const timeLogin = async () => {
    await page.goto('about:blank')
    await page.goto(app.url)
    return (await measureLogin(app))[0]?.value ?? Number.NaN
  }

  // In turns, and the best of each: one login differs from the next by more than is looked for.
  const [without, withViews] = [[] as number[], [] as number[]]
  for (let round = 0; round < ROUNDS; round++) {
    main.files.delete(STORAGE_PATH)
    without.push(await timeLogin())
    main.files.set(STORAGE_PATH, storage)
    withViews.push(await timeLogin())
  }

  // Held back until the dashboard is drawn, whose own tasks do not count here.
  const release = main.hold({
    action: 'get_file',
    attributes: { filename: STORAGE_NAME, offset: 0 },
  })
  await timeLogin()
  await page.waitForTimeout(1000)
  release()
  const longestTasks: number[] = []
  for (let asked = -1; asked < main.commands('get_file').length; ) {
    asked = main.commands('get_file').length
    longestTasks.push(await findLongestTask(page, 2000))
  }

  return [
    {
      name: 'Later filling of the dashboard with 15 stored views (10 MB)',
      value: Math.min(...withViews) - Math.min(...without),
      unit: 'ms',
      aim: 100,
    },
    {
      name: '  longest task while they are opened',
      value: Math.max(...longestTasks),
      unit: 'ms',
      aim: 100,
    },
  ]
}

export async function measureLargeBackground(app: App, folder: string): Promise<Figure[]> {
  const { page } = app
  const dialog = newViewDialog(page)
  // A decoder stops at the picture's end; all other steps take the whole file.
  const file = join(folder, 'hall.png')
  await writeFile(file, [pngOf(ROOF), randomBytes(10_000_000)])
  await enter(app, GRAPHIC_LIST)
  await dialog.open()
  await dialog.option(en.t3812).click()
  await dialog.name.fill('Hall')
  // From the disk: bytes that are handed in leave the page seconds of work and garbage.
  await dialog.box.getByTestId('new-view-file').setInputFiles(file)

  const tasks = await page.evaluateHandle(() => {
    const durations = [0]
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) durations.push(duration)
    }).observe({ type: 'longtask' })
    return durations
  })
  await dialog.save.click()
  await graphicList(page).link('Hall').waitFor()
  const value = Math.max(...(await tasks.jsonValue()))
  return [
    { name: 'Longest task while a view with a 10 MB picture is made', value, unit: 'ms', aim: 100 },
  ]
}

/** 15 views, each with a picture of 500 KB and 100 rules. */
function fullStorage() {
  const entries = Array.from({ length: 15 }, (_, number) => {
    const view = new View(`Plan ${number}`)
    const style = `image=data:image/png,${randomBytes(500_000).toString('base64')}`
    view.xml = `<mxGraphModel><root><mxCell id="0" style="${style}"/></root></mxGraphModel>`
    for (let label = 0; label < 100; label++) {
      view.rules.addRule(`Case ${label}`).mappings.addMapping().setShapeIdentifier(`${label}`)
    }
    return [`${view.id}/view.json`, Buffer.from(JSON.stringify(view))]
  })
  return Buffer.from(zipSync(Object.fromEntries(entries), { level: 0 }))
}
