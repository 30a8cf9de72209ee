import { randomBytes } from 'node:crypto'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble, TroubleScope } from '../../../simulator/trouble'
import { logInToSite } from '../../../testing/logInToSite'
import { sendXmlCommand } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import { endLogin } from '../wire/loginNumber'
import { resetProxyConfig, setProxyConfig } from '../wire/proxy'
import { acrossGaps } from './acrossGaps'
import { downloadDatabase, exportDatabase, uploadDatabase } from './database'
import { uploadEdfFileChunks, uploadSoftwareFileChunks } from './packageUpload'
import { splitEvenly, uploadFileChunks } from './upload'

const time = vi.hoisted(() => ({ pauses: [] as number[], isStopped: false }))
vi.mock('@/lib/pause', async (original) => ({
  ...(await original<object>()),
  async pause(milliseconds: number) {
    time.pauses.push(milliseconds)
    if (time.isStopped) await new Promise(() => {})
  },
}))
vi.mock('../wire/command', { spy: true })
beforeEach(() => {
  Object.assign(time, { pauses: [], isStopped: false })
  vi.mocked(sendXmlCommand).mockClear()
})

/** Travels in four pieces. */
const CONTENT = randomBytes(300_000)
const BASE64 = CONTENT.toString('base64')
const CHUNKS = splitEvenly(BASE64)

type Site = Awaited<ReturnType<typeof logInToSite>>

/** Each gives what has arrived. */
const TRANSFERS = {
  async package({ main, url, user }: Site) {
    await uploadSoftwareFileChunks(url, user, CHUNKS, CONTENT.length)
    return main.files.get('user/smDownload.7z')
  },
  async 'device file'({ main, url, user }: Site) {
    const record = { name: 'a.ed3', b64: BASE64, size: BASE64.length, offset: CONTENT.length }
    await new Promise<true>((resolve, reject) =>
      uploadEdfFileChunks(record, url, user, ['a.ed3'], 1, () => {}, resolve, reject),
    )
    return main.files.get('user/a.ed3')
  },
  async 'small file'({ main, url, user }: Site) {
    await uploadFileChunks(url, user, CHUNKS, 'a.txt', CONTENT.length)
    return main.files.get('user/a.txt')
  },
  async 'database up'({ main, url, user, mainUnit }: Site) {
    await uploadDatabase('a', '', CONTENT.length, new Blob([CONTENT]), user, url, mainUnit)
    return main.database()
  },
  async 'database down'({ url, user, mainUnit: unit }: Site) {
    return Buffer.from(await downloadDatabase({ url, unit, user }), 'base64')
  },
  async 'export down'({ url, user, mainUnit: unit }: Site) {
    return Buffer.from(await exportDatabase({ url, unit, user }), 'base64')
  },
}
type Transfer = keyof typeof TRANSFERS

/** In `outcome`, an error stands for a transfer that failed. */
async function run(transfer: Transfer, trouble: Trouble, scope?: TroubleScope) {
  const isDown = transfer.endsWith('down')
  const site = await logInToSite(
    oneUnitSite(isDown ? { database: CONTENT, pieceSize: 75_000 } : {}),
  )
  site.main.trouble(trouble, scope)
  const outcome = TRANSFERS[transfer](site).then(
    (bytes) => (bytes?.equals(CONTENT) ? 'whole' : 'damaged'),
    (error: Error) => error,
  )
  return { main: site.main, outcome }
}

