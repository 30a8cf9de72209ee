/** The model changes in place, so an open editor listens in order to redraw. */
export class Subscribable {
  readonly #subscribers = new Set<() => void>()

  subscribe(callback: () => void) {
    this.#subscribers.add(callback)
    return { unsubscribe: () => void this.#subscribers.delete(callback) }
  }

  notify() {
    for (const callback of [...this.#subscribers]) callback()
  }
}
