/*
 * Drives the dialog that brings plans and views into the stored graphics, from a unit or from a
 * picked file, and checks the outcome in the bytes of the storage as well as on the screen. The
 * `start` fixture enters at the graphic list and clicks migrate, so its tests begin with the
 * dialog open, on the page objects that `screenOf` bundles. `storedViews` and `storedNames` unpack
 * the unit's file anew at each call, so they count on the write having ended or are polled.
 * Troubles and held commands have to be set on the simulated unit before the click that is to meet
 * them.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { projectFile } from '../../simulator/graphics/graphicFiles'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { siteForTest } from '../../simulator/siteForTest'
import { olderSite, oneUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { USERS } from '../../simulator/sites/users'
import type { RunningUnit } from '../../simulator/startSite'
import { deferred } from '../../testing/deferred'
import { holdBack } from '../../testing/openPage'
import { readZip } from '../../testing/readZip'
import { GRAPHIC_LIST, graphicList } from '../pages/graphicList'
import { graphicMigration } from '../pages/graphicMigration'
import { logIn } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { type App, test as base, type EnterOptions } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

/**
 * The names and their order in the supermarket's storage before a test imports anything; imports
 * are expected behind them.
 */
const STORED = ['Sales floor', 'Plant room']

const test = base.extend<{ start(options?: EnterOptions): Promise<ReturnType<typeof screenOf>> }>({
  start: ({ enterApp }, use) =>
    use(async (options) => {
      // The options come last in the spread, so a test that gives its own `site` replaces the
      // supermarket, while one that gives `prepare` alone keeps it.
      const app = await enterApp(GRAPHIC_LIST, { site: stillSupermarket(), ...options })
      const screen = screenOf(app)
      await screen.list.migrate.click()
      return screen
    }),
})

/**
 * `unit` is the first unit of the site; tests about the second one go through `app.site.units[1]`.
 */
function screenOf(app: App) {
  const { page, site } = app
  return { app, page, unit: site.units[0], dialog: graphicMigration(page), list: graphicList(page) }
}

function fileOf(unit: RunningUnit, path: string) {
  // `expect.unreachable` throws, so callers get the bytes without a check of their own, and a
  // missing file fails under its path.
  return unit.files.get(path) ?? expect.unreachable(`The unit has no ${path}`)
}

/**
 * Each entry of the zip has to be JSON, since `JSON.parse` throws on anything else and so fails
 * the test.
 */
function viewsIn(zip: Buffer) {
  return Object.values(readZip(zip)).map((entry) => JSON.parse(entry.toString()))
}

const storedViews = (unit: RunningUnit) => viewsIn(fileOf(unit, `user/${STORAGE_NAME}`))
const storedNames = (unit: RunningUnit) => storedViews(unit).map(({ name }) => name)

