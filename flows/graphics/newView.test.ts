/*
 * Makes new views with the dialog of the graphic list and checks what reaches the unit. The three
 * kinds end in different places: a cloud view in the stored views, a unit view as a file under
 * graphics/, and a local view as a file under user/, followed by a restart. `start` enters at the
 * list with a one-unit site and leaves the dialog closed. Each kind is also tried with a name, a
 * picture or a unit that refuses it.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { vizFile, vz2File } from '../../simulator/graphics/graphicFiles'
import { pngOf, svgOf } from '../../simulator/graphics/pictures'
import { CORNER_SHOP, ROOF } from '../../simulator/graphics/plans'
import { siteForTest } from '../../simulator/siteForTest'
import { olderSite, oneUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { GRAPHIC_LIST, graphicList, newViewDialog, storedViewsOf } from '../pages/graphicList'
import { localViews } from '../pages/localViews'
import { loginPage } from '../pages/loginPage'
import { type App, test as base, type EnterOptions } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const [CLOUD, UNIT, LOCAL] = [en.t3812, en.t3811, en.t3813]
/**
 * Matches each `load_file` command, whatever file it writes.
 */
const WRITE = { action: 'load_file' }
const fileOf = (name: string, buffer: Buffer, mimeType = 'image/png') => ({
  name,
  buffer,
  mimeType,
})
const PICTURE = fileOf('roof.png', pngOf(ROOF))
/**
 * Larger than the 800 x 450 that the dialog names when it refuses a picture for a local view; a
 * unit view takes it.
 */
const LARGE_PICTURE = fileOf('hall.png', pngOf({ width: 1000, height: 600, fixtures: [] }))
const withClock: EnterOptions['prepare'] = ({ page }) => page.clock.install()

function screenOf(app: App) {
  const { page, site } = app
  return { app, page, unit: site.units[0], list: graphicList(page), dialog: newViewDialog(page) }
}

const test = base.extend<{ start(options?: EnterOptions): Promise<ReturnType<typeof screenOf>> }>({
  start: ({ enterApp }, use) =>
    use(async (options) =>
      screenOf(await enterApp(GRAPHIC_LIST, { site: oneUnitSite(), ...options })),
    ),
})

test('cloud views are made with and without a picture, and a refused one is not listed', async ({
  start,
}) => {
  const { unit, list, dialog } = await start()
  await list.box.getByText(en.t3526).waitFor()

  // The trouble meets the first write, so 'Refused' must show up neither in the notice-free list
  // nor in the stored views below.
  unit.trouble('http-500', WRITE)
  await dialog.create(CLOUD, { name: 'Refused' })
  await list.notice.getByText('Internal Server Error').waitFor()

  await dialog.open()
  // A name of blanks counts as no name.
  await dialog.name.fill('  ')
  expect(await dialog.save.isDisabled()).toBe(true)
  await dialog.name.fill('Empty')
  await dialog.name.press('Enter')
  await list.link('Empty').waitFor()

  const svg = Buffer.from(svgOf(ROOF, 2))
  await dialog.create(CLOUD, { name: 'Roof', file: fileOf('roof.svg', svg, 'image/svg+xml') })
  await list.link('Roof').waitFor()

  // The rests `others` and `nodes` are compared with empty arrays: the storage has exactly two
  // views, and the drawing of Roof has its background and no other node.
  const [empty, roof, ...others] = storedViewsOf(unit)
  const [background, ...nodes] = JSON.parse(roof?._xml ?? '')
  expect([empty?._xml, others, nodes]).toEqual(['', [], []])
  // The picture is drawn at scale 2, so the background has to take the picture's size and not that
  // of the plan.
  expect([background.width, background.height]).toEqual([ROOF.width * 2, ROOF.height * 2])
  // The SVG is embedded whole, as base64 at the end of the value.
  const picture = `;image=data:image/svg+xml,${svg.toString('base64')}`
  expect(background.data.base64Image.endsWith(picture)).toBe(true)
})

