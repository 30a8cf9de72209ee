import { type ComponentType, lazy } from 'react'

const listeners = new Set<() => void>()

/** React's `lazy` for a named export: `lazyComponent(async () => (await import('./A')).A)`. */
export function lazyComponent<Props>(load: () => Promise<ComponentType<Props>>) {
  return lazy(async () => {
    const component = await load()
    // In a task of its own, by which React knows that the component is there.
    for (const listener of listeners) setTimeout(listener)
    return { default: component }
  })
}

/** Gives the call that ends the listening. */
export function onComponentLoaded(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
