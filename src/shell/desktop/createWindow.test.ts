import { expect, test } from 'vitest'
import { collectConstants } from './collectConstants'
import { createWindow } from './createWindow'
import type { WindowOptions } from './desktopHost'
import type { Launch } from './launch'

async function open(launch: Partial<Launch>) {
  const calls: string[] = []
  const seen: { options?: WindowOptions; paint?: () => void } = {}
  await createWindow(
    {
      async openWindow(options) {
        seen.options = options
        return {
          onFirstPaint: (paint) => Object.assign(seen, { paint }),
          show: () => calls.push('show'),
          setMenuBarVisible: (isVisible) => calls.push(`menu ${isVisible}`),
          load: (url) => calls.push(`load ${url}`),
          openDeveloperTools: () => calls.push('tools'),
        }
      },
    },
    { appDirectory: '/opt/My App', envVars: [], isDebug: false, ...launch },
  )
  return { calls, ...seen }
}

test('the packaged page is loaded without menu or tools, and shown at its first paint', async () => {
  const { calls, paint } = await open({})
  // On Windows the address has a drive.
  const address = /^load file:\/\/\/(\w:\/)?opt\/My%20App\/index\.html$/
  expect(calls).toEqual(['menu false', expect.stringMatching(address)])
  paint?.()
  expect(calls.at(-1)).toBe('show')
})

test('a debug run on the development server gets menu and tools', async () => {
  const { calls } = await open({ isDebug: true, devServerUrl: 'http://localhost:5173/' })
  expect(calls).toEqual(['menu true', 'load http://localhost:5173/', 'tools'])
})

test.each([
  [[], 'Quillary-Web'],
  [['QYW_APP_WEBSITE_NAME='], 'Quillary-Web'],
  [['QYW_APP_EXPERIMENTAL=true', 'QYW_APP_WEBSITE_NAME=Store=7'], 'Store'],
])('the settings %j title the window "%s"', async (envVars, title) => {
  expect((await open({ envVars })).options?.title).toBe(title)
})

test('the page gets the directory and every setting whole, and nothing else', async () => {
  const envVars = [
    'QYW_APP_AZURE_TOKEN=?sig=a--b=',
    'qyw_app_experimental=no',
    'QYW_APP_EXPERIMENTAL=true',
    'QYW_APP_ARCHIVE_URL',
  ]
  const { options } = await open({ envVars })

  expect(collectConstants(['host', '--lang=en', ...(options?.pageArguments ?? [])])).toEqual({
    QYW_APP_DESKTOP_STATIC_PATH: '/opt/My App',
    QYW_APP_AZURE_TOKEN: '?sig=a--b=',
    QYW_APP_EXPERIMENTAL: 'true',
    QYW_APP_ARCHIVE_URL: '',
  })
})
