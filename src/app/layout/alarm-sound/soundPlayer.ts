import { staticFileUrl } from '@/runtime/settings/settings'
import type { SoundPlayer } from './alarmSound'

const SOUND_FILE = 'static/media/alarm.f2f198de.mp3'
const PRESSES = ['click', 'keydown']

/** One for the page: Safari lets an element sound by itself only if a press once loaded or played it. */
let audio: HTMLAudioElement | undefined
/** How many repetitions in a row have found the last sound still waiting for its file. */
let waits = 0

/** Call it while the page is seen: a hidden one that has played nothing yet loads no sound. */
export function loadSound(): HTMLAudioElement {
  audio ??= new Audio(staticFileUrl(SOUND_FILE))
  // Or a file that once failed would never play.
  if (audio.error) audio.load()
  return audio
}

export const soundPlayer: SoundPlayer = {
  play() {
    const sound = loadSound()
    waits = !sound.paused && !sound.readyState ? waits + 1 : 0
    // A request that hangs would silence all sounds to come. The new one gets three repetitions, or
    // a host that is only slow would be asked over and over and never heard.
    if (waits % 3 === 1) sound.load()
    sound.currentTime = 0
    return sound.play()
  },
  stop: () => audio?.pause(),
}

/** From the start of the page, since its first press is mostly one on the login page. */
export function allowSoundAtFirstPress() {
  for (const press of PRESSES) addEventListener(press, allowSound, true)
}

function allowSound() {
  // Escape is no press to a browser. Older ones do not say what is.
  if (navigator.userActivation?.isActive === false) return
  for (const press of PRESSES) removeEventListener(press, allowSound, true)
  const sound = loadSound()
  if (sound.paused) sound.load()
}
