import { createContext, type PropsWithChildren, type ReactNode, use } from 'react'
import { createHashRouter, RouterProvider } from 'react-router'
import { numberTypedEntries } from './numberTypedEntries'

const ContentContext = createContext<ReactNode>(null)

const noteEntry = numberTypedEntries()
// Outside React, which in strict mode would make two that both follow the browser's history.
const router = createHashRouter([{ path: '*', Component: () => use(ContentContext) }])
router.subscribe(noteEntry)

/** Stands in for `HashRouter`, which cannot block a navigation. The routes are its children's. */
export function DataHashRouter({ children }: PropsWithChildren) {
  return (
    <ContentContext value={children}>
      {/* In a transition the former screen would go on answering clicks until the next is drawn. */}
      <RouterProvider router={router} useTransitions={false} />
    </ContentContext>
  )
}
