/*
 * Turns a data source into a scrolling column of items. `renderItems` makes the elements from the
 * data and the rendering props, passing on whether the list is compact, and the result is drawn
 * either as it is or inside the animated entrance.
 */
import { animated, config, useTrail } from '@react-spring/web'
import type { ReactElement } from 'react'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { ListItem } from './ListItem'
import { type ItemRendering, renderItems } from './renderItems'

export interface ListProps<Item> extends ItemRendering<Item> {
  dataSource?: readonly Item[]
  mode?: 'default' | 'compact'
  /** The items enter one after another. */
  isAnimationEnabled?: boolean
  styles?: PartStyles
  testId?: string
}

export function List<Item>({
  dataSource = [],
  mode = 'default',
  isAnimationEnabled = false,
  styles,
  testId,
  ...rendering
}: ListProps<Item>) {
  const items = renderItems(dataSource, rendering, { isCompact: mode === 'compact' })
  return (
    <Div
      className="list-wrapper"
      testId={testId}
      width="100%"
      flex="1 1 auto"
      overflowY="auto"
      boxSizing="border-box"
      pb="100px"
      {...styles?.root}
    >
      {isAnimationEnabled ? <Entrance items={items} /> : items}
    </Div>
  )
}

// Lets callers write `List.Item` with a single import.
List.Item = ListItem

/**
 * Wraps each item in an animated element whose spring follows the one before it. The wrapper takes
 * over the item's key, as it is now the element that React tells apart in the list.
 */
function Entrance({ items }: { items: ReactElement[] }) {
  const trail = useTrail(items.length, {
    from: { opacity: 0, y: '-10%' },
    to: { opacity: 1, y: '0%' },
    config: config.stiff,
  })
  return items.map((item, index) => (
    <animated.div key={item.key} style={trail[index]}>
      {item}
    </animated.div>
  ))
}
