import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { persistentStore } from '@/lib/stores'
import {
  type AlarmPreferences,
  completeAlarmPreferences,
  readAlarmPreference,
  readIsSoundOn,
  saveAlarmPreference,
} from '@/runtime/alarms/alarmPreferences'
import { resetProxyConfig, setProxyConfig } from '@/unit/wire/proxy'
import { createAlarmSound, MUTE_TIME_MS } from './alarmSound'

const IP = 'store.test'
const ON = { value: '1', label: 'Yes' }

beforeEach(() => {
  vi.useFakeTimers()
  persistentStore.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function startSound(stored: AlarmPreferences = {}, isPageReloaded = false) {
  saveAlarmPreference(IP, stored)
  const player = { play: vi.fn(async () => {}), stop: vi.fn() }
  const sound = createAlarmSound(IP, player, isPageReloaded)
  const stop = sound.start()
  async function pollAfter(milliseconds: number, action_number = '3') {
    await vi.advanceTimersByTimeAsync(milliseconds)
    sound.hear([{ action_number }])
    return player.play.mock.calls.length
  }
  return { sound, player, stop, pollAfter }
}

test.for<[AlarmPreferences, string, boolean]>([
  [{}, '3', true],
  [{ actionCodes: '128' }, '8', true],
  [{ actionCodes: '251' }, '3', false],
  [{ actionCodes: '-1' }, '3', false],
  [{ actionCodes: '511' }, '9', false],
  [{}, '0', false],
  [{}, 'x', false],
  [{ alarmSoundEnable: { value: '0', label: 'No' } }, '3', false],
])('with %j, the action number %s sounds: %s', async ([stored, actionNumber, isHeard]) => {
  const { sound, pollAfter } = startSound(stored)
  expect(await pollAfter(10_000, actionNumber)).toBe(Number(isHeard))
  expect(sound.isAudible()).toBe(isHeard)
})

test('it sounds at most every ten seconds, but a refused sound does not count', async () => {
  const { player, pollAfter } = startSound()
  expect([await pollAfter(9_999), await pollAfter(1), await pollAfter(0)]).toEqual([0, 1, 1])

  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  player.play.mockRejectedValueOnce('not allowed')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(warn).toHaveBeenCalledWith('Playback failed:', 'not allowed')
  expect([await pollAfter(1), await pollAfter(1)]).toEqual([3, 3])
})

test('a sound that gives way to the next one does not bring a third early', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { player, pollAfter } = startSound()
  let abort = () => {}
  player.play.mockReturnValueOnce(new Promise((_, reject) => (abort = reject)))
  player.play.mockImplementationOnce(async () => abort())
  expect([await pollAfter(10_000), await pollAfter(10_000), await pollAfter(1)]).toEqual([1, 2, 2])
})

test('a clock that is set back does not silence it', async () => {
  const { pollAfter } = startSound()
  await pollAfter(10_000)
  vi.setSystemTime(Date.now() - 60 * 60_000)
  expect(await pollAfter(10_000)).toBe(2)
})

test('it repeats without further answers, until the alarms or the login end', async () => {
  const [ended, loggedOut] = [startSound(), startSound()]
  for (const { sound } of [ended, loggedOut]) sound.hear([{ action_number: '3' }])
  await vi.advanceTimersByTimeAsync(30_000)
  ended.sound.hear([])
  loggedOut.stop()
  await vi.advanceTimersByTimeAsync(30_000)
  for (const { player } of [ended, loggedOut]) expect(player.play).toHaveBeenCalledTimes(3)
})

test('a mute stops the sound and ends by itself', async () => {
  const { sound, player, pollAfter } = startSound()
  sound.mute()
  expect(player.stop).toHaveBeenCalled()
  expect(await pollAfter(MUTE_TIME_MS - 1)).toBe(0)
  expect(readAlarmPreference(IP, 'muteAlarm')).toBe('true')

  await vi.advanceTimersByTimeAsync(1)
  expect(player.play).toHaveBeenCalledOnce()
  expect(readAlarmPreference(IP, 'muteAlarm')).toBe('false')
})

test('a mute from an earlier login ends too, and a reload ends it at once', async () => {
  const later = startSound({ muteAlarm: 'true' })
  const reloaded = startSound({ muteAlarm: 'true' }, true)
  expect([await later.pollAfter(10_000), await reloaded.pollAfter(0)]).toEqual([0, 1])
  expect(await later.pollAfter(MUTE_TIME_MS)).toBeGreaterThan(0)
})

test('nothing sounds on the login page when a mute runs out there', async () => {
  const { sound, player, stop, pollAfter } = startSound()
  sound.mute()
  await pollAfter(0)
  stop()
  await vi.advanceTimersByTimeAsync(MUTE_TIME_MS)
  expect(player.play).not.toHaveBeenCalled()
})

test('each address has its own preferences, and damaged ones count as none', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const damaged of ['{', '{}', '[null]']) {
    persistentStore.set('alarmPref', damaged)
    saveAlarmPreference(IP, { actionCodes: '4' })
    saveAlarmPreference('other.test', { muteAlarm: 'true' })
    completeAlarmPreferences(IP, ON)
    expect(persistentStore.getJson('alarmPref')).toEqual([
      { ip: 'other.test', muteAlarm: 'true' },
      { ip: IP, alarmSoundEnable: ON, actionCodes: '4' },
    ])
  }
})

test.for(['deviceGuid', 'siteId'])(
  'behind the cloud proxy, stores with the same address differ by their %s',
  (name) => {
    onTestFinished(resetProxyConfig)
    const follow = (id: string, token: string) =>
      setProxyConfig({ proxyAddress: 'proxy.test', token, [name]: id })
    const switchOff = () =>
      saveAlarmPreference(IP, { alarmSoundEnable: { value: '0', label: 'No' } })
    switchOff()
    follow('harbour', 'first')
    expect(readIsSoundOn(IP)).toBe(true)
    switchOff()
    follow('hilltop', 'second')
    expect(readIsSoundOn(IP)).toBe(true)
    follow('harbour', 'third')
    expect(readIsSoundOn(IP)).toBe(false)
    resetProxyConfig()
    expect(readIsSoundOn(IP)).toBe(false)
  },
)
