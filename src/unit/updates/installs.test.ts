import { setTimeout as sleep } from 'node:timers/promises'
import { zipSync } from 'fflate'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { SiteRecord, UnitRecord } from '../../../simulator/records'
import { olderSite, oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble } from '../../../simulator/trouble'
import { buildEdfZip, buildPackage, damaged } from '../../../simulator/updates/packages'
import { logInToSite } from '../../../testing/logInToSite'
import { renewLoginSession } from '../site/sessionRenewal'
import { XmlErrorCode } from '../wire/errorCodes'
import { endLogin } from '../wire/loginNumber'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { updateEdfFiles } from './edfInstall'
import { readEdfPackage } from './edfPackage'
import type { InstallReport } from './installReport'
import { importDatabase, installEdfPackage } from './olderUnitInstalls'
import { prepareSoftwarePackage } from './preparePackage'
import { restartUnitApplication } from './refusal'
import { waitForUnitRestart } from './restartWatch'
import { installSoftware } from './softwareInstall'
import { forceReset, pingUnit, sendSwUpgradeCmd } from './updateCommands'
import { UpdateType } from './updateTypes'

const time = vi.hoisted(() => ({
  pauses: [] as number[],
  isStopped: false,
  shortest: 0,
  asleep: 0,
}))
const passed = () => time.pauses.reduce((sum, pause) => sum + pause, 0) / 1000

// A pause takes no time, but moves the clock of the program and the units on.
vi.mock('@/lib/pause', async (original) => ({
  ...(await original<object>()),
  async pause(milliseconds: number) {
    if (time.isStopped) await new Promise(() => {})
    // A restart that nobody waits for has arrived by then, and so has its answer.
    await sleep(0)
    const answers = vi.mocked(fetch).mock.results.map(({ value }) => value)
    await Promise.race([Promise.allSettled(answers), sleep(100)])
    await sleep(0)
    // The longer it takes, the longer the steps: else 20 minutes were a thousand requests.
    const passing = Math.max(milliseconds, time.shortest, (passed() * 1000) / 50)
    time.pauses.push(passing)
    vi.setSystemTime(Date.now() + passing + (time.pauses.length === 2 ? time.asleep : 0))
  },
}))

beforeEach(() => {
  Object.assign(time, { pauses: [], isStopped: false, shortest: 0, asleep: 0 })
  vi.useFakeTimers({ toFake: ['Date'] })
  const { fetch } = globalThis
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const response = await fetch(...request)
    return new Response(await response.arrayBuffer(), response)
  })
  return () => {
    spy.mockRestore()
    vi.useRealTimers()
  }
})

type Built = ReturnType<typeof buildPackage>
const toFile = ({ buffer, name }: Built) => new File([new Uint8Array(buffer)], name)
const REFUSED = { returnCode: '1' }
const SESSION_LOST = { error: XmlErrorCode.INVALID_USER_REQUEST }
const READS = ['export_software_versions', 'get_file', 'read_units', 'getauth']
const NO_ACCESS = { error: XmlErrorCode.FAILED_AUTHORIZATION, message: 'No access' }

async function setUp(site: SiteRecord = oneUnitSite()) {
  const { main, url, user, mainUnit } = await logInToSite(site)
  // As the wizard does.
  onTestFinished(renewLoginSession())
  const reports: InstallReport[] = []
  const report = (one: InstallReport) => void reports.push(one)
  const sent = () => main.log.map(({ action, attributes }) => attributes.sw_upgrade_cmd ?? action)

  const install = (file: Built) => {
    const kind = file.name.slice(-3).toUpperCase()
    const isQ47ToHM60A = kind === 'Q47'
    const updateType = isQ47ToHM60A ? UpdateType.DPK : (kind as UpdateType)
    const choices = { updateType, isQ47ToHM60A, backUpFiles: kind !== 'LPK' }
    return installSoftware({ url, user, file: toFile(file), ...choices }, report)
  }
  return { main, access: { url, user }, unit: mainUnit, reports, report, sent, install }
}

