import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { i18nInstance } from '@/runtime/messages/i18n'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { ModuleAppShell } from './ModuleAppShell'

const SESSION = { AuthLevel: '255', User: 'Ann', Password: 'p', Language: 'esp' }
let departures: string[]

function Module() {
  return <p>{`${useAuth().user?.user} at ${useXmlUrl().ip}`}</p>
}

function open(entries: Record<string, string>) {
  Object.assign(sessionStorage, entries)
  return render(
    <ModuleAppShell name="Copy wizard">
      <Module />
    </ModuleAppShell>,
  )
}

beforeEach(() => {
  departures = []
  navigation.onnavigate = (event) => {
    event.preventDefault()
    departures.push(new URL(event.destination.url).pathname)
  }
})

afterEach(async () => {
  navigation.onnavigate = null
  sessionStorage.clear()
  vi.restoreAllMocks()
  await i18nInstance.changeLanguage('en')
})

test('the module is shown in the stored session once the probe has ended, even in failure', async () => {
  let failProbe = () => {}
  const fetch = vi.spyOn(window, 'fetch').mockReturnValue(
    new Promise((_, reject) => {
      failProbe = reject
    }),
  )
  await open({ ...SESSION, unitXMLURL: 'https://127.0.0.1:8443/xml.cgi' })
  const module = page.getByText('Ann at 127.0.0.1:8443')
  expect(fetch.mock.calls.map(([url]) => url)).toContain('http://127.0.0.1:8443/metadata.json')
  expect(module.query()).toBeNull()

  failProbe()
  await expect.element(module).toBeVisible()
  expect(i18nInstance.language).toBe('es')

  await page.getByTitle('Log out').click()
  expect(sessionStorage).toHaveLength(0)
  expect(departures).toEqual(['/index.html'])
})

test('without a unit address it says what is missing', async () => {
  await open(SESSION)
  await expect.element(page.getByText('No unitXMLURL in browser session storage.')).toBeVisible()
})

test('without a user it leaves for the start page', async () => {
  await open({})
  expect(departures).toEqual(['/index.html'])
})
