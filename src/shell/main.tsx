import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { initMessages } from '@/runtime/messages/i18n'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { App } from './App'
import { registerServiceWorker } from './service-worker/registerServiceWorker'

initMessages()
if (!isDesktopPackage) removeEnvRecord()

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <App />
  </StrictMode>,
)

// Only a build has a worker script.
if (!window.desktopConstants && import.meta.env.PROD) registerServiceWorker()

/** The settings have been read by now, and some of them are tokens. */
function removeEnvRecord() {
  for (const key in window.env) delete window.env[key]
  Reflect.deleteProperty(window, 'env')
}
