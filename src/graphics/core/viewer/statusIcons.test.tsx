import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { addToPage } from '../../../../testing/exampleCanvas'
import { getAlarmIconSvg } from './statusIcons'

test('an alarm icon has two still phases, in step with the icons that were there before', async () => {
  const row = addToPage(document.createElement('div'))
  row.style.width = '60px'
  const addIcon = async () => {
    const icon = new Image(30, 30)
    icon.src = `data:image/svg+xml;base64,${getAlarmIconSvg()}`
    row.append(icon)
    await icon.decode()
  }
  await addIcon()
  // Half a phase.
  await new Promise((resolve) => setTimeout(resolve, 500))
  await addIcon()
  // On a slow machine it has come in the white phase, and joins the other with the next one.
  await expect.poll(() => readGrounds(row), { timeout: 10_000 }).toBe('255 255')

  const seen = new Set<string>()
  await expect
    .poll(async () => seen.add(await readGrounds(row)).size, { timeout: 10_000 })
    .toBeGreaterThan(1)
  expect([...seen].sort()).toEqual(['0 0', '255 255'])
})

/** How green both icons are beside the bell at one moment: nothing in red, all in white. */
async function readGrounds(row: HTMLElement) {
  const picture = new Image()
  picture.src = `data:image/png;base64,${await page.screenshot({ element: row, save: false })}`
  await picture.decode()
  const context = new OffscreenCanvas(60, 30).getContext('2d')
  context?.drawImage(picture, 0, 0)
  return [5, 35].map((x) => context?.getImageData(x, 5, 1, 1).data[1]).join(' ')
}