describe('a package for a newer unit', () => {
  test.each([
    ['spk', 'security_check unzip_file check_prerequisites backup_files software_upgrade', 4],
    ['lpk', 'security_check unzip_file check_lpk_version Orbos_upgrade', 4],
    ['dpk', 'db_security_check unzip_database backup_EDFs load_verified_database restart_app', 35],
    ['q47', 'db_q47_load backup_EDFs restart_app', 35],
  ] as const)('%s goes through %s', async (kind, commands, seconds) => {
    const { main, sent, install } = await setUp()
    const before = [main.versions(), main.database()]

    expect(await install(buildPackage({ kind }))).toMatchObject({
      completed: true,
      shouldLogout: true,
    })
    expect(sent().filter((name) => !READS.includes(name))).toEqual([
      'load_file',
      ...commands.split(' '),
    ])
    expect(passed()).toBe(seconds)
    expect([main.versions(), main.database()]).not.toEqual(before)
  })

  test('three chunks arrive whole, and the bar stops at 75', async () => {
    const { main, reports, install } = await setUp()
    const file = buildPackage({ kind: 'spk', size: 4_000_000 })
    await install(file)

    expect(main.files.get('user/smDownload.7z')?.equals(file.buffer)).toBe(true)
    expect(main.commands('load_file').map(({ attributes }) => attributes.lang)).toEqual(
      Array(3).fill(undefined),
    )
    expect(reports.map(({ stage, percent }) => `${stage} ${Math.floor(percent)}`).join()).toBe(
      'uploading 0,uploading 33,uploading 50,securityChecking 50,unzipping 58,checking 66,backingUp 75,installing 75',
    )
  })

  test.each([
    [1_843_200, [2_457_600]],
    [1_843_201, [2_457_600, 4]],
  ])('a file of %i bytes goes in chunks of %j', async (size, lengths) => {
    const { main, access } = await setUp()
    await prepareSoftwarePackage({ ...access, file: toFile(buildPackage({ kind: 'epk', size })) })

    expect(main.commands('load_file').map(({ children }) => children[0]?.text.length)).toEqual(
      lengths,
    )
  })

  const spk = buildPackage({ kind: 'spk' })
  test.each([
    ['damaged', damaged(spk), 'securityChecking', ''],
    ['empty', { ...spk, buffer: Buffer.alloc(0) }, 'securityChecking', ''],
    [
      'too new',
      buildPackage({ kind: 'spk', needsOrbos: '5.4' }),
      'checking',
      'Orbos update needed',
    ],
    ['older', buildPackage({ kind: 'spk', version: '4.0.0' }), 'checking', 'Downgrade not allowed'],
    ['older', buildPackage({ kind: 'lpk', version: '5.2' }), 'checking', 'Downgrade not allowed'],
    ['foreign', { ...buildPackage({ kind: 'lpk' }), name: 'a.spk' }, 'checking', ''],
  ])('a package that is %s is not installed', async (_, file, stage, message) => {
    const { main, reports, install } = await setUp()
    const before = main.versions()

    await expect(install(file)).rejects.toMatchObject({ message })
    expect(reports.at(-1)?.stage).toBe(stage)
    expect(main.versions()).toEqual(before)
  })

  test.each<['spk' | 'lpk' | 'dpk' | 'q47', string, Trouble, string]>([
    ['spk', 'load_file', 'http-500', 'uploading'],
    ['spk', 'unzip_file', 'broken-xml', 'unzipping'],
    ['spk', 'check_prerequisites', { reply: '<resp error="0"/>' }, 'checking'],
    ['spk', 'backup_files', 'closed-connection', 'backingUp'],
    ['q47', 'db_q47_load', REFUSED, 'loadingQ47'],
    ['dpk', 'load_verified_database', NO_ACCESS, 'installing'],
    ['dpk', 'load_verified_database', 'http-500', 'installing'],
    ['dpk', 'load_verified_database', 'closed-connection', 'installing'],
    ['dpk', 'restart_app', REFUSED, 'installing'],
  ])('%s: nothing follows %s that meets %j', async (kind, action, trouble, stage) => {
    const { main, reports, sent, install } = await setUp()
    time.isStopped = true
    main.trouble(trouble, { action })

    await expect(install(buildPackage({ kind }))).rejects.toThrow()
    expect([sent().at(-1), reports.at(-1)?.stage]).toEqual([action, stage])
  })

  test.each<['dpk', string, Trouble]>([
    ['dpk', 'load_verified_database', { reply: '<resp error="0"/>' }],
    ['dpk', 'restart_app', SESSION_LOST],
  ])('%s: %s that meets %j leads on to the watching', async (kind, action, trouble) => {
    const { main, install } = await setUp()
    main.trouble(trouble, { action })

    expect(await install(buildPackage({ kind }))).toMatchObject({ completed: true })
  })

  test('a database that brings other users is installed, though the unit refuses the probes', async () => {
    const { main, install } = await setUp(oneUnitSite({ security: 'compatible' }))
    main.trouble(NO_ACCESS, { action: 'read_units', times: Infinity })

    expect(await install(buildPackage({ kind: 'dpk' }))).toMatchObject({ completed: true })
  })

  test('a unit that stays away is given up after 20 minutes', async () => {
    const { install } = await setUp(oneUnitSite({ restartTime: Infinity }))

    await expect(install(spk)).rejects.toThrow('t3222')
    expect(passed()).toBeCloseTo(1200, -2)
  })

  test('a logout ends the watching', async () => {
    const { main, install } = await setUp()
    const release = main.hold({ action: 'read_units' })
    const outcome = expect(install(spk)).rejects.toThrow('The login has ended')
    await expect.poll(() => main.commands('read_units')).toHaveLength(1)
    endLogin()
    release()

    await outcome
  })
})

