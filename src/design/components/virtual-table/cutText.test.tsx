/*
 * Checks that a text too long for its place gets a `title` while the pointer is on it, and that a
 * text that fits gets none. The same two rows go through tables, virtual rows and trees.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Table } from '../../foundation/table/Table'
import { TreeView } from '../tree/TreeView'
import { SimpleVirtualTable } from './SimpleVirtualTable'

const LONG = 'Frozen vegetables, the island nearest to the bakery and the tills'
const ROWS = [
  { id: 1, name: LONG },
  { id: 2, name: 'Deli' },
]
const table = (ellipsis: boolean, render?: typeof bold) => ({
  rowKey: 'id' as const,
  dataSource: ROWS,
  columns: [{ dataIndex: 'name' as const, ellipsis, render }],
})
/**
 * Returns an element instead of a string, so a virtual cell draws it as it is, without the span
 * that cuts plain text.
 */
const bold = (name: string) => <b>{name}</b>
const scroll = { y: 300 }

test.each([
  ['a table', () => <Table {...table(true, bold)} />],
  ['a virtual row', () => <SimpleVirtualTable {...table(true)} scroll={scroll} />],
  ['a wrapped virtual row', () => <SimpleVirtualTable {...table(false, bold)} scroll={scroll} />],
  ['a tree', () => <TreeView data={ROWS} />],
  [
    'an open branch with a glyph',
    () => <TreeView data={[{ id: 1, name: LONG, glyph: 'BELL', items: ROWS.slice(1) }]} />,
  ],
])('%s gives a cut text, and only that, as hover title', async (_, Widget) => {
  // At 140 pixels the long name is cut and "Deli" fits.
  await render(
    <div style={{ width: 140 }}>
      <Widget />
    </div>,
  )
  const titles = () =>
    Array.from(document.querySelectorAll('[title]'), (cut) => cut.getAttribute('title'))

  // Its middle may lie in the part that is cut off.
  const text = page.getByText(LONG)
  await expect.element(text).toBeVisible()
  const y = text.element().getBoundingClientRect().height / 2
  await text.hover({ position: { x: 10, y }, force: true })
  expect(titles()).toEqual([LONG])
  // Moving on must also take away the first title, not just add none.
  await page.getByText('Deli').hover()
  expect(titles()).toEqual([])
})
