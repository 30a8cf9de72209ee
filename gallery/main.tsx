/*
 * Shows the examples of the design system, one gallery page at a time. The hash of the location
 * names the page, so a click on a link changes the hash, and that renders the examples of the
 * newly named module, which is loaded on its first visit.
 */
import { type ComponentType, StrictMode, Suspense, use, useSyncExternalStore } from 'react'
import { createRoot } from 'react-dom/client'
import { MemoryRouter } from 'react-router'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { initMessages } from '@/runtime/messages/i18n'

type Examples = Record<string, ComponentType>

/** One page per `Name.gallery.tsx` in the design system; each of its exports is an example. */
const pages = new Map(
  Object.entries(import.meta.glob<Examples>('../src/design/**/*.gallery.tsx')).map(
    ([path, load]) => [path.replace(/.*\/|\.gallery\.tsx$/g, ''), load],
  ),
)
const names = [...pages.keys()].sort()
/**
 * Keeps the promise of each visited page, because use needs the same promise on a repeated render;
 * a new one would suspend again.
 */
const loaded = new Map<string, Promise<Examples>>()

initMessages()
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <ThemeProvider theme={defaultTheme}>
      <MemoryRouter>
        <Gallery />
      </MemoryRouter>
    </ThemeProvider>
  </StrictMode>,
)

function Gallery() {
  // Without a hash the first name in the sorted list is shown.
  const current = useSyncExternalStore(onHashChange, () => location.hash.slice(1) || names[0] || '')
  return (
    <>
      <nav className="gallery-pages">
        {names.map((name) => (
          <a key={name} href={`#${name}`} aria-current={name === current ? 'page' : undefined}>
            {name}
          </a>
        ))}
      </nav>
      <main className="gallery-examples">
        <Suspense>
          <Page key={current} name={current} />
        </Suspense>
      </main>
    </>
  )
}

function Page({ name }: { name: string }) {
  // A name without a page gives no examples instead of an error.
  const examples = loaded.get(name) ?? pages.get(name)?.() ?? Promise.resolve({})
  loaded.set(name, examples)
  // A title is split where a capital follows a small letter: 'WithIcon' becomes 'With Icon'.
  return Object.entries<ComponentType>(use(examples)).map(([title, Example]) => (
    <section key={title}>
      <h2>{title.replace(/([a-z])([A-Z])/g, '$1 $2')}</h2>
      <Example />
    </section>
  ))
}

function onHashChange(notify: () => void) {
  addEventListener('hashchange', notify)
  return () => removeEventListener('hashchange', notify)
}
