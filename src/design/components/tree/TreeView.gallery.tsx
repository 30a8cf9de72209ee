/*
 * Small screens that show the tree components in use: selection, check boxes, drag and drop, kinds
 * of rows, a custom row template, the table and the search field. Those with state hold it as an
 * owner would, pass it down and print the outcome in an output element, which the browser tests
 * find by its status role. The data sit in constants at module level, and the tests look rows up
 * by the names in them.
 */
import { useState } from 'react'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { TextInput } from '../../foundation/inputs/TextInput'
import { TreeView } from './TreeView'
import { TreeViewItemRow, TreeViewItemToggle } from './TreeViewItemRow'
import { TreeViewSearchInput } from './TreeViewSearchInput'
import { TreeViewTable, type TreeViewTableItem } from './TreeViewTable'
import type { TreeId, TreeItem, TreeRow } from './treeItem'

/**
 * Frozen is a parent inside a parent, so checks, keys and drags also meet a nested branch.
 */
const STORE: TreeItem[] = [
  {
    id: 'pack',
    name: 'Pack',
    items: [
      { id: 'dairy', name: 'Dairy' },
      { id: 'frozen', name: 'Frozen', items: [{ id: 'ice', name: 'Ice cream' }] },
    ],
  },
  { id: 'lighting', name: 'Lighting' },
  { id: 'meters', name: 'Meters' },
]

export function Selecting() {
  const [selected, setSelected] = useState<TreeItem>()
  return (
    <div className="gallery-column">
      <TreeView data={STORE} selectedRow={selected} onRowSelect={setSelected} />
      <output>Selected: {selected?.name ?? 'nothing'}</output>
    </div>
  )
}

export function CheckBoxes() {
  // An empty list, unlike undefined, makes this component the owner of the checked ids from the
  // first click: TreeView calls onCheckedItemsChange only when checkedItems is given.
  const [checked, setChecked] = useState<TreeId[]>([])
  return (
    <div className="gallery-column">
      <TreeView
        data={STORE}
        showCheckBox
        checkedItems={checked}
        onCheckedItemsChange={setChecked}
      />
      <output>Checked: {checked.join(' ') || 'nothing'}</output>
    </div>
  )
}

export function DragAndDrop() {
  const [tree, setTree] = useState(STORE)
  const [counts, setCounts] = useState({ drags: 0, moves: 0 })
  // Counts on from the latest state, not from the drawn counts, so a drop that reports both a move
  // and a drag loses neither.
  const count = (name: keyof typeof counts) =>
    setCounts((now) => ({ ...now, [name]: now[name] + 1 }))
  return (
    <div className="gallery-column">
      <TreeView
        data={tree}
        allowDragAndDrop
        onDataChange={(moved) => {
          setTree(moved)
          count('moves')
        }}
        onDragDrop={() => count('drags')}
      />
      <output>{`Drags: ${counts.drags}, moves: ${counts.moves}`}</output>
    </div>
  )
}

/**
 * Spare needs its empty items list for the tooltip, which is drawn only when the length is 0. The
 * last row has no name, and its own rowTemplate fills the label's place.
 */
const RICH_ROWS: TreeItem[] = [
  { id: 'hvac', name: 'HVAC', glyph: 'HVAC', subItem: '2 zones', content: '21.5 °C' },
  { id: 'spare', name: 'Spare', items: [], toolTipMessage: 'Nothing is connected' },
  { id: 'long', name: 'Sales floor lighting along the windows on the car park side, rows 1 to 14' },
  {
    id: 'new',
    isTextInput: true,
    rowTemplate: () => <TextInput size="small" label="New group" />,
  },
]

export function KindsOfRows() {
  return (
    <div className="gallery-column">
      <TreeView data={RICH_ROWS} />
      <TreeView data={[]} />
    </div>
  )
}

export function RowTemplate() {
  return (
    <div className="gallery-column">
      <TreeView
        data={STORE}
        disableLabelSelection
        rowTemplate={(row) => <CountingRow {...row} />}
      />
    </div>
  )
}

/**
 * Calls itself for nested items, one level deeper each time, while options stays that of the
 * top-level row. That is why the item is handed to the handlers and looked up in openSections:
 * options.isOpen would tell about the top-level row only.
 */
function CountingRow({ item, level, options }: TreeRow<TreeItem>) {
  const rowProps = options.getItemRowProps()
  const isOpen = options.openSections.includes(item.id)
  // The list item around a template is a flex container, where a plain div would be only as wide
  // as its content.
  return (
    <div style={{ width: '100%' }}>
      <TreeViewItemRow
        {...rowProps}
        isRowSelected={options.isRowSelected(item)}
        onClick={(event) => rowProps.onClick(event, item)}
        onKeyDown={(event) => rowProps.onKeyDown(event, item)}
      >
        <TreeViewItemToggle id="toggle" level={level} hasNestedItems={Boolean(item.items)}>
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </TreeViewItemToggle>
        {item.name} {item.items && `(${item.items.length})`}
      </TreeViewItemRow>
      {isOpen &&
        item.items?.map((nested) => (
          <CountingRow key={nested.id} item={nested} level={level + 1} options={options} />
        ))}
    </div>
  )
}

const COLUMNS = [
  { title: 'Name', key: 'name', width: 4 },
  { title: 'Address', key: 'address', width: 2 },
  { title: 'Model', key: 'model', width: 3 },
]

/**
 * The name inside the first treeTableRows entry must not show up in the table, and a test looks
 * for that very word.
 */
const CONTROLLERS: TreeViewTableItem[] = [
  {
    id: 'pack',
    name: 'Pack',
    items: [
      {
        id: 'mt',
        name: 'Suction MT',
        treeTableRows: [{ name: 'unused', address: 11, model: 'PC 780' }],
      },
      { id: 'lt', name: 'Suction LT', treeTableRows: [{ address: 12, model: 'PC 550' }] },
    ],
  },
]

export function Table() {
  return <TreeViewTable testId="packs" columns={COLUMNS} data={CONTROLLERS} />
}

export function SearchField() {
  const [text, setText] = useState('')
  // An empty text is contained in every name, so all three show at first; "PACK" leaves Pack A and
  // Pack B.
  const names = ['Pack A', 'Pack B', 'Condenser'].filter((name) =>
    name.toLowerCase().includes(text.toLowerCase()),
  )
  return (
    <div className="gallery-column">
      <TreeViewSearchInput
        name="treeFilter"
        label="Search"
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <output>{names.join(', ')}</output>
    </div>
  )
}
