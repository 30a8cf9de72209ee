import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'

export function exportDialog(page: Page) {
  const dialog = page.getByTestId('export-db-modal')
  return {
    dialog,
    start: dialog.getByRole('button', { name: en.t2269 }),
    done: dialog.getByRole('button', { name: en.t721 }),
    failure: page.getByTestId('exportDB-notification').first(),
    chooseUnit: (name: string) => dialog.getByRole('radiogroup').getByText(name).click(),
  }
}
