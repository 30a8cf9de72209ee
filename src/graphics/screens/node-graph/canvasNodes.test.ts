/*
 * Checks the conversions between stored and canvas nodes, the geometry that keeps a box on the
 * picture, and the reading of a picture from a cell's style. One label and one picture are built
 * up front and shared by the tests, which spread them into new objects.
 */
import { expect, test } from 'vitest'
import { createBackgroundNode } from '@/unit/graphics/model/graphNode'
import { buildGraphNode } from '@/unit/graphics/nodes/buildNodes'
import {
  clampIntoBackground,
  DEFAULT_NODE_SIZE,
  pictureOf,
  toCanvasNode,
  toStoredNode,
  touchesBackground,
} from './canvasNodes'

const label = buildGraphNode({ cell: { id: 'a', value: 'x' }, isEditMode: true, t: (key) => key })
const background = toCanvasNode(createBackgroundNode('data:image/png,AAAA', 800, 480))

test('a label is stored with its drawn size, and is free to grow again when it is opened', () => {
  const data = { ...label.data, alarm: { ref: '1' }, defrost: 1 }
  const stored = toStoredNode({
    ...label,
    data,
    selected: true,
    measured: { width: 51, height: 18 },
  })
  // The label has no `style`, so its drawn size goes to `width` and `height` alone, and
  // `toCanvasNode` then finds no fixed size to restore.
  expect(stored).toMatchObject({ width: 51, height: 18, data: { alarm: null, defrost: 0 } })
  expect(Object.keys(stored).filter((key) => /style|selected|measured/.test(key))).toEqual([])
  expect(toCanvasNode(stored)).toMatchObject({ width: undefined, height: undefined })
})

test('a resized label and the picture keep their sizes', () => {
  const resized = toStoredNode({ ...label, width: 120, height: 40 })
  expect(resized.style).toEqual({ width: 120, height: 40 })
  expect(toCanvasNode(resized)).toMatchObject({ width: 120, height: 40 })
  expect(toCanvasNode(toStoredNode(background))).toMatchObject({ width: 800, height: 480 })
})

// With a box of 70 by 80 and a margin of 1, x ends at 800 - 70 - 1 = 729 and y at 480 - 80 - 1 =
// 399. An overlap is enough to touch: y = -30 is within -80, but x = -71 is past -70.
test.each([
  [{ x: 100, y: 100 }, true, { x: 100, y: 100 }],
  [{ x: 770, y: -30 }, true, { x: 729, y: 1 }],
  [{ x: -71, y: 470 }, false, { x: 1, y: 399 }],
  [{ x: 5, y: 481 }, false, { x: 5, y: 399 }],
])('a box at %o on a picture of 800 by 480', (place, touches, clamped) => {
  expect(touchesBackground(place, DEFAULT_NODE_SIZE, background)).toBe(touches)
  expect(clampIntoBackground(place, DEFAULT_NODE_SIZE, background)).toEqual(clamped)
})

// A `;base64` that is already there is not doubled, and a comma without a preceding `data:image/`
// gives nothing.
test.each([
  ['shape=image;image=data:image/png,AA==', 'data:image/png;base64,AA=='],
  ['image=data:image/svg+xml,AA;imageBackground=#ffffff;', 'data:image/svg+xml;base64,AA'],
  ['image=data:image/png;base64,AA;movable=0', 'data:image/png;base64,AA'],
  ['shape=image;image=https://example.com/a,b.png', undefined],
])('the picture of %s', (style, picture) => {
  expect(pictureOf(style)).toBe(picture)
})
