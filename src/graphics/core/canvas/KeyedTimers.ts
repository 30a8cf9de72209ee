/** One-shot timers by name. Each canvas has its own, so that all of them end with it. */
export class KeyedTimers {
  private readonly timers = new Map<string, number>()

  startKeyedTimeout(key: string, milliseconds: number, callback: () => void) {
    this.stopKeyedTimeout(key)
    this.timers.set(key, window.setTimeout(callback, milliseconds))
  }

  stopKeyedTimeout(key: string) {
    clearTimeout(this.timers.get(key))
    this.timers.delete(key)
  }

  stopAll() {
    for (const key of this.timers.keys()) this.stopKeyedTimeout(key)
  }
}
