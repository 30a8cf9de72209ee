import { expect, test } from 'vitest'
import { type InstallSigns, type InstallVerdict, judgeInstall } from './installVerdict'

const NOW = Date.now()
const ago = (seconds: number) => NOW - seconds * 1000
const NEW = { former: '5.3', told: '5.4' }
const FORMER = { former: '5.3', told: '5.3' }
const UNREAD = { former: '5.3' }
const RESTARTED = { hasLostSession: true }

// The first row that fits counts.
test.each<[string, Omit<InstallSigns, 'hasSession'>, InstallVerdict]>([
  ['the new version', { version: NEW }, 'installed'],
  ['the same beside a refusal', { version: NEW, refusedAt: ago(999) }, 'installed'],

  ['the former one after a restart', { version: FORMER, ...RESTARTED, upSince: ago(59) }, 'open'],
  ['... for a minute', { version: FORMER, ...RESTARTED, upSince: ago(60) }, 'unchanged'],
  ['... away again', { version: FORMER, ...RESTARTED, refusedAt: ago(999) }, 'open'],

  ['the former one, refused', { version: FORMER, refusedAt: ago(119), upSince: ago(999) }, 'open'],
  ['... for two minutes', { version: FORMER, refusedAt: ago(120), upSince: ago(0) }, 'refused'],
  ['... and restarting at last', { version: FORMER, refusedAt: ago(999) }, 'open'],

  ['the former one, accepted', { version: FORMER, isAccepted: true, upSince: ago(999) }, 'open'],
  ['none yet', { version: UNREAD, ...RESTARTED, refusedAt: ago(999), upSince: ago(999) }, 'open'],

  ['nothing, refused', { refusedAt: ago(0), ...RESTARTED, upSince: ago(0) }, 'refused'],
  ['nothing, accepted', { isAccepted: true }, 'open'],
  ['... and answering', { isAccepted: true, upSince: ago(0) }, 'installed'],
  ['nothing, restarted', RESTARTED, 'open'],
  ['... and answering', { ...RESTARTED, upSince: ago(0) }, 'installed'],
  ['nothing at all', { upSince: ago(999) }, 'open'],
])('a unit that tells %s: %j', (_, signs, verdict) => {
  expect(judgeInstall({ hasSession: true, ...signs }, NOW)).toBe(verdict)
})

test.each<[string, InstallSigns, InstallVerdict]>([
  ['an absence, of a unit with a session', { hasSession: true, wasAway: true }, 'open'],
  ['an absence, of any other', { hasSession: false, wasAway: true }, 'installed'],
  ['... while the command runs', { hasSession: false, wasAway: true, isUnderWay: true }, 'open'],
  ['code 100 without a session', { hasSession: false, hasLostSession: true }, 'open'],
])('what counts as a restart: %s', (_, signs, verdict) => {
  expect(judgeInstall({ ...signs, upSince: NOW }, NOW)).toBe(verdict)
})