describe('a transfer of minutes', () => {
  test.each<[Transfer, Trouble, number]>([
    ['package', 'closed-connection', 0],
    ['package', 'closed-connection', 3],
    ['package', 'lost-answer', 0],
    ['package', 'lost-answer', 1],
    ['device file', 'closed-connection', 1],
    ['device file', 'lost-answer', 2],
    ['database up', 'closed-connection', 2],
    ['database up', 'lost-answer', 1],
    ['database down', 'closed-connection', 0],
    ['database down', 'lost-answer', 3],
    ['export down', 'closed-connection', 1],
    ['export down', 'lost-answer', 4],
  ])('%s: survives %s after %i commands', async (transfer, trouble, after) => {
    const { main, outcome } = await run(transfer, trouble, { after })

    expect(await outcome).toBe('whole')
    expect(time.pauses).toEqual([2000])
    expect(main.log).toHaveLength(transfer === 'export down' ? 6 : 5)
  })

  test.each([502, 503, 504])('survives HTTP %i of the cloud proxy', async (status) => {
    const site = await logInToSite(oneUnitSite())
    onTestFinished(resetProxyConfig)
    setProxyConfig(site.proxy)
    site.main.trouble({ status }, { after: 1 })

    expect(await TRANSFERS.package(site)).toEqual(CONTENT)
    expect(time.pauses).toEqual([2000])
  })

  test('tries each piece five times, within half a minute', async () => {
    const gap = { after: 1, times: 4 }
    expect(await (await run('package', 'closed-connection', gap)).outcome).toBe('whole')
    expect(time.pauses).toEqual([2000, 5000, 10_000, 15_000])

    const longer = await run('package', 'closed-connection', { after: 1, times: 5 })
    expect(await longer.outcome).toBeInstanceOf(TypeError)
    expect(longer.main.log).toHaveLength(6)
  })

  test.each<[Transfer, Trouble, TroubleScope, sent: number]>([
    ['small file', 'closed-connection', { after: 1 }, 2],
    ['package', 'http-500', { after: 1 }, 2],
    ['package', { status: 504 }, { after: 1 }, 2],
    ['package', { error: XmlErrorCode.FILE_TOO_LARGE }, { after: 1 }, 2],
    // They make the unit export its database, and take over another.
    ['export down', 'closed-connection', { action: 'export_database' }, 1],
    ['database up', 'closed-connection', { attributes: { done: 1 } }, 4],
  ])('%s: nothing is repeated after %j to %j', async (transfer, trouble, scope, sent) => {
    const { main, outcome } = await run(transfer, trouble, scope)

    expect(await outcome).toBeInstanceOf(Error)
    expect(main.log).toHaveLength(sent)
    expect(time.pauses).toEqual([])
  })

  test('a refusal after a gap ends it at once', async () => {
    const { main, outcome } = await run('package', 'closed-connection', { after: 1 })
    main.trouble({ error: XmlErrorCode.FILE_TOO_LARGE }, { after: 1 })

    expect(await outcome).toMatchObject({ code: Number(XmlErrorCode.FILE_TOO_LARGE) })
    expect(time.pauses).toEqual([2000])
  })

  test.each<Transfer>(['package', 'database down'])(
    '%s: the end of the login ends it in the middle of a pause',
    async (transfer) => {
      time.isStopped = true
      const { main, outcome } = await run(transfer, 'closed-connection', { after: 1 })
      await expect.poll(() => time.pauses).toHaveLength(1)
      endLogin()

      expect(await outcome).toMatchObject({ message: 'The login has ended' })
      expect(main.log).toHaveLength(2)
    },
  )

  test('a mistake in the program is no lost connection', async () => {
    const mistake = new TypeError('undefined is not a function')

    await expect(acrossGaps(() => Promise.reject(mistake))).rejects.toBe(mistake)
    expect(time.pauses).toEqual([])
  })

  test('only a piece that goes on without a failure skips the check of the store', async () => {
    await (await run('package', 'closed-connection', { after: 1 })).outcome

    const pieces = vi.mocked(sendXmlCommand).mock.calls.filter(([{ items }]) => items)
    const marks = pieces.map(([{ cfg }]) => cfg?.skipsStoreCheck)
    expect(marks).toEqual([false, true, false, true, true])
  })

  test('of a last piece whose answer was lost, nobody is told that it came in the wrong order', async () => {
    const { main, outcome } = await run('package', 'lost-answer', { after: 3 })

    expect(await outcome).toMatchObject({ message: 'The answer was lost' })
    expect(main.log).toHaveLength(5)
  })
})
