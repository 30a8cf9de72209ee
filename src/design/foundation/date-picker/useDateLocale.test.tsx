/*
 * Renders the date picker in a browser once per language and compares its caption, column heads
 * and day names with fixed texts. The heads also prove the first day of the week, which is Sunday
 * for Portuguese.
 */
import { createInstance } from 'i18next'
import { I18nextProvider } from 'react-i18next'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DatePicker } from './DatePicker'

// Columns: language, caption, weekday heads in order, and the accessible name of 24 March.
test.for([
  ['de', 'März 2024', 'Mo Di Mi Do Fr Sa So', 'Sonntag, 24. März 2024'],
  ['pl', 'marzec 2024', 'pon wt śr czw pt sob nie', 'niedziela, 24 marca 2024'],
  ['pt', 'março de 2024', 'dom seg ter qua qui sex sáb', 'domingo, 24 de março de 2024'],
  // No browser knows the unit's own code for Brazil.
  ['pr', 'março de 2024', 'dom seg ter qua qui sex sáb', 'domingo, 24 de março de 2024'],
  ['zh', '2024年3月', '周一 周二 周三 周四 周五 周六 周日', '2024年3月24日星期日'],
] as const)(
  'a calendar in "%s" is named in it, and fits a phone',
  async ([lng, month, heads, day]) => {
    const i18n = createInstance()
    // The single text matters: i18next resolves a language only when it has some translation for
    // it.
    await i18n.init({ lng, resources: { [lng]: { translation: { any: 'text' } } } })
    await render(
      <I18nextProvider i18n={i18n}>
        <DatePicker testId="day" defaultMonth={new Date(2024, 2)} />
      </I18nextProvider>,
    )
    await expect.element(page.getByTestId('month-day')).toHaveTextContent(month)
    await expect.element(page.getByRole('button', { name: day, exact: true })).toBeVisible()
    // The arrows must not keep their English labels.
    expect(page.getByRole('button', { name: /(Previous|Next) Month/ }).elements()).toEqual([])
    const calendar = page.getByTestId('date-picker-day').element()
    const shown = Array.from(calendar.querySelectorAll('th'), (head) => head.textContent)
    expect(shown.join(' ')).toBe(heads)
    expect(calendar.clientWidth).toBeLessThan(280)
  },
)
