// What the three wizard tables are written in.
import { action, label, type More, type Row, toggle } from '../menus/rows'
import { addMenus, type Tab } from '../menus/tables'

/** Each list of a wizard carries all its steps, as tabs. */
export function addWizard(tableaddress: number, steps: Tab[]) {
  const tabs = steps.map((step, index) => [index, { ...step, subTabs: [tableaddress] }])
  addMenus({ [tableaddress]: Object.fromEntries(tabs) })
}

export function blankRows(count: number): Row[] {
  return Array.from({ length: count }, () => label(' '))
}

/** The unit flips such a line, whatever a write holds. */
export function tickRow<Item>(
  name: string,
  item: Item,
  ticked: Set<Item>,
  more?: More<number>,
): Row {
  return toggle(name, ticked.has(item), {
    ...more,
    onWrite: (isOn) => (isOn ? ticked.add(item) : ticked.delete(item)),
  })
}

export function tickAllRows<Item>(items: Item[], ticked: Set<Item>): Row[] {
  return [
    action('Select all', {
      onWrite() {
        for (const item of items) ticked.add(item)
      },
    }),
    action('Clear all', {
      onWrite() {
        for (const item of items) ticked.delete(item)
      },
    }),
  ]
}
