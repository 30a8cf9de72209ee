/*
 * Drives the wizards that start from the quick setup. The locators of the shared wizard window are
 * the base, to which the layout wizard adds its rescan, discovery table and finish dialog. A run
 * calls open, then goOn for the steps to pass, then finish, which ends when the window is gone.
 * Rescanning and finishing leave the wait for the unit to passTimeUntil.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import type { App } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

export const QUICK_SETUP = '/configuration/20091-0'

export function quickSetup(page: Page) {
  const sections = page.getByTestId('quick-setup-layout-container').getByRole('region')
  // Both conditions must hold, so a region of the same name elsewhere on the page does not count.
  const section = (name: string) => sections.and(page.getByRole('region', { name, exact: true }))
  return {
    headings: sections.getByRole('heading'),
    tile: (heading: string, title: string) => section(heading).getByRole('button', { name: title }),
  }
}

/** The window of any wizard. */
export function wizardWindow(page: Page) {
  const box = page.getByTestId(/^(refrigLayout-saveFile|hvac-inner|refrigCopy-inner)-modal$/)
  const question = page.getByTestId('wizard-confirmation-modal')
  // Told apart by place, not by label; at a step with a single button, back and next would be the
  // same one.
  const buttons = box.getByTestId('wizard-buttons').getByRole('button')
  return {
    box,
    back: buttons.first(),
    next: buttons.last(),
    steps: box.getByTestId('wizard-steps').getByRole('listitem'),
    activeStep: box.locator('[aria-current=step]'),
    retry: box.getByTestId('contentError-retry-button'),
    question: {
      box: question,
      ok: question.getByRole('button', { name: en.t74 }),
      cancel: question.getByRole('button', { name: en.t45 }),
    },
  }
}

/** Both layout wizards. What waits for the unit needs the page's clock installed. */
export function layoutWizard(app: App) {
  const { page } = app
  const window = wizardWindow(page)
  const { box, next } = window
  const finishDialog = page.getByTestId(/^(refrig|hvac)-finish-modal$/)
  // Matches only while the button can be pressed, so finish waits for that and not just for the
  // dialog.
  const done = finishDialog.getByRole('button', { name: en.t108, disabled: false })
  const rescanButton = box.getByRole('button', { name: new RegExp(`${en.t512}|${en.t768}`) })
  const rescanStatus = page.getByTestId('rescan-status')
  const discoveryTable = box.getByTestId('discovery-table')

  return {
    ...window,
    finishDialog,
    done,
    rescanButton,
    rescanStatus,
    discoveryTable,
    counts: box.getByTestId('discovery-status-counts'),
    offlineBox: box.getByText(en.t513),
    refreshButton: box.getByRole('button', { name: en.t3344 }),
    gateways: box.getByTestId('qd300-flow-page-div'),

    /** From the quick setup to the network step with its lines. */
    async open(kind: 'refrigeration' | 'hvac' = 'refrigeration') {
      await quickSetup(page)
        .tile(kind === 'hvac' ? en.t87 : en.t150, en.t501)
        .click()
      await box.getByTestId('configuration-row').first().waitFor()
    },
    /** Presses Next, each time as soon as it can be pressed. */
    async goOn(times = 1) {
      for (let step = 0; step < times; step++) {
        await next.and(page.getByRole('button', { disabled: false })).click()
      }
    },
    async rescan() {
      await rescanButton.click()
      // The status must be seen first: the wait below would otherwise end at once if the rescan
      // had not yet begun.
      await rescanStatus.waitFor()
      // A body without the status in it, which turns a disappearance into something that can be
      // waited for.
      await passTimeUntil(app, page.locator('body').filter({ hasNot: rescanStatus }))
    },
    /** From the last step back to the quick setup. */
    async finish() {
      await next.click()
      await passTimeUntil(app, done)
      await done.click()
      await box.waitFor({ state: 'detached' })
    },
  }
}