test('a unit view is made from a PNG, under a name that is free at that moment', async ({
  start,
}) => {
  const { page, unit, list, dialog } = await start({ site: stillSupermarket() })
  await list.row('sitefp1.flp').waitFor()
  await dialog.open()

  // Each file is refused for a reason of its own: its dimensions, the capital letters of its
  // extension, its content, and its size, which is one byte above 1024 * 1024.
  for (const [kind, file, message] of [
    [LOCAL, LARGE_PICTURE, '800 x 450'],
    [UNIT, { ...PICTURE, name: 'roof.PNG' }, '(.png)'],
    [UNIT, fileOf('broken.png', Buffer.from('no picture')), en.t4721],
    [UNIT, fileOf('heavy.png', Buffer.alloc(1_048_577)), en.t3881],
  ] as const) {
    await dialog.option(kind).click()
    await dialog.pick(file)
    await dialog.message.getByText(message).waitFor()
    // The message is handed to `expect` so that a failure tells which row it belongs to.
    expect(await dialog.save.isDisabled(), message).toBe(true)
  }
  // sitefp1.flp exists on this unit, so the next number is proposed.
  expect(await dialog.name.inputValue()).toBe('sitefp2.flp')

  const foreign = Buffer.from('of another user')
  // The proposed name is taken behind the dialog's back. The save has to look again and move on to
  // sitefp3.flp, or it would overwrite the other file.
  unit.files.set('graphics/sitefp2.flp', foreign)
  const release = unit.hold(WRITE)
  await dialog.pick(LARGE_PICTURE)
  // With the write on hold, the second click and Escape both come while it is running; there must
  // still be one write, and no way to cancel.
  await dialog.save.dblclick()
  await expect.poll(() => unit.commands('load_file')).toHaveLength(1)
  await page.keyboard.press('Escape')
  expect(await dialog.cancel.isDisabled()).toBe(true)
  release()

  await list.link('sitefp3.flp').waitFor()
  await dialog.box.waitFor({ state: 'detached' })
  expect(unit.commands('load_file')).toHaveLength(1)
  expect(unit.files.get('graphics/sitefp2.flp')).toEqual(foreign)
  // `indexOf` finds the picture only if all its bytes stand in the file unchanged and in one
  // piece; otherwise it gives -1.
  expect(unit.files.get('graphics/sitefp3.flp')?.indexOf(LARGE_PICTURE.buffer)).toBe(21)
})

test('a local view is made on a G09 unit, whose restart ends the session', async ({ start }) => {
  const { app, page, unit, list, dialog } = await start({
    site: oneUnitSite({ security: 'enforcing' }),
    prepare: withClock,
  })
  // Half of a valid file passes as a .vz2 by its name and fails when it is read, before anything
  // is written.
  const whole = vz2File(ROOF, [])
  await dialog.create(LOCAL, { file: fileOf('cut.vz2', whole.subarray(0, whole.length / 2)) })
  await list.notice.getByText(en.t3635).waitFor()
  await dialog.box.getByText(en.t3639).waitFor()
  expect([unit.commands('load_file'), await dialog.save.isDisabled()]).toEqual([[], true])

  // The dialog is still open after the refusal, so another file can be picked in it.
  await dialog.pick(PICTURE)
  await dialog.save.click()
  await dialog.box.getByText(en.t3577).waitFor()
  expect(await dialog.ok.isDisabled()).toBe(true)
  expect(unit.files.get('user/u0site1.vz2')?.indexOf(PICTURE.buffer)).toBe(21)

  const login = loginPage(page).form
  // The restart ends the session, and either the dialog's final text or the login form may be seen
  // first.
  await passTimeUntil(app, dialog.box.getByText(en.t3578).or(login))
  // The login can replace the dialog between the look and the click. A failed click is therefore
  // ignored, and the wait for the form decides.
  if (await dialog.ok.isVisible()) await dialog.ok.click({ timeout: 3000 }).catch(() => {})
  await login.waitFor()
})

test('a local view is made on a G08 unit, which takes no unit views', async ({ start }) => {
  const { blobStore } = await siteForTest(oneUnitSite())
  const { app, page, unit, dialog } = await start({
    site: olderSite(),
    settings: blobStore.settings,
    prepare: withClock,
  })
  const file = fileOf('shop.viz', vizFile(CORNER_SHOP, []))
  await dialog.open()
  // `force` is needed because the option is disabled; hovering over it brings up the reason.
  await dialog.option(UNIT).hover({ force: true })
  await dialog.box.getByText(en.t3850).waitFor()
  await dialog.cancel.click()

  await dialog.create(LOCAL, { file })
  await passTimeUntil(app, dialog.box.getByText(en.t3578))
  await dialog.ok.click()
  await localViews(page).link('u0site2.viz').waitFor()
  // The .viz file has to arrive byte for byte as it was picked.
  expect(unit.files.get('user/u0site2.viz')?.equals(file.buffer)).toBe(true)
  expect(unit.commands('force_reset')).toHaveLength(1)
})

test('a refused restart is shown, and the new local view is listed', async ({ start }) => {
  const { page, unit, dialog } = await start()
  // The file is written before the restart is asked for, so the view exists although the restart
  // is refused.
  unit.trouble({ returnCode: '1' }, { action: 'restart_app' })
  await dialog.create(LOCAL, { file: PICTURE })
  await dialog.box.getByText(en.t4870).waitFor()
  await dialog.ok.click()
  await localViews(page).link('u0site1.vz2').waitFor()
})