describe('a load or restart that is not answered', () => {
  const COMPATIBLE = { security: 'compatible' } as const

  test.each<['spk' | 'lpk' | 'dpk', Partial<UnitRecord>]>([
    ['spk', { onRestart: 'closes' }],
    ['lpk', { onRestart: 'closes' }],
    ['lpk', { onRestart: 'hangs' }],
    // As a proxy ends a command that takes minutes.
    ['lpk', { onRestart: 'http-500', restartDelay: 300_000 }],
    ['lpk', { onRestart: 'http-500', security: 'migration', restartTime: 0 }],
    ['dpk', { onRestart: 'closes' }],
  ])('%s: is proved by the restart of a unit with %j', async (kind, changes) => {
    const { main, install } = await setUp(oneUnitSite({ ...COMPATIBLE, ...changes }))
    const before = [main.versions(), main.database()]

    expect(await install(buildPackage({ kind }))).toMatchObject({ completed: true })
    expect([main.versions(), main.database()]).not.toEqual(before)
  })

  test.each<['spk' | 'lpk' | 'dpk', string, Trouble]>([
    ['spk', 'software_upgrade', 'http-500'],
    ['lpk', 'Orbos_upgrade', 'closed-connection'],
    ['dpk', 'restart_app', 'http-500'],
  ])('%s: fails when %s met %j and never reached the unit', async (kind, action, trouble) => {
    const { main, install } = await setUp()
    main.trouble(trouble, { action, times: Infinity })

    await expect(install(buildPackage({ kind }))).rejects.toThrow('t5200')
    expect(Math.round(passed() / 60)).toBe(kind === 'dpk' ? 21 : 20)
    expect(main.restarts()).toBe(0)
  })

  test.each([
    ['lpk', 'Orbos_upgrade', true, 'completed'],
    ['lpk', 'Orbos_upgrade', false, 'return code 1'],
    ['spk', 'software_upgrade', true, 'completed'],
  ] as const)(
    '%s: is not proved by a probe that fails during %s, with a package to load: %s',
    async (kind, action, hasPackage, end) => {
      const { main, install } = await setUp(oneUnitSite({ restartDelay: 100_000 }))
      const release = main.hold({ action })
      main.trouble('closed-connection', { action: 'read_units' })
      const outcome = install(buildPackage({ kind })).then(
        () => 'completed',
        ({ message }) => message,
      )
      await expect.poll(() => main.commands('read_units').length).toBeGreaterThan(3)
      if (!hasPackage) main.files.clear()
      release()

      expect(await outcome).toContain(end)
    },
  )

  test.each([
    [{ onRestart: 'closes' }, 'completed'],
    [{}, 't5200'],
  ] as const)(
    'ends the restart after an EDF install on a unit with %j as %s',
    async (changes, end) => {
      const { main, access, report } = await setUp(oneUnitSite({ ...COMPATIBLE, ...changes }))
      await prepareSoftwarePackage({ ...access, file: toFile(buildPackage({ kind: 'epk' })) })
      if (end === 't5200') {
        main.trouble('closed-connection', { action: 'restart_app', times: Infinity })
      }

      const update = updateEdfFiles(
        { ...access, fileNames: ['997Q0042.ed4'], timeout: 120_000 },
        report,
      )
      expect(
        await update.then(
          () => 'completed',
          ({ message }) => message,
        ),
      ).toBe(end)
    },
  )
})

