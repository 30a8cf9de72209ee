/*
 * Shows the list in two settings. The first has actions, expandable sub-items and a short log of
 * what was clicked, which the tests read to learn the order of events; the second has compact rows
 * that enter one after another and can be made to do so again.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { List } from './List'

/**
 * "Lighting" has no devices, so its row gets no chevron. The cast gives its empty array the same
 * element type as the others.
 */
const groups = [
  { name: 'Pack A', icon: ICON.REFRIGERATION, devices: ['Dairy', 'Meat'] },
  { name: 'Roof units', icon: ICON.HVAC, devices: ['Sales floor'] },
  { name: 'Lighting', icon: ICON.LIGHTING, devices: [] as string[] },
]
/**
 * Kept outside the components, as both lists use it; it removes the space that a list leaves at
 * its bottom.
 */
const styles = { root: { pb: 0, bg: 'white' } }

export function ActionsAndSubItems() {
  const [events, setEvents] = useState<string[]>([])
  // Keeps the last three entries and adds one, so at most four are shown. The updater form
  // matters: a click on a sub-item also reaches the item above it, and both notes must count
  // though they come from one click.
  const note = (event: string) => setEvents((before) => [...before.slice(-3), event])
  return (
    <div className="gallery-column">
      <List
        dataSource={groups}
        itemKey="name"
        styles={styles}
        renderItem={({ name, icon, devices }) => (
          <List.Item
            isSelected={events.at(-1) === name}
            onClick={() => note(name)}
            actions={[{ key: 'edit', children: 'Edit', onClick: () => note(`edit ${name}`) }]}
            onToggleExpand={(isExpanded) => note(isExpanded ? 'expanded' : 'collapsed')}
            subItems={devices}
            renderItem={(device) => <List.Item onClick={() => note(device)}>{device}</List.Item>}
          >
            <List.Item.Meta icon={icon} title={name} description={`Devices: ${devices.length}`} />
          </List.Item>
        )}
      />
      <output>{events.join(', ')}</output>
    </div>
  )
}

export function CompactAndAnimated() {
  // Serves as the list's key. A new number makes React mount the list afresh, which plays the
  // entrance again.
  const [round, setRound] = useState(0)
  return (
    <div className="gallery-column">
      <List
        key={round}
        testId="animated"
        mode="compact"
        isAnimationEnabled
        dataSource={groups}
        styles={styles}
        renderItem={({ name, icon }) => (
          <List.Item subItems={<p>Any content can stand under an item.</p>}>
            <List.Item.Meta icon={icon} title={name} />
          </List.Item>
        )}
      />
      <Button variant="secondary" small onClick={() => setRound(round + 1)}>
        Enter again
      </Button>
    </div>
  )
}
