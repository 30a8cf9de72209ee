/*
 * Drives the refrigeration layout wizard against a simulated unit and compares what the unit holds
 * afterwards with what the screen showed. The start fixture enters the app with a given site and
 * hands over the page objects, the first unit and a reader for its layout, with the wizard on its
 * second step. From there a test goes on through packs and circuits to the suction groups, where
 * Next sends the layout. Some tests change the unit's record after the wizard has read it, so the
 * order of change, refresh and Next matters.
 */
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import type { SiteRecord } from '../../simulator/records'
import { withUnits } from '../../simulator/sites/shorthand'
import { emptySite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { equipmentList } from '../pages/equipment'
import { circuitsStep, packsStep, suctionGroupsStep } from '../pages/layoutSteps'
import { layoutWizard, QUICK_SETUP } from '../pages/wizards'
import { type App, test as base } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const AT_ONCE = { durations: { scan: 0, verify: 0, configure: 0 } }
const CONTROLLER = 'RZ-CC75-020x 990Q0403'

function smallPlant(): SiteRecord {
  // Milk top is a section that shares node 11 with Milk, and the wizard must not take that for a
  // clash.
  const milk = [
    { name: 'Milk', node: 11 },
    { name: 'Milk top', node: 11, isSection: true, offline: true },
  ]
  // rack('C', ...) gives Rack C with the single group Suction CA, the names that the tests look
  // for.
  const rack = (name: string, ...cases: { name: string; node: number }[]) => ({
    name: `Rack ${name}`,
    suctionGroups: [{ name: `Suction ${name}A`, cases }],
  })
  return emptySite({
    ...AT_ONCE,
    racks: [
      rack('A', ...milk, { name: 'Meat', node: 12 }),
      rack('B', { name: 'Ice', node: 13 }),
      rack('C', { name: 'Fish', node: 14 }, { name: 'Cheese', node: 15 }),
    ],
  })
}

function partsOf(app: App) {
  const { page, site } = app
  const [unit] = site.units
  return {
    ...{ app, page, unit },
    wizard: layoutWizard(app),
    packs: packsStep(page),
    circuits: circuitsStep(page),
    groups: suctionGroupsStep(page),
    /** What the unit has now, a line for each pack, group, case and section. */
    layout: () =>
      unit
        .scan()
        .filter(({ rk }) => rk !== '0')
        .map(({ type, name, addr, dim3 }) => {
          // A suction group has depth 1. Otherwise dim3 decides: '0' gives 0 + 0 for a pack, '1'
          // gives 1 + 1 = 2 for a case, and '2' gives 2 + 1 = 3 for a section. At two blanks a
          // level, Milk top has six blanks before its name.
          const depth = type?.includes('suct')
            ? 1
            : Math.min(Number(dim3), 2) + Number(dim3 !== '0')
          return `${'  '.repeat(depth)}${name}${addr ? ` @${addr}` : ''}`
        }),
  }
}

const test = base.extend<{ start: (site: SiteRecord) => Promise<ReturnType<typeof partsOf>> }>({
  /** Ends on the discovery step. */
  start: ({ enterApp }, use) =>
    use(async (site) => {
      const app = await enterApp(QUICK_SETUP, { site, prepare: ({ page }) => page.clock.install() })
      const parts = partsOf(app)
      await parts.wizard.open()
      await parts.wizard.goOn()
      return parts
    }),
})

describe('what is sent is what the screen showed', () => {
  test.for([
    ['a supermarket', withUnits(stillSupermarket(), AT_ONCE)],
    ['a plant with sections', smallPlant()],
  ] as const)('an unchanged round trip leaves %s as it was', async ([, site], { start }) => {
    const { wizard, unit, circuits, groups, page } = await start(site)
    const before = unit.scan()
    // Goes from the discovery past the packs to the circuits; one more goOn reaches the suction
    // groups.
    await wizard.goOn(2)
    // Tabbing past the sections of one controller must not find their address taken.
    await circuits.rows.getByRole('textbox').first().focus()
    for (let stop = 0; stop < 12; stop++) await page.keyboard.press('Tab')
    await wizard.goOn()
    await groups.nodeNames.first().waitFor()
    await wizard.finish()

    // Equal scans alone would also pass if nothing had been sent, so the single command is checked
    // too.
    expect(unit.commands('configure_devices')).toHaveLength(1)
    expect(unit.scan()).toEqual(before)
  })

  test('without the offline devices, the running cases of an offline rack stay', async ({
    start,
  }) => {
    const { page, unit, wizard, groups } = await start(smallPlant())
    // The wizard has already read the unit, so these changes reach the screen only with the
    // refresh below. The scan to compare with is taken after them, while Fish and Cheese still run
    // in the offline Rack C.
    unit.device('Milk top').offline = false
    unit.device('Rack C').offline = true
    const before = unit.scan()
    await wizard.refreshButton.click()
    await page.getByText(en.t3346).waitFor()
    await wizard.offlineBox.click()
    await wizard.goOn(3)
    await groups.nodeNames.first().waitFor()
    await wizard.finish()
    expect(unit.scan()).toEqual(before)
  })

  test('rescan, a new pack, and cases assigned, moved and stacked', async ({ start }) => {
    const { app, page, wizard, packs, circuits, groups, layout } = await start(
      withUnits(stillSupermarket(), AT_ONCE),
    )
    await wizard.rescan()
    await wizard.goOn()
    await packs.typeName('RZ-PC55-012x 100', 'Roof')
    // Next is held back here because the found pack has no suction group yet. With two groups, the
    // following goOn reaches the circuits.
    await wizard.goOn()
    await page.getByText(en.t3363).waitFor()
    await packs.setGroupCount('Roof', 2)
    await wizard.goOn()

    await circuits.add.click()
    await circuits.row('Fresh meat 1 2').waitFor()

    // One name is left by scrolling its row out of the page, the other by Next.
    await circuits.typeName('RZ-CC55-011x 101', 'Salads')
    await circuits.shown('Fresh meat 1')
    await circuits.typeName('RZ-CC55-011x 102', 'Salads top')
    await wizard.goOn()

    await groups.toggle('Roof')
    // A tick puts a case into the node selected in the tree, so the selection has to come first.
    await groups.select('Suction group LT')
    await groups.tick('Salads')
    // Phones add a blank behind a suggested word.
    await groups.search.fill('pOULTRY ')
    // Poultry already belongs to a group of another rack, so the tick asks first and names both
    // places. Cancel must leave the box empty; the second tick moves the case.
    await groups.tick('Poultry')
    expect(await wizard.question.box.innerText()).toMatch(
      /Roof->Suction group LT[\s\S]*Rack A chilled->Suction A1 meat/,
    )
    await wizard.question.cancel.click()
    expect(await groups.box('Poultry').isChecked()).toBe(false)
    await groups.tick('Poultry')
    await wizard.question.ok.click()
    await groups.search.fill('salads')

    await groups.toggle('Suction group LT')
    // With a case selected instead of a group, a tick makes a section of it, which stays locked
    // until allowSections is clicked.
    await groups.select('Salads')
    expect(await groups.box('Salads top').isDisabled()).toBe(true)
    await groups.allowSections.click()
    await groups.tick('Salads top')
    // Even with sections allowed, the selected case must not become a section of itself.
    expect(await groups.box('Salads').isDisabled()).toBe(true)
    // The three are Salads, Salads top and Poultry: a section counts like a case, and the two
    // groups do not count.
    expect(await groups.node('Roof').getByTestId('badge').innerText()).toBe('3')
    await wizard.finish()

    expect(layout().slice(-6)).toEqual([
      'Roof @100',
      '  Suction group MT @100',
      '  Suction group LT @100',
      '    Salads @101',
      '      Salads top @102',
      expect.stringMatching(/^ {4}Poultry @/),
    ])

    await wizard.open()
    await wizard.goOn(4)
    // Opens the tree from the outside in, since a node comes into view only when its parent is
    // open.
    await groups.toggle('Roof', 'Suction group LT', 'Salads')
    await groups.select('Salads top')
    await page.keyboard.press('Escape')
    await wizard.question.ok.click()
    await wizard.box.waitFor({ state: 'detached' })
    await page.goto(`${app.url}#/equipment`)
    await equipmentList(page).search.fill('Salads')
    await equipmentList(page).treeRow('Salads').waitFor()
  })

  test('a layout from nothing, whose I/O circuit then stays in its place', async ({ start }) => {
    const { page, wizard, packs, circuits, groups, layout } = await start(emptySite(AT_ONCE))
    await wizard.goOn()
    await page.getByText(en.t3365).waitFor()
    await packs.add.click()
    await packs.setGroupCount(en.t135, 0)
    await page.getByText(en.t3363).waitFor()
    await packs.setGroupCount(en.t135, 4)
    // The last two of the four groups go, which leaves AA and AB to be named below.
    await packs.setGroupCount(en.t135, 2)
    await packs.warning.getByRole('button', { name: en.t44 }).click()
    await packs.toggle(en.t135)
    // An emptied name does not stick: the layout below still has 'Suction group AA'.
    await packs.typeName('Suction group AA', '')
    await packs.typeName('Suction group AB', 'Frozen')
    await wizard.goOn()
    await circuits.add.click()
    await wizard.goOn()
    await groups.toggle(en.t135)
    await groups.select('Suction group AA')
    await groups.tick(en.t481)
    await wizard.finish()
    expect(layout()).toEqual([en.t135, '  Suction group AA', '    Circuit', '  Frozen'])

    await wizard.open()
    await wizard.goOn(4)
    await groups.toggle(en.t135)
    await groups.select('Frozen')
    // Saying ok to the question does not move this circuit: a notice follows, and the box under
    // Frozen stays empty.
    await groups.tick(en.t481)
    await wizard.question.ok.click()
    await page.getByText(en.t225).waitFor()
    expect(await groups.box(en.t481).isChecked()).toBe(false)

    // In the closed tree, a click only shows where the case is.
    await groups.toggle(en.t135)
    await groups.tick(en.t481)
    await groups.node(en.t481).waitFor()
    await groups.select('Suction group AA')
    // The circuit is already in this group, so the click asks to take it out, and the box must
    // stay checked.
    await groups.tick(en.t481)
    expect(await groups.box(en.t481).isChecked()).toBe(true)
  })

  test('the tree follows the way back to the packs, also after a failed Finish', async ({
    start,
  }) => {
    const { page, unit, wizard, packs, circuits, groups, layout } = await start(smallPlant())
    await wizard.goOn(3)
    await groups.toggle('Rack C')
    await groups.select('Suction CA')
    await groups.tick('Meat')
    await wizard.question.ok.click()
    // Fish is already in the selected group, so this tick takes it out, and no question comes up
    // as it did for Meat.
    await groups.tick('Fish')

    unit.record.configurationFails = { error2: 3, error_msg: 'No answer from node 5' }
    await wizard.next.click()
    await page.getByText('No answer from node 5').waitFor()
    // Lifted only once the failure has been seen, so that the Finish at the end can succeed with
    // the edits made before and after it.
    unit.record.configurationFails = undefined
    await wizard.finishDialog.waitFor({ state: 'detached' })

    await wizard.back.click()
    await circuits.typeName('Cheese', 'Cheddar')
    await wizard.back.click()
    await packs.toggle('Rack A')
    await packs.typeName('Suction AA', 'Dairy')
    await packs.setGroupCount('Rack C', 2)
    await packs.remove('Rack B')
    await wizard.goOn(2)
    await groups.node('Rack C').waitFor()
    await wizard.finish()

    // Meat follows Cheddar despite its lower address, since it was moved in last. Ice has gone
    // with Rack B.
    expect(layout()).toEqual([
      'Rack A',
      '  Dairy',
      '    Milk @11',
      '      Milk top @11',
      'Rack C',
      '  Suction CA',
      '    Cheddar @15',
      '    Meat @12',
      '  Suction CB',
    ])
  })

  test('what somebody else has finished meanwhile is not undone unasked', async ({ start }) => {
    const { app, unit, wizard, circuits, layout } = await start(smallPlant())
    await wizard.goOn(2)
    await circuits.typeName('Meat', 'Beef')
    await wizard.goOn()

    unit.device('Ice').name = 'Sorbet'
    await wizard.next.click()
    await wizard.question.box.getByText(en.t5232).waitFor()
    await wizard.question.cancel.click()
    await wizard.question.box.waitFor({ state: 'detached' })
    expect(unit.commands('configure_devices')).toEqual([])

    // The cancelled question comes up again. After ok the wizard's layout wins, and Sorbet is Ice
    // once more.
    await wizard.next.click()
    await wizard.question.ok.click()
    await passTimeUntil(app, wizard.done)
    expect(layout()).toEqual(expect.arrayContaining(['    Beef @12', '    Ice @13']))
  })

  test('an address that is too high or taken is refused, and unset', async ({ start }) => {
    const { page, wizard, packs, circuits, groups, layout } = await start(smallPlant())
    await wizard.goOn()
    await packs.add.click()
    // Choosing the model also renames the new pack, so from here its row is looked up as 'Generic
    // pack 4'.
    await packs.chooseModel('Rack D', 'RZ-PC55-012x 990Q0121')
    const pack = 'Generic pack 4'
    await packs.typeAddress(pack, '300')
    await wizard.next.click()
    await page.getByText('between 0 and 250').waitFor()
    expect(await packs.address(pack).inputValue()).toBe('0')
    await packs.typeAddress(pack, '40')
    await wizard.goOn()

    await (await circuits.askForCopies('Meat', 2)).click()
    await circuits.chooseModel('Meat 4', CONTROLLER)
    // The new pack has 40, and '012' counts as 12, the address of Meat. Enter and Tab are two ways
    // to leave the field, and both must put it back to 0.
    for (const [taken, key] of [
      ['40', 'Enter'],
      ['012', 'Tab'],
    ] as const) {
      await circuits.typeAddress('Meat 4', taken)
      await page.keyboard.press(key)
      expect(await circuits.address('Meat 4').inputValue()).toBe('0')
    }
    await page.getByText(en.t517).waitFor()
    await circuits.address('Meat 4').focus()
    // The x is dropped, so these keys give 41, as the layout below shows.
    await page.keyboard.type('4x1')
    await circuits.remove('Meat 3')
    await wizard.goOn()
    await groups.toggle(pack)
    await groups.select('Suction group MT')
    await groups.tick('Meat 4')
    await wizard.finish()

    expect(layout().slice(-3)).toEqual([`${pack} @40`, '  Suction group MT @40', '    Meat 4 @41'])
  })
})

test('a held Enter goes on one step, and so sends nothing', async ({ start }) => {
  const { page, unit, wizard, circuits, groups } = await start(smallPlant())
  await wizard.goOn(2)
  await circuits.row('Meat').waitFor()
  await page.keyboard.down('Enter')
  await groups.node('Rack A').waitFor()
  // A second down without an up in between is the repeat of a held key. By now the last step is
  // open, where a fresh Enter could send the layout.
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')

  await wizard.back.click()
  await circuits.row('Meat').waitFor()
  expect(unit.commands('configure_devices')).toEqual([])
})

test.for([
  ['fails', 'http-500'],
  ['has no entries', { reply: '<resp error="0"><dt/></resp>' }],
] as const)(
  'a model list that %s is said so, and read again',
  async ([, trouble], { start, allowErrors }) => {
    allowErrors(/500/)
    const { page, unit, wizard, packs } = await start(smallPlant())
    // Only one read goes wrong, so the retry gets a real list. The reply in the second case
    // reports no error and yet holds no models.
    unit.trouble(trouble, { action: 'read_device_type_rack', times: 1 })
    await wizard.goOn()
    await page.getByText(en.t3364).first().waitFor()
    await wizard.retry.click()
    await packs.row('Rack C').waitFor()
  },
)
