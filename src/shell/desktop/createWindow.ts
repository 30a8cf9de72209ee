import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { prefixed } from '@/runtime/settings/settingKeys'
import type { DesktopHost } from './desktopHost'
import type { Launch } from './launch'

export async function createWindow(host: DesktopHost, launch: Launch) {
  const { appDirectory, envVars, isDebug, devServerUrl } = launch
  const window = await host.openWindow({
    title: envVars.find((entry) => entry.includes('WEBSITE_NAME'))?.split('=')[1] || 'Quillary-Web',
    width: 1280,
    height: 800,
    backgroundColor: '#f0f0f0',
    iconPath: join(appDirectory, 'icon.ico'),
    pageArguments: [`--${prefixed('DESKTOP_STATIC_PATH')}=${appDirectory}`, ...envVars],
  })
  window.onFirstPaint(() => window.show())
  window.setMenuBarVisible(isDebug)
  window.load(devServerUrl || pathToFileURL(join(appDirectory, 'index.html')).href)
  if (isDebug) window.openDeveloperTools()
}
