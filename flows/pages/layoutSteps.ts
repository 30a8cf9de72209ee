/*
 * Fills in the steps for packs, circuits and suction groups, whose lists keep only the rows near
 * the view in the page. `reveal` leafs down a list until the wanted element exists, and typing,
 * choosing and the row menus go through it. `editedRows` is the common base of the first two steps
 * and knows a row by its name field, so after a rename the row is asked for by its new name.
 */
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'

export function packsStep(page: Page) {
  const table = editedRows(page, 'compressorFlow-addPack-treeviewtable')
  return {
    ...table,
    add: page.getByTestId('refrig-layout-addPack-button'),
    warning: page.getByRole('dialog').filter({ has: page.getByTestId('suction-group-warning') }),
    // Does not leaf through the table, so the row must already be in the page.
    toggle: (name: string) => table.row(name).getByRole('button').first().click(),
    // The option's text must equal the number, so 1 does not pick 10.
    setGroupCount: (name: string, count: number) => table.choose(name, en.t519, String(count)),
  }
}

export function circuitsStep(page: Page) {
  return {
    ...editedRows(page, 'circuits-table'),
    add: page.getByTestId('refrig-layout-addCircuit-button'),
  }
}

/** The tree on the left, the list of all cases on the right. */
export function suctionGroupsStep(page: Page) {
  const tree = page.getByTestId('suctionGroup-compressor-treeviewtable')
  const list = page.getByTestId('refrig-suctionGroupCases-tile')
  const node = (name: string) =>
    tree.getByRole('button').filter({ has: page.getByText(name, { exact: true }) })
  const box = (name: string) => list.getByRole('checkbox', { name, exact: true })
  return {
    node,
    box,
    nodeNames: tree.getByTestId('device-name'),
    cases: list.locator('.virtual-grid [role=row]'),
    search: page.getByRole('textbox', { name: en.t4791 }),
    allowSections: page.getByText(en.t522),
    async toggle(...names: string[]) {
      // In the order given, each looked for anew, so an outer node can be opened first and then
      // one inside it.
      for (const name of names) await (await reveal(tree, node(name))).locator('#toggle').click()
    },
    async select(name: string) {
      await (await reveal(tree, node(name))).getByTestId('device-name').click()
    },
    async tick(name: string) {
      // The grid is what gets scrolled, while the box is looked for in the whole tile.
      await (await reveal(list.locator('.virtual-grid'), box(name))).click()
    },
  }
}

/** A table whose rows are known by the text of their name field. */
export function editedRows(page: Page, testId: string) {
  const scroller = page.getByTestId(testId).locator('.virtual-grid')
  const rows = scroller.locator('[role=row]')
  // The field's whole `value` must equal the name, so "Pack 1" does not find "Pack 10".
  const row = (name: string) =>
    rows.filter({ has: page.locator(`input[aria-label="${en.t76}"][value="${name}"]`) })
  const shown = (name: string) => reveal(scroller, row(name))
  const field = (name: string, label: string) => row(name).getByRole('textbox', { name: label })

  async function type(name: string, label: string, text: string) {
    await shown(name)
    await field(name, label).fill(text)
  }

  async function choose(name: string, label: string, entry: string) {
    await (await shown(name)).getByRole('combobox', { name: label }).press('ArrowDown')
    await page.getByRole('option', { name: entry, exact: true }).click()
  }

  async function openMenu(name: string, entry: 'copy' | 'delete') {
    await (await shown(name)).getByTestId('dropdownMenu-button').click()
    // The entry is looked for in the whole page and not within the row.
    await page.getByTestId(`dropdownMenuItem-${entry}`).click()
  }

  return {
    ...{ scroller, rows, row, shown, choose },
    address: (name: string) => field(name, en.t57),
    /** Both stay in the field. */
    typeName: (name: string, text: string) => type(name, en.t76, text),
    typeAddress: (name: string, text: string) => type(name, en.t57, text),
    chooseModel: (name: string, entry: string) => choose(name, en.t355, entry),
    remove: (name: string) => openMenu(name, 'delete'),
    /** Gives the button that makes the copies. */
    async askForCopies(name: string, count: number) {
      await openMenu(name, 'copy')
      await page.getByRole('combobox', { name: en.t3361 }).fill(String(count))
      await page.getByRole('option', { name: String(count), exact: true }).click()
      return page.getByTestId('refrig-copyModal-ok-button')
    },
  }
}

/** Only the rows in view are in the page, so this leafs through the list from its top. */
async function reveal(scroller: Locator, target: Locator) {
  // `count` does not wait, so the list must be there before the first look.
  await scroller.waitFor()
  // A target already in the page ends this before any scrolling. After 100 leaves without a find
  // the locator is given back all the same, and the caller's next action waits for it until its
  // time runs out.
  for (let leaf = 0; leaf < 100 && (await target.count()) === 0; leaf++) {
    await scroller.evaluate(async (element, leaf) => {
      // One visible height at a time: at 400 pixels, leaf 0 goes to 0 and leaf 3 to 1200. Leaf 0
      // also brings back a list that was left scrolled down.
      element.scrollTop = leaf * element.clientHeight
      // A frame and then a task go by, so that the list can draw its new rows before the next
      // count.
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    }, leaf)
  }
  return target
}
