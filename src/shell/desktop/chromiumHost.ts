import { spawn } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { collectConstants } from './collectConstants'
import type { DesktopHost, WindowOptions } from './desktopHost'
import { connectDevTools } from './devToolsPipe'

interface Chromium {
  programPath: string
  /** Its own profile, so that the user's browser neither shares the stores nor takes the window. */
  profileDirectory: string
  furtherArguments: string[]
  onExit: (code: number) => void
}

/**
 * An installed Chromium as an application window. Such a window cannot be hidden and has no menu
 * bar: until the first paint it is an empty surface in the background colour.
 */
export function createChromiumHost(chromium: Chromium): DesktopHost {
  return {
    async openWindow(options) {
      const { send, messages } = startChromium(chromium, options)
      const targetId = await new Promise<string>((resolve, reject) => {
        messages.on('Target.targetCreated', ({ targetInfo }) => {
          if (targetInfo.type === 'page') resolve(targetInfo.targetId)
        })
        send('Target.setDiscoverTargets', { discover: true }).catch(reject)
      })
      // On macOS the browser would outlive its last window, and this program with it.
      messages.on('Target.targetDestroyed', async () => {
        const { targetInfos } = await send<{ targetInfos: { type: string }[] }>('Target.getTargets')
        if (!targetInfos.some(({ type }) => type === 'page')) await send('Browser.close')
      })
      const { sessionId } = await send<{ sessionId: string }>('Target.attachToTarget', {
        targetId,
        flatten: true,
      })
      const tellPage = (method: string, params?: object) =>
        send(method, params, sessionId).catch((error) => console.error(error.message))
      await tellPage('Page.enable')

      return {
        onFirstPaint: (listener) => messages.once('Page.domContentEventFired', listener),
        show: () => tellPage('Page.bringToFront'),
        setMenuBarVisible: () => {},
        async load(url) {
          const source = publishConstants(options.pageArguments, url)
          await tellPage('Page.addScriptToEvaluateOnNewDocument', { source })
          await tellPage('Page.navigate', { url })
          // Or "back" would lead from the first screen to the empty surface.
          messages.once('Page.domContentEventFired', () => tellPage('Page.resetNavigationHistory'))
        },
        openDeveloperTools: () =>
          send('Target.openDevTools', { targetId }).catch((error) => console.error(error.message)),
      }
    },
  }
}

function startChromium(
  chromium: Chromium,
  { title, width, height, backgroundColor }: WindowOptions,
) {
  const surface = `<title>${title.replace(/[&<]/g, (sign) => `&#${sign.charCodeAt(0)};`)}</title><body bgcolor="${backgroundColor}">`
  const browser = spawn(
    chromium.programPath,
    [
      `--app=data:text/html;charset=utf-8,${encodeURIComponent(surface)}`,
      `--window-size=${width},${height}`,
      `--user-data-dir=${chromium.profileDirectory}`,
      '--remote-debugging-pipe',
      // Lets a page at a file address load its module scripts and the flags file. Requests to units
      // remain cross-origin requests under all the usual rules.
      '--allow-file-access-from-files',
      '--autoplay-policy=no-user-gesture-required',
      '--no-default-browser-check',
      ...chromium.furtherArguments,
    ],
    { stdio: ['ignore', 'ignore', 'inherit', 'pipe', 'pipe'] },
  )
  browser.on('exit', (code) => chromium.onExit(code ?? 1))
  return connectDevTools(browser.stdio[3] as Writable, browser.stdio[4] as Readable)
}

/** The script runs before every page in the window, so it checks which page it is in. */
function publishConstants(pageArguments: string[], pageUrl: string) {
  return `if (location.href.replace(/[?#].*/, '') === new URL(${JSON.stringify(pageUrl)}).href) {
    const value = Object.freeze(${JSON.stringify(collectConstants(pageArguments))})
    Object.defineProperty(window, 'desktopConstants', { value })
  }`
}