describe('whatever the line does, the last word on an install is true', () => {
  const COMMANDS = {
    spk: 'software_upgrade',
    lpk: 'Orbos_upgrade',
    dpk: 'restart_app',
    epk: 'restart_app',
  }
  type Moment = Trouble | { dropsAtProbe: number; lineDown: number }
  /** Not answered, since the unit works on the load for so long. */
  const atWork = (seconds: number) =>
    ({ onRestart: 'hangs', restartDelay: seconds * 1000, restartTime: 20_000 }) as const
  const lost = (loses: 'command' | 'answer', lineDown: number) => ({ lineDown, loses })

  test.each<[keyof typeof COMMANDS, Partial<UnitRecord>, Moment, string]>([
    // The unit never got it, or got it and gave no answer.
    ['dpk', {}, lost('command', 4000), 'installed'],
    ['dpk', { security: 'enforcing' }, lost('command', 10_000), 'installed'],
    ['epk', {}, lost('command', 6000), 'installed'],
    ['epk', { security: 'enforcing' }, lost('answer', 6000), 'installed'],
    ['spk', {}, lost('command', 6000), 't5200'],
    ['lpk', { security: 'compatible', restartTime: 20_000 }, lost('answer', 4000), 'installed'],

    // While the unit works on the load, and while it restarts.
    ['spk', atWork(40), { dropsAtProbe: 5, lineDown: 10_000 }, 'installed'],
    ['lpk', atWork(40), { dropsAtProbe: 5, lineDown: 4000 }, 'installed'],
    [
      'lpk',
      { ...atWork(200), security: 'enforcing' },
      { dropsAtProbe: 5, lineDown: 10_000 },
      'installed',
    ],
    ['lpk', atWork(9), { dropsAtProbe: 3, lineDown: 10_000 }, 'installed'],
    ['lpk', { ...atWork(40), keepsSoftware: true }, { dropsAtProbe: 5, lineDown: 10_000 }, 't5201'],

    // A browser sends the load again, for which no package is left.
    [
      'lpk',
      { security: 'compatible', restartTime: 20_000 },
      { repeatedAfter: 60_000 },
      'installed',
    ],
    [
      'lpk',
      { security: 'compatible', restartTime: 20_000, keepsSoftware: true },
      { repeatedAfter: 60_000 },
      'return code 1',
    ],
    ['lpk', { restartTime: 20_000 }, { repeatedAfter: 60_000 }, 'installed'],
    ['lpk', { restartDelay: 40_000 }, { repeatedAfter: 2000 }, 'installed'],
    [
      'spk',
      { restartDelay: 100_000, security: 'compatible', restartTime: 60_000 },
      { repeatedAfter: 2000 },
      'installed',
    ],
    ['dpk', { restartTime: 20_000 }, { repeatedAfter: 60_000 }, 'installed'],

    ['lpk', {}, REFUSED, 'return code 1'],
    ['spk', { security: 'compatible' }, NO_ACCESS, 'No access'],
    ['lpk', { keepsSoftware: true }, { delay: 0 }, 't5201'],
    [
      'lpk',
      { keepsSoftware: true, security: 'compatible', restartTime: 20_000 },
      'lost-answer',
      't5201',
    ],
  ])('%s, on a unit with %j that meets %j: %s', async (kind, changes, moment, word) => {
    const { main, access, report, install } = await setUp(oneUnitSite(changes))
    const before = main.versions()
    const file = buildPackage({ kind })
    const isEpk = kind === 'epk'
    if (isEpk) await prepareSoftwarePackage({ ...access, file: toFile(file) })
    if (typeof moment === 'object' && 'dropsAtProbe' in moment) {
      const { dropsAtProbe: after, lineDown } = moment
      main.trouble({ lineDown, loses: 'command' }, { action: 'read_units', after })
    } else main.trouble(moment, { action: COMMANDS[kind] })

    const fileNames = ['997Q0042.ed4']
    const end = await (isEpk
      ? updateEdfFiles({ ...access, fileNames, timeout: 120_000 }, report)
      : install(file)
    ).then(
      () => 'installed',
      ({ message }) => message,
    )
    const told = main.versions()
    vi.setSystemTime(Date.now() + 600_000)
    await pingUnit(access.url, access.user).catch(() => {})

    expect(end).toContain(word)
    expect(main.versions()).toEqual(told)
    const isInstalled = word === 'installed'
    if (COMMANDS[kind] === 'restart_app') expect(main.restarts() > 0).toBe(isInstalled)
    else expect(told.package + told.orbos !== before.package + before.orbos).toBe(isInstalled)
  })

  test('an operating system is found when a hidden window has missed the restart', async () => {
    const { install } = await setUp(oneUnitSite({ security: 'compatible', restartTime: 20_000 }))
    // Browsers let a timer of such a window run only once a minute.
    time.shortest = 60_000

    expect(await install(buildPackage({ kind: 'lpk' }))).toMatchObject({ version: '5.4' })
  })

  test.each(['spk', 'epk'] as const)(
    '%s: a computer that slept meanwhile has not waited, and may need a moment for its line',
    async (kind) => {
      const { main, access, report, install } = await setUp(oneUnitSite({ restartTime: 20_000 }))
      const file = buildPackage({ kind })
      if (kind === 'epk') await prepareSoftwarePackage({ ...access, file: toFile(file) })
      time.asleep = 3_600_000
      main.trouble({ lineDown: 6000, loses: 'command' }, { action: 'read_units' })

      const update = { ...access, fileNames: ['997Q0042.ed4'], timeout: 120_000 }
      const outcome = kind === 'epk' ? updateEdfFiles(update, report) : install(file)
      expect(await outcome).toMatchObject({ completed: true })
    },
  )

  test('a list that cannot be read for a minute decides nothing', async () => {
    const { main, install } = await setUp()
    main.trouble('http-500', { action: 'export_software_versions', after: 1, times: Infinity })

    expect(await install(buildPackage({ kind: 'lpk' }))).toMatchObject({ version: undefined })
    expect(passed()).toBeCloseTo(65, -1)
  })
})

