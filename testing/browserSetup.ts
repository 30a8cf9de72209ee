import { afterEach } from 'vitest'
import { page } from 'vitest/browser'
import '@/design/foundation/theme/fonts.css'
import '../gallery/gallery.css'
import { loadAllGlyphs } from '@/design/foundation/icons/glyphSet'
import { notification } from '@/design/foundation/notifications/notification'
import { initMessages } from '@/runtime/messages/i18n'

initMessages()
await loadAllGlyphs()

afterEach(async () => {
  // They lie outside what a test has drawn, and would stay for the next one.
  notification.destroy()
  if (innerWidth !== 1280 || innerHeight !== 800) await page.viewport(1280, 800)
})
