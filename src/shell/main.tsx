import '@/lib/olderBrowsers'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { allowSoundAtFirstPress } from '@/app/layout/alarm-sound/soundPlayer'
import { initMessages } from '@/runtime/messages/i18n'
import { showLoadFailure } from '@/runtime/routing/LazyPart'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { App } from './App'
import { registerServiceWorker } from './service-worker/registerServiceWorker'

initMessages()
if (!isDesktopPackage) removeEnvRecord()
allowSoundAtFirstPress()

// Or a script that its host no longer has could pass for a unit that does not answer.
addEventListener('vite:preloadError', showLoadFailure)

// No screen takes a file that is dropped on it, and the browser would open it in place of the program.
for (const type of ['dragover', 'drop'] as const) addEventListener(type, refuseFiles)

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <App />
  </StrictMode>,
)

// Only a build has a worker script.
if (!window.desktopConstants && import.meta.env.PROD) registerServiceWorker()

function refuseFiles(event: DragEvent) {
  const { defaultPrevented, dataTransfer } = event
  if (defaultPrevented || !dataTransfer?.types.includes('Files')) return
  event.preventDefault()
  dataTransfer.dropEffect = 'none'
}

/** The settings have been read by now, and some of them are tokens. */
function removeEnvRecord() {
  for (const key in window.env) delete window.env[key]
  Reflect.deleteProperty(window, 'env')
}
