import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'

interface ChosenFile {
  name: string
  mimeType: string
  buffer: Buffer
}

export function systemPage(page: Page) {
  const main = page.getByRole('main')
  const tileBox = (text: string) => page.getByTestId(`system-tile-button-${text}`)
  return {
    tiles: main.getByTestId(/^system-tile-button-/).getByRole('button'),
    tile: (text: string) => tileBox(text).getByRole('button'),
    /** A disabled tile ignores the pointer; the box around it does not. */
    pointAtTile: (text: string) => tileBox(text).hover(),
    /** The card with a unit's versions, or with the reason why it has none. */
    card: (name: string) => main.getByRole('listitem').filter({ hasText: name }),
    openSection: (label: string) =>
      page.getByTestId('system-splitView-list').getByRole('link', { name: label }).click(),

    async selectUnit(name: string) {
      await page.getByTestId('configurationMenu-unit-select').click()
      await page.getByRole('option', { name }).click()
    },
  }
}

export function updateWizard(page: Page) {
  const dialog = page.getByTestId('settings-software-update-modal')
  const button = (label: string) => dialog.getByTestId(`software-update-button-${label}`)
  const unitBox = (address: string | number) =>
    dialog.getByTestId(`softwareUpdate-${address}-checkbox`)
  const computerTile = dialog.getByRole('button', { name: en.t3005 })
  const internetTile = dialog.getByRole('button', { name: en.t3006 })
  const chooseFile = (file: ChosenFile | string) =>
    dialog.getByTestId('inputFile').setInputFiles(file)
  return {
    dialog,
    button,
    unitBox,
    computerTile,
    internetTile,
    chooseFile,
    closeButton: dialog.getByRole('button', { name: en.t3236, exact: true }),
    backupBox: dialog.getByTestId('softwareUpdate-backupFile-checkbox'),
    row: (address: string | number) => dialog.getByTestId(`systems-tiledUnits-${address}-tile`),
    chooseRadio: (label: string) => dialog.getByRole('radiogroup').getByText(label).click(),
    fromInternet: () => internetTile.click(),

    /** In this order. The only unit of a site is ticked already. */
    async tick(...addresses: (string | number)[]) {
      for (const address of addresses) await unitBox(address).check()
    },

    /** From the first step to the one after the file's. */
    async fromComputer(file: ChosenFile) {
      await computerTile.click()
      await chooseFile(file)
      await button(en.t3031).or(button(en.t3027)).click()
    },
  }
}
