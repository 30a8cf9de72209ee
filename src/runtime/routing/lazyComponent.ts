import type { ComponentType } from 'react'
import { lazyPiece } from '@/design/components/page-state/lazyPiece'

const listeners = new Set<() => void>()

/** Loaded on first use: `lazyComponent(async () => (await import('./A')).A)`. */
export function lazyComponent<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  return lazyPiece(async () => {
    const component = await load()
    // In a task of its own, by which React knows that the component is there.
    for (const listener of listeners) setTimeout(listener)
    return component
  })
}

/** Gives the call that ends the listening. */
export function onComponentLoaded(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
