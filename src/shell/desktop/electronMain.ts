import { join } from 'node:path'
import { app, BrowserWindow, shell } from 'electron'
import { createWindow } from './createWindow'
import type { DesktopHost } from './desktopHost'
import { readLaunch } from './launch'

const electronHost: DesktopHost = {
  async openWindow({ iconPath, pageArguments, ...look }) {
    await app.whenReady()
    const window = new BrowserWindow({
      ...look,
      icon: iconPath,
      show: false,
      webPreferences: {
        preload: join(app.getAppPath(), 'electronPreload.cjs'),
        additionalArguments: pageArguments,
        webSecurity: true,
        allowRunningInsecureContent: false,
        contextIsolation: true,
        nodeIntegration: false,
        sandbox: true,
      },
    })
    keepForeignPagesOut(window)
    return {
      onFirstPaint: (listener) => window.once('ready-to-show', listener),
      show: () => window.show(),
      setMenuBarVisible: (isVisible) => window.setMenuBarVisibility(isVisible),
      load: (url) => window.loadURL(url).catch(fail),
      openDeveloperTools: () => window.webContents.openDevTools(),
    }
  },
}

app.on('window-all-closed', () => app.quit())
createWindow(electronHost, readLaunch(app.getAppPath())).catch(fail)

/** Any page in this window would run the preload and get the constants: links go to the browser. */
function keepForeignPagesOut({ webContents }: BrowserWindow) {
  const withoutRoute = (url: string) => url.replace(/[?#].*/, '')
  const openInBrowser = (url: string) => /^https?:/.test(url) && shell.openExternal(url)

  webContents.setWindowOpenHandler(({ url }) => {
    openInBrowser(url)
    return { action: 'deny' }
  })
  webContents.on('will-navigate', (event) => {
    if (withoutRoute(event.url) === withoutRoute(webContents.getURL())) return
    event.preventDefault()
    openInBrowser(event.url)
  })
}

function fail(error: Error) {
  console.error(`The window could not be opened: ${error.message}`)
  app.exit(1)
}
