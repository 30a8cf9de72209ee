/*
 * Drives the node-graph editor with mouse and keyboard, and holds the locators by which its state
 * is read. Locators are resolved only when used, so the object can be made before the editor is
 * open. Dropping and moving take their pixels from boxes measured at that moment, while saving
 * goes through a button and then a question in a modal.
 */
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'

export const editRoute = (id: string) => `/graphic-editor/edit/${id}`
export const LOCAL_EDIT_ROUTE = '/graphic-editor/local/edit/u0site1-1'

/** The node-graph editor of any kind of view. */
export function graphicEditor(page: Page) {
  const frame = page.getByTestId('node-graph-editor')
  const canvas = page.locator('.react-flow')
  const background = page.getByTestId('graphic-background')
  // The background picture sits in a node of the same canvas, so the node that contains it is left
  // out.
  const labels = canvas.locator('.react-flow__node').filter({ hasNot: background })
  const tree = page.getByTestId('parameter-tree-panel')
  const filter = tree.getByRole('textbox')
  const points = tree.getByTestId('parameter-tree-point')
  const properties = page.getByTestId('node-property-panel')
  const saveButton = frame.getByRole('button', { name: en.t266 })
  const question = page.getByTestId('graphic-confirm-modal')
  const progress = page.getByTestId('graphic-save-modal')
  const answer = (name: string) => question.getByRole('button', { name }).click()

  return {
    canvas,
    background,
    labels,
    tree,
    filter,
    points,
    properties,
    saveButton,
    question,
    progress,
    answer,
    label: (hasText: string | RegExp) => labels.filter({ hasText }),
    leaveQuestion: page.getByTestId('leave-guard-modal'),
    unsavedMark: page.getByTestId('unsaved-changes-dot'),
    doneButton: progress.getByRole('button', { name: en.t108 }),
    backgroundButton: frame.getByRole('button', { name: en.t3200 }),
    backgroundDialog: page.getByTestId('background-upload-modal'),
    backgroundInput: page.getByTestId('background-upload'),
    flag: (name: string) => properties.getByRole('checkbox', { name, exact: true }),
    color: (name: 'font' | 'background') => properties.locator(`#colorPicker-${name}-color`),

    /** Finds a point by its name, and drops it at that share of the picture's width and height. */
    async drop(name: string, across: number, down: number) {
      await filter.fill(name)
      const [picture, area] = await Promise.all([boxOf(background), boxOf(canvas)])
      // `targetPosition` counts from the canvas's corner, not the window's. With the picture at
      // 300 and 400 wide, and the canvas at 200, a share of 0.5 gives 300 - 200 + 200 = 300.
      const x = picture.x - area.x + across * picture.width
      const y = picture.y - area.y + down * picture.height
      await points.filter({ hasText: name }).first().dragTo(canvas, { targetPosition: { x, y } })
    },

    /** By so many pixels of the screen. `meanwhile` runs before the button is let go. */
    async move(label: Locator, dx: number, dy: number, meanwhile?: () => Promise<unknown>) {
      const { x, y, width, height } = await boxOf(label)
      await page.mouse.move(x + width / 2, y + height / 2)
      await page.mouse.down()
      // In eight steps, so that the page sees a pointer that travels with the button down and not
      // a single jump.
      await page.mouse.move(x + width / 2 + dx, y + height / 2 + dy, { steps: 8 })
      await meanwhile?.()
      await page.mouse.up()
    },

    async remove(label: Locator) {
      await label.click()
      await page.keyboard.press('Delete')
      // Ends only when the node has left the page, so a count taken next does not include it.
      await label.waitFor({ state: 'detached' })
    },

    async chooseFontSize(name: string) {
      await properties.getByRole('combobox').press('ArrowDown')
      await page.getByRole('option', { name, exact: true }).click()
    },

    // Returns after the answer is clicked, without waiting for the saving to end.
    async saveToUnit() {
      await saveButton.click()
      await answer(en.t298)
    },
  }
}

/**
 * The box is null for an element that is not visible. Throwing here names the locator, where a sum
 * with null would not.
 */
async function boxOf(element: Locator) {
  const box = await element.boundingBox()
  if (!box) throw new Error(`${element} is not shown`)
  return box
}