describe('the version that a unit tells', () => {
  const SPK = buildPackage({ kind: 'spk' })

  test.each<[string, Partial<UnitRecord>]>([
    ['answers first and restarts later', { restartDelay: 60_000 }],
    [
      'gives no answer, and restarts minutes later',
      { onRestart: 'http-500', restartDelay: 200_000 },
    ],
  ])('is waited for when the unit %s', async (_, changes) => {
    const { install } = await setUp(oneUnitSite(changes))
    expect(await install(SPK)).toMatchObject({ version: '4.2.1' })
  })

  test.each<Partial<UnitRecord>>([
    {},
    { security: 'compatible' },
    { security: 'compatible', onRestart: 'closes' },
  ])('fails the install a minute after a unit with %j came back unchanged', async (changes) => {
    const { install } = await setUp(oneUnitSite({ keepsSoftware: true, ...changes }))

    await expect(install(SPK)).rejects.toMatchObject({ message: 't5201', cause: '4.1.2' })
    expect(passed()).toBeCloseTo(65, -1)
  })

  test.each([
    ['the package may hold the same', {}, 'update.spk'],
    ['a repeated download has it', { installationVersion: '4.2.1' }, 'HM60A-4.2.1 (1).spk'],
    ["the unit's list has another", { software: 'G09.000.141' }, SPK.name],
  ])('decides nothing where %s', async (_, changes, name) => {
    const { main, install } = await setUp(oneUnitSite({ keepsSoftware: true, ...changes }))
    expect(await install({ ...SPK, name })).toMatchObject({ version: main.versions().package })

    main.trouble(SESSION_LOST, { action: 'software_upgrade' })
    await expect(install({ ...SPK, name })).rejects.toMatchObject({ code: 100 })
  })

  test.each<Trouble>([
    { delay: 0 },
    // Refused then, since no package is left.
    { repeatedAfter: 60_000 },
  ])(
    'is that of its software where a unit is older, also when the load meets %j',
    async (trouble) => {
      const { main, access, report } = await setUp(olderSite())
      const file = toFile(buildPackage({ kind: 'spk', software: 'G08.101.003' }))
      const install = { ...access, file, updateType: UpdateType.SPK, backUpFiles: false }
      main.trouble(trouble, { action: 'software_upgrade' })

      expect(await installSoftware({ ...install, isOlderUnit: true }, report)).toMatchObject({
        version: 'G08.101.003',
      })
    },
  )

  // What a restarted unit answers when a browser repeats the load.
  test.each<[Trouble, string, object]>([
    [SESSION_LOST, '4.2.1', { version: '4.2.1' }],
    [SESSION_LOST, '4.1.2', { message: 't5201' }],
    [REFUSED, '4.2.1', { version: '4.2.1' }],
  ])('decides when the load meets %j, and it then is %s', async (trouble, version, end) => {
    const { main, install } = await setUp()
    const release = main.hold({ action: 'backup_files' })
    const outcome = install(SPK).catch((error) => error)
    await expect.poll(() => main.commands('backup_files')).toHaveLength(1)
    main.record.installationVersion = version
    main.trouble(trouble, { action: 'software_upgrade' })
    main.trouble(SESSION_LOST, { action: 'read_units', times: Infinity })
    release()

    expect(await outcome).toMatchObject(end)
  })
})

