/*
 * Draws configuration rows in a real browser page and checks what they show and what they hand to
 * `onSave`. `showRows` puts the items inside the providers that a row needs and returns a spy for
 * the writes, a reader of the written changes, and `poll`, which draws the same tree again with
 * copied records as a new reading would. A test usually opens an editor, polls in the middle of
 * the edit, and then looks at the text or at the spy. The router's path and the `list` fields are
 * inputs too, because some rows act differently by page or menu.
 */
import type { ComponentProps } from 'react'
import { MemoryRouter } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { sessionStore } from '@/lib/stores'
import en from '@/runtime/messages/en.json'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { UnitsDispatchContext, UnitsStateContext } from '@/runtime/site/UnitProvider'
import type { ReadList } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { LoadState } from '@/unit/site/unitsState'
import { ConfigurationProvider } from '../state/ConfigurationProvider'
import { ConfigurationListItem } from './ConfigurationListItem'
import { itemByTabRenderers } from './itemRenderers'
import type { ItemRenderer, SaveListItem } from './rowTypes'

const USER = { user: 'Supervisor', password: 'secret', authtype: '4194303' }
const UNIT: UnitRecord = { unit_addr: '0' }
const SITE = {
  ...{ loadState: LoadState.DONE, units: [UNIT] },
  ...{ failedNetworks: [], unauthorizedNetworks: [] },
}

/**
 * Spread into most rows below, so that a test states only the fields that its case turns on.
 */
const VALUE = { eda: '1', ef: '0', type: '0' }
const NAME = { ...VALUE, li: '0', name: 'Name', token: '0|{Name}', value: 'Dairy' }
/**
 * The place in the array serves as the data value, so 'Off' is '0' and 'On' is '1', and `iVal:
 * '1'` makes 'On' the stored choice.
 */
const MODE = {
  ...{ ...VALUE, li: '1', name: 'Mode', token: '4|{Mode}', value: 'On', iVal: '1' },
  listdata: ['Off', 'On'].map((_, place) => ({ _, datavalue: String(place) })),
}

// The store is shared by the whole module, so whatever one test leaves in it would reach the next.
afterEach(() => sessionStore.clear())

/**
 * A test gives only the `list` fields that matter to it; `showRows` fills in the unit, the menu
 * and the items.
 */
type Props = Partial<Omit<ComponentProps<typeof ConfigurationListItem>, 'list'>> & {
  path?: string
  list?: Partial<ReadList>
}