test('the plans of a newer unit are stored once, and the next login finds them', async ({
  start,
}) => {
  const { app, page, unit, dialog, list } = await start()
  const secondPlan = deferred()
  // Reading floor2.flp fails until `secondPlan` is resolved, so the dialog first shows one plan
  // that can be ticked and one that cannot.
  unit.trouble({ until: secondPlan.promise }, { attributes: { filename: 'html/floor2.flp' } })
  await dialog.fromUnit.click()
  await dialog.tick('floor1.flp').check()
  await dialog.tick(en.t57).uncheck()
  expect(await dialog.tick('floor2.flp').isDisabled()).toBe(true)
  expect(await dialog.tick(en.t3154).isDisabled()).toBe(true)
  // This OK ends in an alert and stores nothing; the count of finished writes further down covers
  // this click too.
  await dialog.ok.click()
  expect(await dialog.alert.innerText()).toBe(en.t3033)

  // The dialog stays open over the recovery: `check` waits until the box is enabled, so the plan
  // has to become available without a new start.
  secondPlan.resolve()
  await dialog.tick('floor2.flp').check()
  // The write is held back so that the second click of the double click, and then Escape, fall
  // into the time while it is under way.
  const letWrite = holdBack(unit, 'load_file')
  await dialog.ok.dblclick()
  await dialog.box.getByText(en.t3034).waitFor()
  await page.keyboard.press('Escape')
  // During the write there is no way out of the dialog: no close button, and Cancel is disabled.
  expect([await dialog.close.count(), await dialog.cancel.isDisabled()]).toEqual([0, true])
  letWrite()
  await dialog.finish.click()
  await list.link('floor2.flp').waitFor()

  // Counting only the commands whose `done` is '1' makes the check independent of how many
  // `load_file` commands one write takes.
  expect(unit.commands('load_file').filter((it) => it.attributes.done === '1')).toHaveLength(1)
  // Index 2 is the first imported plan, behind the two views of `STORED`.
  const { rules, _xml } = storedViews(unit)[2]
  for (const { name, display, styles, dataSource, mappings } of rules) {
    // A rule finds its shape through this identifier, so the same id has to occur in the drawing,
    // and the rule's name is built from it and the source id.
    const cellId = mappings.mappings[0].shapeIdentifier
    expect(_xml).toContain(`id="${cellId}"`)
    expect(name).toBe(`${cellId}_${dataSource.sourceId}`)
    // One display option was unticked in the dialog above, and exactly one flag is false here.
    expect(display).toEqual({ assetName: true, unit: true, parameterName: true, address: false })
    expect(styles).toEqual({ fontSize: '12', color: '#102a43', backgroundColor: '#ffffff' })
  }

  await mainLayout(page).logOut()
  await logIn(app, { address: unit.host })
  // Going to the list before the login has left its own route would cut the login short.
  await page.waitForURL(({ hash }) => !hash.includes('login'))
  await page.goto(`${app.url}#${GRAPHIC_LIST}`)
  // What this login writes is what it has read.
  await list.remove('Sales floor')
  // The removal is written after the click, hence the poll. Plant room's number of rules is left
  // open, while the two imported plans must still have their 7 and 5.
  await expect
    .poll(() => storedViews(unit).map(({ name, rules }) => `${name}: ${rules.length}`))
    .toEqual([expect.stringContaining('Plant room'), 'floor1.flp: 7', 'floor2.flp: 5'])
})

