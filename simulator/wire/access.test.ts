/*
 * Checks who gets into a simulated unit: logins, session tokens, password changes and missing
 * rights, under the different security levels. Each test starts its own site, logs in for a token
 * and then sends commands, mostly comparing only the error code of the answer. In these answers 0
 * is success, 15 a failed authorization and 100 a session that is gone. Sessions age by the site's
 * own clock, which the tests advance instead of waiting.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { olderSite, oneUnitSite, twoUnitSite } from '../sites/smallSites'
import { USERS } from '../sites/users'
import type { RunningUnit } from '../startSite'
import { ask, exchange } from '../testClient'
import { SESSION_TIMEOUT } from './access'
import type { Fields } from './xml'

const { user, password } = USERS.supervisor

/**
 * Sends the credentials twice, because an enforcing unit reads them from the header and the other
 * levels read them from the attributes.
 */
async function logIn(unit: RunningUnit, account: { user: string; password: string }) {
  const { user, password } = account
  const headers = { 'rzhm-auth': `Basic ${btoa(`${user}:${password}`)}` }
  return (await exchange(unit, { action: 'getauth', user, password }, headers)).attributes
}

async function errorOf(unit: RunningUnit, fields: Fields, token?: string) {
  const headers = token ? { 'rzhm-auth': token } : {}
  return (await exchange(unit, { action: 'read_units', ...fields }, headers)).attributes.error
}

// The stale row shows the order of the checks. A compatible unit ignores the unknown token and
// accepts the password, a migration unit stops at the token with 100, and an enforcing unit
// objects to the credentials with 15 before it looks at the token. A compatible login issues no
// token, so there the token case goes out without a header.
test.each([
  [
    'compatible',
    { password: '0', wrongPassword: '15', token: '15', tokenAndWrong: '15', stale: '0' },
  ],
  [
    'migration',
    { password: '0', wrongPassword: '15', token: '0', tokenAndWrong: '0', stale: '100' },
  ],
  [
    'enforcing',
    { password: '15', wrongPassword: '15', token: '0', tokenAndWrong: '15', stale: '15' },
  ],
] as const)('what the level %s takes', async (security, expected) => {
  const [unit] = (await siteForTest(oneUnitSite({ security }))).units
  const token = (await logIn(unit, USERS.supervisor)).session_token

  expect({
    password: await errorOf(unit, { user, password }),
    wrongPassword: await errorOf(unit, { user, password: 'x' }),
    token: await errorOf(unit, {}, token),
    tokenAndWrong: await errorOf(unit, { user, password: 'x' }, token),
    stale: await errorOf(unit, { user, password }, 'stale'),
  }).toEqual(expected)
})

test('a login tells the kinds of user apart, and is no error when refused', async () => {
  const [unit] = (await siteForTest(oneUnitSite({ security: 'enforcing' }))).units

  expect(await logIn(unit, USERS.manager)).toMatchObject({ authorization: '1', authtype: '446208' })
  expect(await logIn(unit, USERS.refused)).toEqual({
    error: '0',
    authorization: '0',
    authtype: '0',
  })
  expect(await logIn(unit, USERS.expired)).toMatchObject({ authtype: '-1' })
  // Wrong credentials are a regular answer with zeros, but under this level a login without its
  // header is refused outright.
  expect((await ask(unit, 'getauth')).attributes.error).toBe('15')
})

test('plain HTTP gets no token, and an older unit has no metadata', async () => {
  const [unit] = (await siteForTest({ ...oneUnitSite(), protocol: 'http:' })).units
  const [older] = (await siteForTest(olderSite())).units

  expect(await logIn(unit, USERS.supervisor)).not.toHaveProperty('session_token')
  expect((await fetch(`${unit.baseUrl}/metadata.json`)).status).toBe(200)
  expect((await fetch(`${older.baseUrl}/metadata.json`)).status).toBe(404)
})

test('a session is good for one unit, and background polls do not keep it alive', async () => {
  const site = await siteForTest(twoUnitSite())
  const [main, annex] = site.units
  const token = (await logIn(main, USERS.supervisor)).session_token
  // Each unit keeps its own sessions, so the annex does not know this token.
  expect(await errorOf(annex, {}, token)).toBe('100')

  const errors = []
  // The first command renews the session. The next comes 0.6 of the timeout later and passes, but
  // does not renew, so the last finds 1.2 timeouts gone by.
  for (const session_update of [undefined, 'no', 'no']) {
    site.advanceClock(0.6 * SESSION_TIMEOUT)
    errors.push(await errorOf(main, { session_update }, token))
  }
  expect(errors).toEqual(['0', '0', '100'])
})

test('sessions that nobody ends do not pile up', async () => {
  const site = await siteForTest(oneUnitSite())
  const [unit] = site.units
  await logIn(unit, USERS.supervisor)
  // One millisecond more, since a session of exactly the timeout's age still counts.
  site.advanceClock(SESSION_TIMEOUT + 1)
  const { session_token } = await logIn(unit, USERS.supervisor)

  expect([...unit.sessions.keys()]).toEqual([session_token])
})

test('a session can be cleared twice', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const token = (await logIn(unit, USERS.supervisor)).session_token
  // The undefined action displaces the default read_units, so that the command is known by its
  // session_cmd.
  const clear = () => errorOf(unit, { action: undefined, session_cmd: 'clear' }, token)

  expect([await clear(), await clear(), await errorOf(unit, {}, token)]).toEqual(['0', '0', '100'])
})

test('the token of an expired login serves only to change the password', async () => {
  const site = await siteForTest(twoUnitSite({ security: 'enforcing', strongPasswords: true }))
  const [main, annex] = site.units
  const { user, password: old_password } = USERS.expired
  const token = (await logIn(main, USERS.expired)).session_token
  const change = async (password: string) => {
    const fields = { action: 'change_password', user, old_password, password }
    return (await exchange(main, fields, { 'rzhm-auth': token })).attributes.return_code
  }

  expect(await errorOf(main, {}, token)).toBe('15')
  // The rejected attempt leaves the session open, so the same token serves for the second. The
  // colon in the new password also tests how the login header is split.
  expect([await change('weak'), await change('Str0ng:enough')]).toEqual(['1', '0'])
  // The changed password has to work on both units, though only the main one was told.
  for (const unit of [main, annex]) {
    expect(await logIn(unit, { user, password: 'Str0ng:enough' })).toHaveProperty(
      'authorization',
      '1',
    )
  }
  // The change must stay within this site, because other tests start from the same USERS.
  expect(USERS.expired.password).toBe(old_password)
})

test('a store manager may not maintain the system', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const { user, password } = USERS.manager

  expect(await errorOf(unit, { user, password, action: 'force_reset' })).toBe('15')
  // The log entry gets its user only once authorization has passed, so the refusal came from the
  // later check of rights.
  expect(unit.log).toMatchObject([{ action: 'force_reset', user, error: '15', secure: true }])
})