describe('device files for a newer unit', () => {
  const FILES = ['997Q0042.ed4', '997Q0004.ed4']
  const CHAIN = 'install_EDF_files_from_list EDF_rollback remove_backup_EDFs restart_app read_units'

  async function unpack(site?: SiteRecord) {
    const unit = await setUp(site)
    await prepareSoftwarePackage({ ...unit.access, file: toFile(buildPackage({ kind: 'epk' })) })
    unit.main.log.length = 0
    const update = (fileNames = FILES) =>
      updateEdfFiles({ ...unit.access, fileNames, timeout: 120_000 }, unit.report)
    return { ...unit, update }
  }

  test('the chosen files are installed, and the unit is restarted', async () => {
    const { main, sent, update } = await unpack()

    expect(await update()).toEqual({ completed: true, shouldLogout: true })
    expect(sent().join(' ')).toBe(CHAIN.replace(' EDF_rollback', ''))
    expect(main.log[0]?.children.map(({ text }) => text)).toEqual(FILES)
  })

  test('a failed install is told at once, rolled back, and stays failed', async () => {
    const { reports, sent, update } = await unpack()

    await expect(update(['unknown.ed3'])).rejects.toThrow('on edf files update')
    expect(sent().join(' ')).toBe(CHAIN)
    expect(reports.map(({ error }) => Boolean(error))).toEqual([false, true, true, true, true])
    expect(reports.at(-1)?.stage).toBe('installingFiles')
  })

  test.each([
    ['EDF_rollback', ['unknown.ed3'], 'on edf files update'],
    ['remove_backup_EDFs', FILES, 'on removing edf backups'],
    ['restart_app', FILES, 'return code 1'],
  ])('a refused %s ends the chain', async (action, fileNames, message) => {
    const { main, sent, update } = await unpack()
    main.trouble(REFUSED, { action })

    await expect(update(fileNames)).rejects.toThrow(message)
    expect(sent().at(-1)).toBe(action)
  })

  test('a restart that a browser has repeated, to a unit back already, is none the less one', async () => {
    const { main, update } = await unpack()
    main.trouble(SESSION_LOST, { action: 'restart_app' })
    main.trouble(SESSION_LOST, { action: 'read_units' })

    expect(await update()).toEqual({ completed: true, shouldLogout: true })
  })

  test('a unit that stays away is given up after two minutes', async () => {
    const { update } = await unpack(oneUnitSite({ restartTime: Infinity }))

    await expect(update()).rejects.toThrow('t3222')
    expect(passed()).toBeCloseTo(124, -1)
  })
})

