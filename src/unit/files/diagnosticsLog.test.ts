import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { fetchDiagnosticsLog } from './diagnosticsLog'

test('the log arrives as rows, and a refusal fails the read', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  const key = ['diagnostics', user.user, user.password, 'ger', url] as const

  const [first] = await fetchDiagnosticsLog(key)
  expect(Object.keys(first ?? {}).join(' ')).toBe(
    'applicationname applicationversion logmessage eventtypedesc logtimestamp',
  )
  expect(main.commands('export_diagnostic_log')).toMatchObject([{ attributes: { lang: 'ger' } }])

  main.trouble('operation-failed')
  await expect(fetchDiagnosticsLog(key)).rejects.toThrow('Operation failed')
})