/** As a wizard draws them: with no list, and no provider of the configuration page but one. */
async function showRows(items: ConfigurationItem[], firstProps: Props = {}) {
  // Resolves at once, so a write succeeds unless the editor itself fails before it gets here.
  const onSave = vi.fn<SaveListItem>(async () => {})
  // Every draw makes new `list` objects and a new `onSave` arrow, so a row that relied on their
  // identity would be drawn again and fail the first test. The router reads `initialEntries` only
  // when it mounts, so a path has to be given to `showRows`, not to `poll`.
  const draw = (items: ConfigurationItem[], { path = '/', list, ...props }: Props) => (
    <MemoryRouter initialEntries={[path]}>
      <ThemeProvider theme={defaultTheme}>
        <AppStateProvider>
          <AuthProvider user={USER}>
            <UnitsDispatchContext value={() => {}}>
              <UnitsStateContext value={SITE}>
                <ConfigurationProvider>
                  {items.map((item, position) => (
                    <ConfigurationListItem
                      key={position}
                      htmlId={`row-${position}`}
                      item={item}
                      list={{ unit: UNIT, menuId: '20081-0', items, ...list }}
                      isEditable
                      isAuthorized
                      onSave={(...args) => onSave(...args)}
                      {...props}
                    />
                  ))}
                </ConfigurationProvider>
              </UnitsStateContext>
            </UnitsDispatchContext>
          </AuthProvider>
        </AppStateProvider>
      </ThemeProvider>
    </MemoryRouter>
  )
  const { rerender } = await render(draw(items, firstProps))
  return {
    onSave,
    // The second argument of a save is the change, whose `ival` is what most tests compare.
    changes: () => onSave.mock.calls.map(([, change]) => change),
    // The clone has equal content but new identity. Props given here hold for this one draw: the
    // next poll falls back to `firstProps`, and a `list` replaces the first one whole instead of
    // being merged with it.
    poll: (next: ConfigurationItem[], props?: Props) =>
      rerender(draw(structuredClone(next), { ...firstProps, ...props })),
  }
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * The menu is drawn into the document's body, outside the row, so the option is looked up on the
 * page.
 */
async function choose(option: string) {
  await page.getByTestId('configuration-select').click()
  await page.getByRole('option', { name: option }).click()
}

test('a poll draws only the rows that it has changed', async () => {
  const itemRenderer = vi.fn<ItemRenderer>((_, content) => content)
  const { poll } = await showRows([NAME, MODE], { itemRenderer })
  // The first drawing calls the renderer for both rows; only calls caused by the polls may count.
  itemRenderer.mockClear()

  // `isUpdating` is passed on only to a row with a note, so for these two rows nothing that is
  // compared has changed.
  await poll([NAME, MODE], { isUpdating: true })
  await poll([{ ...NAME, value: 'Cheese' }, MODE])
  // A set, because one change may draw its row more than once. Any call for 'On' or 'Dairy' would
  // add a second member.
  expect(new Set(itemRenderer.mock.calls.map(([item]) => item.value))).toEqual(new Set(['Cheese']))
})

// Each of these fields is part of the row's key, so changing one mounts a new row and drops the
// text that was typed. Otherwise the text could be saved to another device or page.
test.for<Partial<ReadList>>([
  { unit: { unit_addr: '1' } as UnitRecord },
  { device: { arg1: '2' } },
  { menuId: '20081-1' },
  { group: '1' },
  { page: '1' },
  { arg1Override: '2' },
])('an edit outlasts a new reading of its device, but not a change to %o', async (change) => {
  const device = { arg1: '1', value: '3.0' }
  const { poll } = await showRows([NAME], { list: { device } })
  await button('Name').click()
  await userEvent.keyboard('!')

  // Only the device's reading moves, from 3.0 to 3.1. The key must leave that out, or every new
  // reading would end the edit.
  await poll([NAME], { list: { device: { ...device, value: '3.1' } } })
  await expect.element(page.getByRole('textbox')).toHaveValue('Dairy!')
  await poll([NAME], { list: { device, ...change } })
  // A button instead of a text box means that the editor is closed again, and 'Dairy' without the
  // mark means that the typed text is gone.
  await expect.element(button('Name')).toHaveTextContent(/^Dairy$/)
})

test('rows that are locked in the middle of an edit ask nothing, and let it go on', async () => {
  const { poll } = await showRows([NAME])
  await button('Name').click()
  // Leaves the caret between 'Dairy' and '!', a place that neither a fresh focus at the end nor a
  // selection of the whole text would give.
  await userEvent.keyboard('!{ArrowLeft}')

  await poll([NAME], { isStale: true })
  // A stale row is inert, and the browser takes the focus away from inert content, though not
  // necessarily at once.
  await expect.poll(() => document.activeElement).toBe(document.body)
  await poll([NAME])
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await userEvent.keyboard('?')
  // The '?' lands before the '!', so the caret came back to its old place along with the focus.
  await expect.element(page.getByRole('textbox')).toHaveValue('Dairy?!')
})

test('a tab that is not editable shows values, and disables its actions', async () => {
  const action = { eda: '0', ef: '5', name: 'Reset' }
  await showRows([NAME, MODE, action], { isEditable: false })
  await expect.element(page.getByTitle('Dairy')).toBeVisible()
  // Disabled buttons may remain, as for the action, but nothing may take input.
  expect(document.querySelector('input, button:enabled')).toBeNull()
})

// 'On' is stored. In a list, choosing what is shown already writes nothing; in the calculations
// the same choice is written again; a wizard shows the first option, 'Off', so there 'On' is a
// real change.
test.for([
  { where: 'a list', props: {}, shown: 'On', written: [] },
  {
    where: 'the calculations',
    props: { list: { menuId: '20081-5' } },
    shown: 'On',
    written: ['1'],
  },
  { where: 'a wizard', props: { isWizards: true }, shown: 'Off', written: ['1'] },
])('in $where a select shows $shown, and "On" writes $written', async ({ props, ...expected }) => {
  const { changes } = await showRows([MODE], props)
  await expect.element(page.getByTestId('configuration-select')).toHaveTextContent(expected.shown)
  await choose('On')
  expect(changes().map(({ ival }) => ival)).toEqual(expected.written)
})

// Both sets of keys make a change that gets written: Home moves the select from 'On' to 'Off', and
// the text gets a '!' at its end.
test.for([
  {
    item: MODE,
    open: () => page.getByTestId('configuration-select').click(),
    keys: '{Home}{Enter}',
  },
  { item: NAME, open: () => button('Name').click(), keys: '!{Enter}' },
])('a screen reader is told that $item.name is saved', async ({ item, open, keys }) => {
  const { onSave } = await showRows([item])
  await open()
  // Some tell only of what changes in an element that they know already.
  const region = page.elementLocator(page.getByRole('status').element())
  // The status region was found before this, so it has to be in the page while there is nothing to
  // tell yet.
  await userEvent.keyboard(keys)
  await expect.element(region.getByRole('img', { name: en.t4222 })).toBeVisible()
  expect(onSave).toHaveBeenCalledOnce()
})

test('a duration panel that is applied untouched does not undo what a poll has brought', async () => {
  const delay = { ...VALUE, name: 'Delay', token: '10|', type: '256', tf: '1', value: '+00:30' }
  const { poll, changes } = await showRows([delay])
  await button('Delay').click()
  // The panel is open on 00:30 when the reading of 00:45 arrives.
  await poll([{ ...delay, value: '+00:45' }])
  await button(en.t3278).click()
  await expect.element(button('Delay')).toHaveFocus()

  await button('Delay').click()
  await page.getByRole('textbox', { name: 'Hours' }).fill('2')
  await userEvent.keyboard('{Enter}')
  // The 2 hours are typed and the 45 minutes come from the poll; the old reading would have given
  // '0230'. A write by the untouched panel would stand before this entry.
  expect(changes().map(({ ival }) => ival)).toEqual(['0245'])
})

test('a plain address that belongs to no point is not written', async () => {
  // Without `s_a: '0'` the row gets the editor for plain addresses, and as the only row of its
  // list it has no point to be found under.
  const { onSave } = await showRows([{ ...VALUE, name: 'Node', token: '8|', value: '7' }])
  await button('Node').click()
  await userEvent.keyboard('1{Enter}')
  await expect.element(page.getByRole('img', { name: en.t4223 })).toBeVisible()
  expect(onSave).not.toHaveBeenCalled()
})

// The heading gets no remove button, the JSON file a disabled one, and the last file one that
// works, hence two buttons for three rows.
test('a file is removed after a question; the heading and a JSON file are not', async () => {
  const files = [
    { li: '0', name: 'Files', value: 'Size' },
    { li: '1', name: ' settings.json (old)', value: '1 KB' },
    { li: '2', name: 'settings.cfz', value: '9 KB' },
  ].map((file) => ({ ...file, eda: '0', ef: '100080' }))
  const { onSave, poll } = await showRows(files, { path: '/files/devicefiles' })
  const remove = button(en.t487)

  expect(page.getByText('Files').element().textContent).toBe('Files   Size')
  expect(remove.elements()).toHaveLength(2)
  await expect.element(remove.first()).toBeDisabled()
  // The button is disabled, so the hover is forced past the check for that; the tooltip has to
  // tell the reason all the same.
  await remove.first().hover({ force: true })
  await expect.element(page.getByRole('tooltip')).toHaveTextContent(en.t3326)

  await remove.last().click()
  expect(onSave).not.toHaveBeenCalled()
  await button(en.t44).click()
  // The last `{}` matches any object and stands for the list, which every save receives as its
  // third argument.
  expect(onSave.mock.calls).toMatchObject([[files[2], { value: '9 KB', ival: '1', fval: '' }, {}]])

  // The question was about the file that has gone, not the one in its place.
  await remove.last().click()
  // The new name changes the key of a file's row, since files are told apart by name, so the row
  // with the open question is replaced.
  await poll(files.map((file) => ({ ...file, name: file.name.replace('.cfz', '.bak') })))
  await expect.element(button(en.t44)).not.toBeInTheDocument()
})

// With `online: 0`, '100200' is barred on the equipment page but runs on the configuration page,
// while '100020' runs on both counts of the first path that it is tried on.
test.for([
  { path: '/equipment/1', online: 0, ef: '100200', outcome: 'is barred' },
  { path: '/equipment/1', online: 1, ef: '100200', outcome: 'runs' },
  { path: '/equipment/1', online: 0, ef: '100020', outcome: 'runs' },
  { path: '/configuration/20091-8', online: 0, ef: '100200', outcome: 'runs' },
  { path: '/configuration/20091-2/20085-3', online: 1, ef: '100020', outcome: 'asks' },
])('on $path with online $online, action $ef $outcome', async ({ path, outcome, ...fields }) => {
  const { onSave } = await showRows([{ ...fields, li: '1', eda: '0', name: 'Go' }], { path })
  // Forced, so that a barred action is really clicked and not just waited for.
  await button('Go').click({ force: true })
  const seen = {
    'is barred': page.getByText(en.t3775).elements().length,
    asks: page.getByText(en.t186).elements().length,
    runs: onSave.mock.calls.length,
  }
  // The computed key replaces one of the zeros, so the expected outcome must happen once and the
  // other two not at all.
  expect(seen).toEqual({ 'is barred': 0, asks: 0, runs: 0, [outcome]: 1 })
})

test('a note tells whether the device is online, and leaves no star in the label', async () => {
  const noted = { ...NAME, name: '*Name', old: '1' }
  await showRows([
    { ...noted, online: 1 },
    { ...noted, online: 0 },
    { ...noted, old: '0' },
  ])
  // Three rows but two icons: the row with `old: '0'` has no note, and the other two differ only
  // in `online`.
  const notes = page.getByRole('img').elements()
  expect(notes.map(({ ariaLabel }) => ariaLabel)).toEqual([en.t3214, en.t3298])
  expect(button('Name').elements()).toHaveLength(3)
})

test('a count of nodes stands in columns', async () => {
  // The leading and doubled spaces must not produce empty columns.
  const count = { eda: '0', ef: '0', name: 'Meters', token: '0|{Node_Type}', value: ' 12  3 0' }
  await showRows([count], { itemRenderer: itemByTabRenderers['20079-0'] })
  const { children } = page.getByTestId('unitConfiguration-nodeOverview-label').element()
  expect([...children].map(({ textContent }) => textContent)).toEqual(['Meters', '12', '3', '0'])
})

test('the browse button hands a settings file to the wizard', async () => {
  const item = { ...NAME, name: 'File', pnum: '4333' }
  const handleBrowse = vi.fn()
  await showRows([item], { isCopyControllerSelected: true, isCopyWizard: true, handleBrowse })
  await expect.element(button('File')).toHaveTextContent(en.t834)

  const input = document.querySelector('input[accept=".cfz"]') as HTMLInputElement
  await userEvent.upload(input, new File(['settings'], 'case.cfz'))
  // Only the file's name is compared, together with the item that tells the wizard which row the
  // file is for.
  expect(handleBrowse.mock.calls).toMatchObject([[{ name: 'case.cfz' }, item]])
})

test('a clock, check list or permissions row that cannot be understood is a text', async () => {
  const rows = [{ token: '13|' }, { token: '11|' }, { s_t: '100', iVal: '3' }]
  await showRows(rows.map((row) => ({ ...VALUE, ...row, value: 'n/a' })))
  expect(page.getByTitle('n/a').elements()).toHaveLength(3)
  // These kinds have editors of their own, but with 'n/a' as the value each falls back to plain
  // text with nothing to press.
  expect(document.querySelector('button')).toBeNull()
})

/**
 * The name and the address of one point. `s_a: '0'` sends the address to the full editor instead
 * of the plain one.
 */
const POINT = [
  { ...NAME, pnum: '4553' },
  {
    ...{ ...VALUE, li: '1', name: 'Bd-Pt', token: '8|', s_a: '0', pnum: '4703' },
    ...{ iotype: '20', node: '120', mod: '1', point: '1', listdata: [{ _: 'Mean', node: '1' }] },
  },
]

test("a point's untouched address is neither judged nor written, whatever a poll brings", async () => {
  const { onSave, poll } = await showRows(POINT)
  await button('Bd-Pt').click()
  // Changes the address while the dialog is open, so its fields no longer equal the latest record.
  await poll(POINT.map((row) => ({ ...row, point: '2' })))
  await page.getByRole('textbox', { name: en.t76 }).fill('Cheese')
  await button(en.t266).click()
  // A single save, for the name's row: the address was not touched, so its difference from the
  // poll is not taken for an edit.
  expect(onSave.mock.calls).toMatchObject([[{ pnum: '4553' }, { ival: 'Cheese' }, {}]])
})

test("on a device's page a calculation warns of the move, and a sub-view does not open", async () => {
  const linked = { li: '2', name: 'Input', value: 'Scaled', ef: '0', lta: '20086' }
  await showRows([...POINT, linked], { path: '/equipment/1' })
  expect(page.getByText(en.t3000).elements()).toEqual([])

  await button('Bd-Pt').click()
  await page.getByText('RZ-CM').click()
  await page.getByRole('option', { name: en.t477 }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent(en.t3863)
})

test('a full address that belongs to no point cannot be saved', async () => {
  // With another `pnum` the row is no longer the address of a point. Unlike a plain address, which
  // fails on writing, the dialog refuses before anything can be sent.
  await showRows([{ ...POINT[1], pnum: '1' }])
  await button('Bd-Pt').click()
  await expect.element(page.getByRole('dialog')).toHaveTextContent(en.t3402)
  await expect.element(button(en.t266)).toBeDisabled()
})