describe('a G08 unit', () => {
  const FILES = ['997Q0042.ed4', '997Q0004.ed4']
  const timeout = 600_000
  const database = buildPackage({ kind: 'q47' })

  async function setUpOlder(restartTime = 20_000) {
    const older = await setUp(olderSite({ restartTime }))
    const { access, unit, report } = older
    const { records } = await readEdfPackage(toFile(buildEdfZip()))
    // The second of a name is never sent.
    const twice = [...records, ...records.map((record) => ({ ...record, b64: 'AAAA' }))]
    const fileNames = Object.freeze([...FILES])
    return {
      ...older,
      records,
      ED3: () => installEdfPackage({ ...access, fileNames, records: twice, timeout }, report),
      Q47: () => importDatabase({ ...access, unit, file: toFile(database), timeout }, report),
      percents: () => older.reports.map(({ percent }) => percent),
    }
  }

  test('gets the chosen device files, and is reset', async () => {
    const { main, records, percents, sent, ED3 } = await setUpOlder()
    await ED3()

    for (const { name, b64 } of records.filter(({ name }) => FILES.includes(name))) {
      expect(main.files.get(`user/${name}`)?.toString('base64')).toBe(b64)
    }
    // Before the first file, the unit is asked who it is.
    const loads = Array(4).fill('load_file')
    expect(sent()).toEqual(['read_units', ...loads, 'force_reset', 'read_units'])
    expect(percents()).toEqual([0, 25, 50, 60, 62.5])
    expect(passed()).toBe(32)
  })

  test('gets a database, and is reset', async () => {
    const { main, percents, Q47 } = await setUpOlder()
    await Q47()

    expect(main.database().equals(database.buffer)).toBe(true)
    expect(percents()).toEqual([0, 25, 50, 55])
  })

  test.each<['ED3' | 'Q47', string, Trouble, number, string, number]>([
    ['ED3', 'load_file', 'http-500', 1, 't3240', 2],
    // The first file five times, and the second not at all.
    ['ED3', 'load_file', 'closed-connection', Infinity, 't3240', 5],
    ['ED3', 'load_file', SESSION_LOST, 1, 't3240', 1],
    ['Q47', 'load_database', 'http-500', 1, 't745', 1],
  ])(
    '%s: is not reset when %s meets %j %d times',
    async (kind, action, trouble, times, key, sent) => {
      const older = await setUpOlder()
      older.main.trouble(trouble, { action, times })

      await expect(older[kind]()).rejects.toThrow(key)
      const writes = older.sent().filter((action) => action !== 'read_units')
      expect(writes).toEqual(Array(sent).fill(action))
    },
  )

  test('is not reset unless it says "Success" to the database', async () => {
    const { main, Q47 } = await setUpOlder()
    main.trouble({ reply: '<resp error="0"/>' }, { action: 'load_database', times: Infinity })

    await expect(Q47()).rejects.toThrow('t745')
    expect(main.commands('force_reset')).toEqual([])
  })

  test.each(['ED3', 'Q47'] as const)('%s: a refused reset ends the watching', async (kind) => {
    const older = await setUpOlder()
    time.isStopped = true
    older.main.trouble(NO_ACCESS, { action: 'force_reset' })

    await expect(older[kind]()).rejects.toThrow('No access')
  })

  test.each(['ED3', 'Q47'] as const)('%s: gets a lost reset once more', async (kind) => {
    const older = await setUpOlder()
    older.main.trouble('http-500', { action: 'force_reset' })
    await older[kind]()

    expect(older.main.commands('force_reset')).toHaveLength(2)
    expect(older.main.restarts()).toBe(1)
  })

  test('that stays away is given up after ten minutes, with a full bar', async () => {
    const { percents, ED3 } = await setUpOlder(Infinity)

    await expect(ED3()).rejects.toThrow('t3222')
    expect(passed()).toBe(602)
    expect(Math.max(...percents())).toBe(100)
  })

  test("is offered none of the shadow files in a Mac's archive", async () => {
    const content = new Uint8Array(8)
    const zip = zipSync({ 'edf/a.ed4': content, '__MACOSX/edf/._a.ed4': content })
    const { parsedEdfFiles, records } = await readEdfPackage(new Blob([new Uint8Array(zip)]))

    expect(parsedEdfFiles.map(({ name }) => name)).toEqual(['a.ed4'])
    expect(records).toHaveLength(2)
  })

  test.each([
    ['a damaged entry', damaged(buildEdfZip())],
    ['no zip', database],
  ])('is offered nothing from a file with %s', async (_, file) => {
    await expect(readEdfPackage(toFile(file))).rejects.toThrow('File is not valid')
  })
})