test('from the empty viewer, the plan of a G08 unit becomes its first view', async ({
  enterApp,
}) => {
  // This second site lends only its blob store and the settings that lead to it; the login goes to
  // the older site below.
  const { blobStore } = await siteForTest(oneUnitSite())
  const app = await enterApp('/graphic-viewer', {
    site: olderSite({ pieceSize: 900 }),
    settings: blobStore.settings,
    // The clock is installed before the login, so that the page's timers can be moved on while the
    // plan is awaited.
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, dialog } = screenOf(app)
  await page.getByRole('button', { name: en.t3027 }).click()
  await dialog.fromUnit.click()
  await passTimeUntil(app, dialog.box.locator('img'))
  // Nothing is ticked yet, so OK has to answer with an alert instead of an empty import.
  await dialog.ok.click()
  expect(await dialog.alert.innerText()).toBe(`${en.t3008}. ${en.t335}`)
  await dialog.tick(en.t3154).check()
  await dialog.ok.click()
  await dialog.finish.click()

  // If nothing was stored, `view` is undefined and the match below fails. Of the rules, only their
  // number is compared.
  const [view] = [...blobStore.blobs.values()].flatMap(viewsIn)
  expect(view).toMatchObject({ name: 'floor1.flp', rules: { length: 2 } })
  // The id comes from the stored blob, so the address proves that the viewer opened the very view
  // that was written.
  await page.waitForURL(`**/graphic-viewer/${view.id}`)
})

test('a zip brings projects, bare plans and exported views, also a second time', async ({
  start,
}) => {
  const { unit, dialog, list } = await start()
  const plan = fileOf(unit, 'user_html/floor1.flp')
  const [, plantRoom] = storedViews(unit)
  const exported = { 'a/view.json': JSON.stringify({ ...plantRoom, source: 'Cloud' }) }
  // The first zip has a project file that lists html/shop.flp alone, so the unlisted plan, whose
  // content is no plan at all, must be passed over. The second has no project file, and its plan
  // is taken as it lies there. Both carry the same exported view.
  const zips = [
    {
      'project.dpj': projectFile(['html/shop.flp']),
      'html/shop.flp': plan,
      'html/unlisted.flp': 'never unpacked',
      'b/view.json': JSON.stringify({ name: 'sitefp1.flp', xml: '', source: 'System Manager' }),
      ...exported,
    },
    { 'shop.flp': plan, ...exported },
  ]
  for (const zip of zips) {
    await dialog.importZip(zip)
    await dialog.tick(en.t3154).check()
    // Only the first zip has this entry, which is shown in the dialog but cannot be ticked.
    if ('b/view.json' in zip) expect(await dialog.tick('sitefp1.flp').isDisabled()).toBe(true)
    await dialog.displayOptions.waitFor()
    await dialog.ok.click()
    await dialog.finish.click()
    // Opens the dialog again for the next zip; after the last one it just stays open.
    await list.migrate.click()
  }

  const copy = `Plant room${en.t486}`
  // Plant room is already taken, so the exported view gets the suffix. The second import yields
  // the same name once more rather than a doubled suffix.
  expect(storedNames(unit)).toEqual([...STORED, 'html/shop.flp', copy, 'shop.flp', copy])
  const views = storedViews(unit).flatMap((view) => [view, ...view.subViews])
  // Six views plus one sub-view each for Plant room and its two copies make 9. A copy that kept an
  // id of its original, at either level, would make the set smaller.
  expect(new Set(views.map(({ id }) => id)).size).toBe(9)
  // The options are for the plans: a view that was exported shows what it showed.
  const display = plantRoom.rules.map((rule: { display: object }) => ({ display: rule.display }))
  // The last element is the sub-view of the second copy, so `at(-2)` is the copy itself. It is the
  // sixth view, which counted from 0 gives the sort index 5.
  expect(views.at(-2)).toMatchObject({ sortIndex: '5', rules: display })
})

test('the storage takes 15 views, and a refused write leaves it as it was', async ({ start }) => {
  const { page, unit, dialog, list } = await start()
  // Two views are stored already, so 14 more would make 16, one above the limit. Without Aisle 14
  // it is 13 + 2 = 15, which fits.
  const names = Array.from({ length: 14 }, (_, place) => `Aisle ${place + 1}`)
  await dialog.importZip(
    Object.fromEntries(names.map((name) => [`${name}.json`, JSON.stringify({ name, xml: '' })])),
  )
  await dialog.tick(en.t3154).check()
  // The button is disabled, so `force` skips Playwright's own checks to get at its tooltip.
  await dialog.ok.hover({ force: true })
  expect(await page.getByRole('tooltip').innerText()).toBe(en.t3571)
  expect(await dialog.ok.isDisabled()).toBe(true)

  await dialog.tick('Aisle 14').uncheck()
  unit.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file' })
  await dialog.ok.click()
  expect(await dialog.alert.innerText()).toBe(`${en.t4832} ${en.t2107}`)
  await dialog.cancel.click()
  await dialog.box.waitFor({ state: 'detached' })
  expect(storedNames(unit)).toEqual(STORED)

  // The next write does not bring them in after all.
  await list.remove('Sales floor')
  // A removal writes the storage again, so views left over in memory from the refused import would
  // turn up here.
  await expect.poll(() => storedNames(unit)).toEqual(['Plant room'])
})

test('a file that cannot be imported says why', async ({ start }) => {
  const { unit, dialog } = await start()
  await dialog.import.click()
  // Three refusals at three depths: the file's type, a .zip that is no archive, and a readable
  // archive whose only entry lies under __MACOSX.
  const refusals = [
    [() => dialog.pickFile('views.txt', Buffer.from('text')), `${en.t3191}. ${en.t5010}`],
    [() => dialog.pickFile('views.zip', Buffer.from('text')), en.t3633],
    [() => dialog.pickZip({ '__MACOSX/a.flp': 'shadow' }), en.t3777],
  ] as const
  // The messages differ, so waiting for the next one also shows that the one before has been
  // replaced.
  for (const [pick, message] of refusals) {
    await pick()
    await dialog.alert.getByText(message).waitFor()
    expect(await dialog.import.isDisabled()).toBe(true)
  }

  // A plan cut to 500 bytes can still be picked; it is refused on import, with its file name in
  // the message.
  await dialog.pickZip({ 'cut.flp': fileOf(unit, 'user_html/floor1.flp').subarray(0, 500) })
  await dialog.import.click()
  expect(await dialog.alert.innerText()).toBe(en.t4830.replace('{{filename}}', 'cut.flp'))
})

test('a unit that goes away gives the error screen, and a lost session the login', async ({
  start,
}) => {
  const { page, unit, dialog, list } = await start()
  // The failure is met four times in a row, and the unit must have been sent no write when the
  // alert is up.
  unit.trouble('http-500', { attributes: { filename: 'html/floor2.flp' }, times: 4 })
  await dialog.fromUnit.click()
  expect(await dialog.alert.innerText()).toBe(en.t3198)
  expect(unit.commands('load_file')).toEqual([])
  await dialog.cancel.click()

  await list.migrate.click()
  // An invalid session is not shown as an alert in the dialog: it leads to the login, and the
  // dialog must not stay open over it.
  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_dpj_file' })
  await dialog.fromUnit.click()
  await page.waitForURL(/login/)
  expect(await dialog.box.count()).toBe(0)
})

test.for(['at login', 'since'])(
  'a plan is not stored without the points of a unit that is away %s',
  async (when, { start }) => {
    // The trouble has no end, so no repeated request can get through and hide it.
    const leave = ({ site }: App) => site.units[1]?.trouble('http-500', { times: Infinity })
    // For 'since' nothing is prepared: the login still finds both units well, and the second one
    // goes away afterwards.
    const { app, unit, dialog } = await start({ prepare: when === 'at login' ? leave : undefined })
    leave(app)
    await dialog.importZip({ 'both.flp': fileOf(unit, 'graphics/sitefp1.flp') })
    // The number counts from 0, so "Unit 1" is `units[1]`.
    expect(await dialog.alert.innerText()).toMatch(new RegExp(`^Unit 1: .+: ${en.t3198}$`))
  },
)

test.for(['at login', 'since'])(
  'a plan with points of a unit that refuses the user %s is left to somebody with access',
  async (when, { start }) => {
    // The site is made here and not left to `start`, because its users have to be changed before
    // the login.
    const site = stillSupermarket()
    if (when === 'at login' && site.units[1]) site.units[1].users = [USERS.manager]
    const { app, unit, dialog } = await start({ site })
    const refusal = { error: XmlErrorCode.FAILED_AUTHORIZATION }
    // Here the second unit takes part in the login and refuses the requests that come later.
    if (when === 'since') app.site.units[1]?.trouble(refusal, { times: Infinity })
    await dialog.importZip({ 'both.flp': fileOf(unit, 'graphics/sitefp1.flp') })
    // The text differs from that of a unit that is away, so the two causes must be told apart.
    expect(await dialog.alert.innerText()).toMatch(new RegExp(`^Unit 1: .+: ${en.t4692}$`))
  },
)

test('the unit is offered only when it has plans, and a failed look-up is not "none"', async ({
  start,
}) => {
  const { app, dialog } = await start({
    site: oneUnitSite(),
    async prepare({ page, site }) {
      await page.clock.install()
      site.units[0].trouble('http-500', { action: 'read_directory', times: Infinity })
    },
  })
  // As long as the look-up fails, the dialog shows this text; the one for a unit without plans may
  // come only after the unit has recovered and answered.
  await dialog.box.getByText(en.t4831).waitFor()
  app.site.units[0].recover()
  await passTimeUntil(app, dialog.box.getByText(en.t3294))
  expect(await dialog.fromUnit.isDisabled()).toBe(true)
})
