/*
 * Renders a real label in a browser and measures it, since the sizes come from CSS that only a
 * layout engine can resolve. A label made far too small must still enclose its text and both
 * icons, at a small and at a large font.
 */
import { ReactFlow } from '@xyflow/react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { buildGraphNode } from '@/unit/graphics/nodes/buildNodes'
import { toCanvasNode } from './canvasNodes'
import { GraphicNodeView } from './GraphicNodeView'

// Icons measure 1.5 times the font but at least 32 px: 12 px would give 18 and so becomes 32,
// while 60 px gives 90.
test.each([
  { fontSize: '12', iconSize: 32 },
  { fontSize: '60', iconSize: 90 },
])('a label of $fontSize px holds its text and icons, however small it was made', async (look) => {
  const node = buildGraphNode({ cell: { id: 'a' }, isEditMode: false, t: String })
  // Any truthy alarm and defrost will do to show both icons.
  const data = { ...node.data, label: '-21.5 °C', alarm: {}, defrost: 1, fontSize: look.fontSize }
  // Two icons of 32 px and their gap of 4 px need 68 px, so a width of 45 forces the box to grow.
  const label = toCanvasNode({ ...node, data, style: { width: 45, height: 30 } })
  await render(
    <div style={{ width: 800, height: 600 }}>
      <ReactFlow nodes={[label]} nodeTypes={{ custom: GraphicNodeView }} />
    </div>,
  )

  const boxOf = (element: Element) => element.getBoundingClientRect()
  const element = page.getByTestId('graphic-label').element()
  const box = boxOf(element)
  const icons = [...element.querySelectorAll('img')].map(boxOf)
  expect(icons.map(({ width, height }) => [width, height])).toEqual(
    Array(2).fill([look.iconSize, look.iconSize]),
  )
  for (const part of [...icons, ...[...element.querySelectorAll('span')].map(boxOf)]) {
    expect(part.left).toBeGreaterThanOrEqual(box.left)
    expect(part.top).toBeGreaterThanOrEqual(box.top)
    expect(part.right).toBeLessThanOrEqual(box.right)
    expect(part.bottom).toBeLessThanOrEqual(box.bottom)
  }
})
