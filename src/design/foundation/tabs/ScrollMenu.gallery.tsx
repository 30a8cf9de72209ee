/*
 * Draws sample strips for `ScrollMenu`: ten items of 100 px in a narrow frame, with the last
 * reported shift written below. `Paged` is the base that the other two samples, and the tests,
 * vary through its props.
 */
import { useState } from 'react'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { Div } from '../styling/primitives'
import { ScrollMenu, type ScrollMenuProps } from './ScrollMenu'

function Case({ name, selected }: { name: string; selected?: boolean }) {
  return (
    <Div
      width={100}
      lineHeight="50px"
      textAlign="center"
      cursor="pointer"
      bg={selected && '#D8D8D9'}
    >
      {name}
    </Div>
  )
}

/**
 * The names serve as keys too, and it is by key that an item is selected or scrolled to, as in
 * `Case 4`. Together the items are 1000 px wide, so a 300 px frame can shift by 700 px at most.
 */
const cases = Array.from({ length: 10 }, (_, index) => `Case ${index}`).map((name) => (
  <Case key={name} name={name} />
))

/** The arrows lie over the items. */
const OPAQUE = { root: { bg: 'white' } }

/**
 * `settings` is spread last and so replaces any prop set before it. A caller's own `onUpdate`
 * therefore takes the place of the one that feeds the shown shift, which then stays at 0.
 */
export function Paged({ width = 300, ...settings }: ScrollMenuProps & { width?: number }) {
  const [shift, setShift] = useState(0)
  return (
    <>
      <Div width={width} height={50} bg="white">
        <ScrollMenu
          data={cases}
          alignCenter={false}
          hideSingleArrow
          arrowLeft={<Icon glyph={ICON.CHEVRON_DOWN} rotate={90} styles={OPAQUE} />}
          arrowRight={<Icon glyph={ICON.CHEVRON_DOWN} rotate={-90} styles={OPAQUE} />}
          onUpdate={({ translate }) => setShift(Math.round(translate))}
          {...settings}
        />
      </Div>
      <output>Shift: {shift}</output>
    </>
  )
}

export function CentredOneItemPerStep() {
  return <Paged width={350} alignCenter scrollBy={1} />
}

export function GlidingWithFadingEdges() {
  const { ShadowAsArrow } = ScrollMenu
  return (
    <Paged inertiaScrolling arrowLeft={<ShadowAsArrow left />} arrowRight={<ShadowAsArrow />} />
  )
}
