/*
 * Builds the route of a stored view and locates what the viewer shows of it, as a drawing or as a
 * table. One button leads to each of the two displays, and both calls end at the click without
 * waiting for the new display.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../../simulator/graphics/storedViews'

export const VIEWER = '/graphic-viewer'

/** Of one of the simulated site's stored views. */
export function viewRoute(name: string) {
  return `${VIEWER}/${storedIdOf(name)}`
}

export function graphicViewer(page: Page) {
  const main = page.getByRole('main')
  const labels = page.getByTestId('graphic-label')
  const selector = page.getByTestId('view-selector')
  const table = page.getByTestId('graphic-parameter-table')
  const button = (name: string) => main.getByRole('button', { name, exact: true })

  return {
    labels,
    // `and` asks for the title on the label itself; a title on an element inside it would not
    // match.
    label: (device: string) => labels.and(page.getByTitle(device, { exact: true })),
    liveLabels: labels.and(page.locator('[data-state=live]')),
    picture: page.getByTestId('graphic-background').locator('img'),
    warning: main.getByRole('alert').filter({ hasText: en.t4100 }),
    details: page.getByTestId('graphic-details'),
    selector,
    /** On a wide screen. */
    tab: (name: string) => selector.getByRole('button', { name, exact: true }),
    table,
    // By a part of the row's whole text, in whichever cell it stands.
    row: (text: string) => table.getByRole('row').filter({ hasText: text }),
    button,
    showList: () => button(en.t4913).click(),
    showDrawing: () => button(en.t4912).click(),
  }
}
