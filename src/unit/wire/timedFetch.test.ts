import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { clearSession } from '../session/logout'
import { fetchText } from '../updates/latestSoftware'
import { sendMultiB64Command, sendXmlCommand, type XmlCommandOptions } from './command'
import { raiseLoginNumber } from './loginNumber'
import { probeUnitMetadata, readInstallationVersion } from './metadata'
import { NO_TIME_LIMIT, READ_TIME_LIMIT_MS, TimeLimitError } from './timeLimit'
import { getSessionTokens, setSessionToken } from './tokens'

const UNIT = 'http://unit.test'
const url = `${UNIT}/xml.cgi`

/** The requests that have gone out. Each has its headers at once, and its body when it is told. */
let sent: { url: string; body: string; finish: () => void }[]

beforeEach(() => {
  sent = []
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async (url: string, { signal, body }: RequestInit = {}) => {
    const answer = new ReadableStream({
      start(stream) {
        signal?.addEventListener('abort', () => stream.error(signal.reason))
        const finish = () => {
          stream.enqueue(new TextEncoder().encode('<resp error="0"/>'))
          stream.close()
        }
        sent.push({ url, body: decodeURIComponent(String(body)), finish })
      },
    })
    return new Response(answer)
  })
})

afterEach(async () => {
  // What still hangs would keep its place in the next test's queue.
  await vi.runAllTimersAsync()
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.restoreAllMocks()
  sessionStore.clear()
})

it.each([
  ['a command', READ_TIME_LIMIT_MS, () => send()],
  ['a command that names its limit', 90_000, () => send({ timeLimitMs: 90_000 })],
  [
    'a b64 run',
    READ_TIME_LIMIT_MS,
    () => sendMultiB64Command({ url, attributes: {}, multipleB64: '' }),
  ],
  ['a text of the update server', READ_TIME_LIMIT_MS, () => fetchText(`${UNIT}/latest.txt`)],
  ['the metadata probe', 3000, () => probeUnitMetadata(url)],
  ['the installed version', READ_TIME_LIMIT_MS, () => readInstallationVersion(url)],
])('%s whose body stalls ends after %i ms', async (_, limitMs, request) => {
  const ended = vi.fn()
  request().then(ended, ended)
  await vi.advanceTimersByTimeAsync(limitMs - 1)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toHaveBeenCalled()
})

it('waits for a command that names no limit', async () => {
  const reply = send({ timeLimitMs: NO_TIME_LIMIT })
  await vi.advanceTimersByTimeAsync(24 * 3600_000)
  sent[0]?.finish()
  await expect(reply).resolves.toMatchObject({ error: '0' })
})

it('a hung unit does not keep the tokens in the store after a logout', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  setSessionToken(UNIT, 'held')
  void clearSession()
  expect(getSessionTokens()).toEqual({})
})

it("a write that waits is not sent after its login, but the logout's command is", async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  setSessionToken(UNIT, 'held')
  void Promise.allSettled(Array.from({ length: 6 }, () => send()))
  const write = sendXmlCommand({ url, attributes: { action: 'write_list' } }).catch(String)
  void clearSession()
  raiseLoginNumber()

  await vi.advanceTimersByTimeAsync(READ_TIME_LIMIT_MS)
  expect(sent.slice(6).map(({ body }) => body)).toEqual([expect.stringContaining('"clear"')])
  expect(await write).toMatch('login has ended')
})

it('work that a logout has overtaken sends no further step, nor after the next login', async () => {
  const step = () => sendXmlCommand({ url, attributes: { user: 'Ann', password: 'secret' } })
  const twoSteps = step().then(step).catch(String)
  await clearSession()
  await expect(step()).rejects.toThrow('login has ended')

  raiseLoginNumber()
  sent[0]?.finish()
  expect(await twoSteps).toMatch('login has ended')
  expect(sent).toHaveLength(1)
})

it('lets no backlog grow behind a unit that answers nothing', async () => {
  // A host of its own, whose time-outs no other test has counted up.
  const url = 'http://hung.test/xml.cgi'
  void Promise.allSettled(Array.from({ length: 100 }, () => send({}, url)))
  const newest = sendXmlCommand({ url, attributes: { action: 'newest' } })

  await vi.advanceTimersByTimeAsync(2 * READ_TIME_LIMIT_MS)
  expect(sent.at(-1)?.body).toContain('newest')
  sent.at(-1)?.finish()
  await expect(newest).resolves.toMatchObject({ error: '0' })
})

it('sends the whole backlog to a unit that is only slow', async () => {
  const backlog = Promise.all(Array.from({ length: 30 }, () => send()))
  while (sent.length > 0) {
    await vi.advanceTimersByTimeAsync(READ_TIME_LIMIT_MS - 1000)
    for (const request of sent.splice(0)) request.finish()
    await vi.advanceTimersByTimeAsync(0)
  }
  expect(await backlog).toHaveLength(30)
})

it('keeps six under way to a unit, and counts the time of the next from its sending', async () => {
  const hung = Promise.allSettled(Array.from({ length: 6 }, () => send()))
  const seventh = send({ timeLimitMs: 1000 }, `${UNIT}:80/xml.cgi`)
  const other = send({ timeLimitMs: 60_000 }, `${UNIT}:81/xml.cgi`)
  await vi.advanceTimersByTimeAsync(READ_TIME_LIMIT_MS - 1)
  expect(sent.slice(6)).toMatchObject([{ url: `${UNIT}:81/xml.cgi` }])

  await vi.advanceTimersByTimeAsync(1000)
  expect(await hung).toEqual(
    Array(6).fill({ status: 'rejected', reason: expect.any(TimeLimitError) }),
  )
  for (const request of sent.slice(6)) request.finish()
  await Promise.all([seventh, other])

  // Failed or answered, each has given its place back.
  sent = []
  const next = Array.from({ length: 6 }, () => send())
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toHaveLength(6)
  for (const request of sent) request.finish()
  await Promise.all(next)
})

function send(cfg?: XmlCommandOptions, to = url) {
  return sendXmlCommand({ url: to, attributes: {}, cfg })
}