test.each([
  [{}, [5, 10, 15], false],
  [{ isHm60: true }, [10, 20], false],
  [{ isLocalGraphics: true, isBCMode: true }, [10, 20], false],
  [{ isLocalGraphics: true }, [0], true],
])(
  'waiting with %j for a restart of 12 s probes after %j s',
  async (options, seconds, shouldLogout) => {
    const { access } = await setUp(olderSite({ restartTime: 12_000 }))
    const spent: number[] = []
    const outcome = await waitForUnitRestart({
      ...access,
      ...options,
      timeout: 60_000,
      fn: () => forceReset(access.url, access.user),
      onTimespent: (milliseconds) => spent.push(milliseconds / 1000),
    })

    expect(outcome).toEqual({ completed: true, shouldLogout })
    expect(spent).toEqual(seconds)
  },
)

test.each<[Trouble, boolean, boolean]>([
  [{ returnCode: '0' }, true, true],
  [{ reply: '<resp error="0"/>' }, false, true],
  [REFUSED, false, false],
  [NO_ACCESS, false, false],
  ['closed-connection', false, true],
])('a lenient command and a restart, meeting %j', async (trouble, isSent, isWaitedFor) => {
  const { main, access } = await setUp()
  const { url, user } = access
  main.trouble(trouble, { times: 2 })

  expect(Boolean(await sendSwUpgradeCmd(url, user, SwUpgradeCmd.RESTART_APP))).toBe(isSent)
  const [restart] = await Promise.allSettled([restartUnitApplication(url, user)])
  expect(restart.status).toBe(isWaitedFor ? 'fulfilled' : 'rejected')
})
