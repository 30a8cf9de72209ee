/*
 * Shows the tab row twice: with different kinds of tab side by side, and with seven tabs in 300
 * pixels. Each example keeps the active value in its own state and passes it back to `Tabs`.
 */
import { useState } from 'react'
import { ICON } from '../icons/glyphs'
import { Div } from '../styling/primitives'
import { Tab } from './Tab'
import { Tabs } from './Tabs'

const styles = { root: { bg: 'white' } }

export function LabelsIconsAndStates() {
  const [value, setValue] = useState('status')
  return (
    <Tabs value={value} onChange={setValue} styles={styles}>
      <Tab value="status" tab="Status" />
      <Tab value="graph" tab="Graph" icon={ICON.GRAPH} />
      <Tab
        value="alarms"
        tab="Alarms"
        icon={ICON.BELL}
        styles={{ iconContainer: { bg: '#E2000F' } }}
      />
      <Tab value="settings" icon={ICON.COG} props={{ a: { 'aria-label': 'Settings' } }} />
      <Tab value="service" tab="Service" disabled />
      <Tab value="own" onRender={() => <em>Own drawing</em>} />
    </Tabs>
  )
}

/**
 * These tabs have no value, so their position stands in for it: a click on Wednesday reports 2,
 * and `days[2]` is printed below the row.
 */
export function MoreTabsThanRoom() {
  const [value, setValue] = useState(0)
  const days = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday']
  return (
    <Div width={300}>
      <Tabs value={value} onChange={setValue} styles={styles}>
        {days.map((day) => (
          <Tab key={day} tab={day} />
        ))}
      </Tabs>
      <output>{days[value]}</output>
    </Div>
  )
}
