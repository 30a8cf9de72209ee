/*
 * Measures the parameter search in the copy wizard, on a device that is given 1,000 parameters
 * before the wizard opens. It counts the pages the unit was asked for from the first search on,
 * and times each further key.
 */
import { copyWizard } from '../flows/pages/copyWizard'
import { QUICK_SETUP } from '../flows/pages/wizards'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import type { Figure } from './figures'
import { timeKey } from './inPage'

export async function measureCopySearch(app: App): Promise<Figure[]> {
  const [unit] = app.site.units
  const wizard = copyWizard(app.page)
  const { name = '' } = unit.scan().find(({ bpidx, onln }) => bpidx && onln === '1') ?? {}
  unit.device(name).parameterCount = 1000
  unit.record.durations = { loadSource: 0 }

  await enter(app, QUICK_SETUP)
  await wizard.open()
  await wizard.chooseSource(name)
  await wizard.goTo('parameters')
  await wizard.rows.first().waitFor()

  const countReads = () =>
    unit.commands('read_list').filter(({ attributes }) => attributes.index === '6').length
  // Taken after the first rows are shown, so that reads made before then are subtracted.
  const readsBefore = countReads()
  await wizard.search.fill('e')
  await wizard.rows.first().waitFor()
  const keys: number[] = []
  // Typed after 'e', these leave '', 'r', 'r0', 'r', '', '9' and '99', so the search both narrows
  // and widens.
  for (const key of ['Backspace', 'r', '0', 'Backspace', 'Backspace', '9', '9']) {
    keys.push(await timeKey(wizard.search, key))
  }

  return [
    { name: 'Search of 1,000 parameters: pages read', value: countReads() - readsBefore, aim: 20 },
    { name: '  slowest further key', value: Math.max(...keys), unit: 'ms', aim: 50 },
  ]
}
