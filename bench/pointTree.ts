/*
 * Types one letter into the filter of the graphic editor's point tree, times the first draggable
 * element to appear, and counts the rows then in the page.
 */
import { editRoute, graphicEditor } from '../flows/pages/graphicEditor'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { storedIdOf } from '../simulator/graphics/storedViews'
import type { Figure } from './figures'

/**
 * Taken off the measured time: 640 ms from input to drawn rows are reported as 140.
 */
const REST_MS = 500

export async function measurePointTree(app: App): Promise<Figure[]> {
  const editor = graphicEditor(app.page)
  await enter(app, editRoute(storedIdOf('First aisle')))
  await editor.label('°C').first().waitFor()

  await editor.filter.focus()
  // Not awaited here, because the listener must be waiting before the key is pressed.
  const drawn = app.page.evaluate(async () => {
    const typed = await new Promise<Event>((resolve) => addEventListener('input', resolve, true))
    while (!document.querySelector('[draggable=true]')) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - typed.timeStamp
  })
  await editor.filter.press('e')

  return [
    {
      name: 'Point tree, filtered for most of it: drawn after the rest',
      value: (await drawn) - REST_MS,
      unit: 'ms',
      aim: 200,
    },
    {
      name: '  rows in the page',
      value: await editor.tree.getByRole('listitem').count(),
      aim: 100,
    },
  ]
}
