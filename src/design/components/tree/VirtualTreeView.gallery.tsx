/*
 * Shows 500 open cases with two points each, which makes 1,500 rows. The wrapper needs its fixed
 * height: at 240 pixels, eight rows of 30 are in view.
 */
import { VirtualTreeView } from './VirtualTreeView'

interface Item {
  id: string
  items?: Item[]
}

const CASES: Item[] = Array.from({ length: 500 }, (_, place) => ({
  id: `Case ${place + 1}`,
  items: ['Air', 'Defrost'].map((point) => ({ id: `Case ${place + 1}: ${point}` })),
}))
const OPEN = CASES.map(({ id }) => id)

export function FifteenHundredRows() {
  return (
    <div style={{ height: 240 }}>
      <VirtualTreeView
        data={CASES}
        openSections={OPEN}
        rowHeight={30}
        rowTemplate={({ item, level }) => <div style={{ marginLeft: 20 * level }}>{item.id}</div>}
      />
    </div>
  )
}
