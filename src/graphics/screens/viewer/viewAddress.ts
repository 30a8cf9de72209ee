import { routes } from '@/runtime/routing/routes'

const { home, show } = routes.pages.graphicViewer

/** A unit view's id holds its file's name, with whatever characters that has. */
export function viewPathOf(id: string) {
  return show(encodeURIComponent(id))
}

/** What is no valid encoding is taken as it stands. */
export function viewIdOf(pathname: string): string | undefined {
  const segment = pathname.slice(home.length).split('/').find(Boolean)
  try {
    return segment && decodeURIComponent(segment)
  } catch {
    return segment
  }
}
