import type { Page } from 'playwright'
import { mainLayout } from './mainLayout'

export function certificateDialog(page: Page) {
  const dialog = page.getByTestId('security-browser-certificate-modal')
  const tab = (name: string) => dialog.getByRole('tab', { name })
  return {
    tab,
    unitName: dialog.getByText(/^Unit \d/),
    text: dialog.getByRole('region', { name: 'Current certificate' }),
    button: dialog.getByTestId('settings-modal-button'),
    error: dialog.getByTestId('error-Alert'),
    success: dialog.getByTestId('success-Alert'),
    messages: dialog.locator('form').getByRole('alert'),
    removeButton: dialog.getByTestId('browserCertificate-remove-button'),
    reloadButton: dialog.getByTestId('reloadButton'),
    field: (name: string) => dialog.getByRole('textbox', { name }),

    async open(name = 'Info') {
      await mainLayout(page).choose('Settings', 'Browser certificate')
      await tab(name).click()
    },

    async chooseCountry(name: string) {
      await dialog.getByRole('combobox').fill(name)
      await page.getByRole('option', { name }).click()
    },

    chooseFile: (name: string, content: string) =>
      dialog
        .getByTestId('inputFile')
        .setInputFiles({ name, mimeType: 'application/x-pem-file', buffer: Buffer.from(content) }),
  }
}
