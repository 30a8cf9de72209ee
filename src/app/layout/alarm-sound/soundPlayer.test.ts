import { afterEach, expect, test, vi } from 'vitest'
import { soundPlayer } from './soundPlayer'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** An element whose host takes longer for the file than the sound takes to repeat. */
class SlowAudio {
  paused = true
  readyState = 0
  timer = this.ask()

  ask() {
    return setTimeout(() => (this.readyState = 4), 25_000)
  }

  load() {
    clearTimeout(this.timer)
    this.timer = this.ask()
    this.paused = true
  }

  async play() {
    this.paused = false
    await vi.waitUntil(() => this.readyState, { timeout: 60_000 })
  }
}

test('a file that comes slowly is not asked for over and over', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('Audio', SlowAudio)
  const heard = vi.fn()
  for (let repetition = 0; repetition < 6; repetition++) {
    void soundPlayer.play().then(heard)
    await vi.advanceTimersByTimeAsync(10_000)
  }
  expect(heard).toHaveBeenCalled()
})
