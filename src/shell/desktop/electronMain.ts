import { join } from 'node:path'
import { app, BrowserWindow, dialog, shell } from 'electron'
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
    askBeforeLeavingGuardedPage(window)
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

/** A browser asks this itself. Without it the window would refuse to close or reload, silently. */
function askBeforeLeavingGuardedPage(window: BrowserWindow) {
  window.webContents.on('will-prevent-unload', (event) => {
    const [stay, leave] = [0, 1]
    const choice = dialog.showMessageBoxSync(window, {
      type: 'warning',
      message: 'Leave this page?',
      detail: 'Work that is under way will be broken off, and unsaved changes will be lost.',
      buttons: ['Stay', 'Leave'],
      defaultId: stay,
      cancelId: stay,
    })
    // What this prevents is the page's refusal.
    if (choice === leave) event.preventDefault()
  })
}

function fail(error: Error) {
  console.error(`The window could not be opened: ${error.message}`)
  app.exit(1)
}
