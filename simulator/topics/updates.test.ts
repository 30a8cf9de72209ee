/*
 * Drives uploads, update steps, rollbacks and restarts of simulated units over their commands, and
 * compares return codes with the state that the unit ends up in. The helpers wrap the usual path:
 * `upload` sends a file in one piece, `run` carries out steps in order and joins their codes, and
 * `exported` has the unit write a file and fetches it. In the return codes 0 means done and 1
 * refused, while the prerequisites check also uses 2 and 3. Each test starts units of its own, so
 * only the built packages are shared.
 */
import { expect, test } from 'vitest'
import { createCertificate } from '../http/certificate'
import type { SiteRecord } from '../records'
import { siteForTest } from '../siteForTest'
import { olderSite, oneUnitSite, twoUnitSite } from '../sites/smallSites'
import { USERS } from '../sites/users'
import type { RunningUnit } from '../startSite'
import { ask, download, recordsAt } from '../testClient'
import { CHANGED_EDF_NAMES, installedEdfFiles } from '../updates/edfFiles'
import { buildPackage, damaged } from '../updates/packages'
import { element, type Fields, textElements } from '../wire/xml'

const SPK = buildPackage({ kind: 'spk', size: 2000 })
const LPK = buildPackage({ kind: 'lpk', size: 2000 })
const EPK = buildPackage({ kind: 'epk' })
/**
 * Both steps must succeed, in this order, before a package can be loaded.
 */
const PREPARE = ['security_check', 'unzip_file']

/**
 * A restart time of 0 lets a test go on without moving the site's clock.
 */
async function startUnit(record: SiteRecord = oneUnitSite({ restartTime: 0 })) {
  return (await siteForTest(record)).units[0]
}

async function send(unit: RunningUnit, action: string, content: Buffer, fields: Fields) {
  // Declares the whole content as a single, final piece. The given fields are spread last, so a
  // test can send a wrong size or offset on purpose.
  const piece = { size: 1, offset: content.length, index: 1, done: 1, ...fields }
  const b64 = content.toString('base64')
  return (await ask(unit, action, piece, textElements({ b64 }))).attributes.error
}

function upload(unit: RunningUnit, { buffer }: { buffer: Buffer }, filename = 'smDownload.7z') {
  return send(unit, 'load_file', buffer, { filename })
}

/** The return codes of these steps, as one text. */
async function run(unit: RunningUnit, ...steps: string[]) {
  // The steps are sent one after another, not in parallel, because each depends on what the one
  // before it left behind.
  let codes = ''
  for (const sw_upgrade_cmd of steps) {
    codes += (await ask(unit, 'update_software', { sw_upgrade_cmd })).attributes.return_code
  }
  return codes
}

async function exported(unit: RunningUnit, action: string, fields: Fields = {}) {
  const { filename } = (await ask(unit, action, fields)).attributes
  // Without a file name in the answer the result is undefined and nothing is downloaded, which
  // tests use to see that there was nothing to export.
  return filename && String(await download(unit, { filename }))
}

test('an update shows wherever a unit tells its version, and a rollback takes it back', async () => {
  const unit = await startUnit()
  // Collects the software version and then the package version from three places: the metadata,
  // the installed versions and the backup.
  const told = async () => [
    (await ask(unit, 'read_units')).attributes.software,
    (await (await fetch(`${unit.baseUrl}/metadata.json`)).json()).Installation_version,
    (await exported(unit, 'export_software_versions', { backup: 0 }))?.match(/package,(.*)/)?.[1],
    (await exported(unit, 'export_software_versions', { backup: 1 }))?.match(/package,(.*)/)?.[1],
  ]

  await upload(unit, SPK)
  // The backup step is what puts 4.1.2 into the backup. The rollback then swaps the two, so
  // afterwards the backup holds 4.2.1.
  await run(unit, ...PREPARE, 'backup_files', 'software_upgrade')
  expect(await told()).toEqual(['G09.000.160', '4.2.1', '4.2.1', '4.1.2'])
  await run(unit, 'software_rollback')
  expect(await told()).toEqual(['G09.000.150', '4.1.2', '4.1.2', '4.2.1'])
})

// Security check, unpacking, the two checks of the kind, the two loads.
test.each([
  ['a damaged package', damaged(SPK), '111111'],
  ['a foreign file', { buffer: Buffer.from('Dear diary') }, '111111'],
  ['an empty file', { buffer: Buffer.alloc(0) }, '111111'],
  ['a database', buildPackage({ kind: 'dpk' }), '111111'],
  ['EDF files', EPK, '003111'],
  ['software for a newer system', buildPackage({ kind: 'spk', needsOrbos: '5.10' }), '001111'],
  ['older software', buildPackage({ kind: 'spk', version: '4.0.12' }), '002111'],
  ['an older system', buildPackage({ kind: 'lpk', version: '5.2' }), '003111'],
])('%s is never installed as software', async (_, file, codes) => {
  const unit = await startUnit()
  const before = unit.versions()
  await upload(unit, file)

  const checks = ['check_prerequisites', 'check_lpk_version']
  // For EDF files the code 003111 reads: checked, unpacked, another kind than software, not a
  // fitting Orbos, and both loads refused. A file that fails the security check has nothing to
  // unpack, so every later step gives 1 as well.
  expect(await run(unit, ...PREPARE, ...checks, 'software_upgrade', 'Orbos_upgrade')).toBe(codes)
  expect(unit.versions()).toEqual(before)
})

test('no step can be left out or done twice, and a new upload starts over', async () => {
  const unit = await startUnit()
  await upload(unit, LPK)
  // Unpacking before the check is refused, the check passes, loading before unpacking is refused,
  // and unpacking then passes. A refused step therefore does not undo the progress made so far.
  expect(await run(unit, 'unzip_file', 'security_check', 'Orbos_upgrade', 'unzip_file')).toBe(
    '1010',
  )
  await upload(unit, LPK)
  // The first load is refused although the package before this upload was already unpacked, so the
  // upload reset the steps. The last one is refused because a load uses its package up.
  expect(await run(unit, 'Orbos_upgrade', ...PREPARE, 'Orbos_upgrade', 'Orbos_upgrade')).toBe(
    '10001',
  )

  // A need for 5.4 is met, while 5.10 in the table above is too new. Both can hold only if the
  // parts of a version are compared as numbers, since as text 5.10 would come before 5.4.
  await upload(unit, buildPackage({ kind: 'spk', needsOrbos: '5.4' }))
  expect(await run(unit, ...PREPARE, 'check_prerequisites')).toBe('000')
})

test.each([
  ['closes', 'cut off'],
  ['hangs', 'waiting'],
] as const)(
  'a unit that %s at a restart has done the work all the same',
  async (onRestart, end) => {
    const unit = await startUnit(oneUnitSite({ onRestart, restartTime: 0 }))
    // A refused upgrade orders no restart, so even a unit set to close or hang at a restart
    // answers it normally.
    expect(await run(unit, 'software_upgrade')).toBe('1')
    await upload(unit, SPK)
    await run(unit, ...PREPARE)

    // Stays 'waiting' if the request never settles, and becomes 'cut off' if the connection
    // breaks. The request is not awaited, because against a hanging unit that would block the
    // test.
    let outcome = 'waiting'
    void run(unit, 'software_upgrade')
      .catch(() => 'cut off')
      .then((result) => (outcome = result))
    // The version shows that the restart did its work, although the client got no answer. The unit
    // must then still take a new command.
    await expect.poll(() => unit.versions().package).toBe('4.2.1')
    expect((await ask(unit, 'read_units')).attributes.error).toBe('0')
    // Polled because the broken connection may reach the client a little later than the change of
    // version.
    await expect.poll(() => outcome).toBe(end)
  },
)

test.each([
  ['command', '4.1.2'],
  ['answer', '4.2.1'],
] as const)('a line that drops and loses a %s leaves the unit with %s', async (loses, version) => {
  const site = await siteForTest(oneUnitSite({ restartTime: 0 }))
  const [unit] = site.units
  await upload(unit, SPK)
  await run(unit, ...PREPARE)
  // The trouble strikes the upgrade command only. If the command is lost, the unit never carries
  // it out and stays at 4.1.2; if the answer is lost, it is already at 4.2.1 and only the client
  // does not know.
  unit.trouble({ lineDown: 6000, loses }, { action: 'software_upgrade' })

  await expect(run(unit, 'software_upgrade')).rejects.toThrow()
  await expect(ask(unit, 'read_units')).rejects.toThrow()
  // The line comes back by the site's clock, not by real time, so the test moves that clock by the
  // whole length of the outage.
  site.advanceClock(6000)
  expect((await ask(unit, 'read_units')).attributes.error).toBe('0')
  expect(unit.versions().package).toBe(version)
})

test('a command that arrives twice is answered when it does so the second time', async () => {
  const site = await siteForTest(oneUnitSite({ restartTime: 20_000 }))
  const [unit] = site.units
  await upload(unit, SPK)
  await run(unit, ...PREPARE)
  unit.trouble({ repeatedAfter: 60_000 }, { action: 'software_upgrade' })

  // Not awaited yet: the answer comes only with the second arrival, and that needs the clock to be
  // moved below.
  const codes = run(unit, 'software_upgrade')
  await expect.poll(() => unit.versions().package).toBe('4.2.1')
  site.advanceClock(60_000)
  // The first arrival installed the package and used it up, so the second finds none and its
  // refusal is what the client sees. The update has succeeded nonetheless.
  expect(await codes).toBe('1')
  expect(unit.commands('software_upgrade')).toHaveLength(2)
})

// The six bytes make eight base64 characters. An EDF file must give that 8 as its size, while a
// .7z file is accepted with 1 and refused with 8. The offset must match the decoded length of 6,
// so 8 is refused.
test.each([
  ['smDownload.7z', { size: 1 }, '0'],
  ['smDownload.7z', { size: 8 }, '98'],
  ['smDatabase.q47', { offset: 8 }, '98'],
  ['new.ed3', { size: 8 }, '0'],
  ['new.ed3', { size: 1 }, '98'],
])('six bytes sent as %s with %o get error %s', async (filename, sizes, code) => {
  const unit = await startUnit()
  expect(await send(unit, 'load_file', Buffer.from('abcdef'), { filename, ...sizes })).toBe(code)
})

test('the chosen EDF files are installed, all or none, and can be taken back', async () => {
  const unit = await startUnit()
  const install = async (...names: string[]) => {
    const list = names.map((name) => element('filename', {}, name))
    return (await ask(unit, 'install_EDF_files_from_list', {}, list)).attributes.return_code
  }
  const listed = async (installed: number) =>
    (await exported(unit, 'export_EDF_versions', { installed }))?.split('\n')
  const before = await listed(1)
  // Gives the names of the rows that differ from the first listing. Whole rows are compared, so a
  // file whose name stayed but whose version changed is found.
  const changed = async (installed: number) =>
    (await listed(installed))
      ?.filter((row) => !before?.includes(row))
      .map((row) => row.split(',')[0])

  await upload(unit, EPK)
  // Before the package is checked and unpacked there is no list to export, and nothing can be
  // installed from it.
  expect([await listed(0), await install('997Q0004.ed4')]).toEqual([undefined, '1'])
  await run(unit, ...PREPARE)
  expect(await changed(0)).toEqual(CHANGED_EDF_NAMES)
  // One refused name refuses the whole request: the other file, which installs below, is left
  // unchanged too.
  expect([await install('997Q0004.ed4', '997Q0001.ed3'), await changed(1)]).toEqual(['1', []])

  await install('997Q0004.ed4', '997Q0043.ed3')
  expect(await changed(1)).toEqual(['997Q0004.ed4', '997Q0043.ed3'])
  expect([unit.edfFiles().length, unit.versions().edf]).toEqual([41, '20240603'])
  // The rollback restores both the rows and the EDF version that the unit tells.
  await run(unit, 'EDF_rollback')
  expect([await listed(1), unit.versions().edf]).toEqual([before, '20240214'])

  await install('997Q0005.ed3')
  // With the backup removed the rollback still returns 0 but has nothing to restore, so the
  // installed file stays.
  expect(await run(unit, 'remove_backup_EDFs', 'EDF_rollback')).toBe('00')
  expect(await changed(1)).toEqual(['997Q0005.ed3'])
})

test('the directory of an older unit follows uploads and deletes', async () => {
  const unit = await startUnit(olderSite({ edfFiles: installedEdfFiles(2), files: {} }))
  const remove = async (action: string, file: Fields) =>
    (await ask(unit, action, {}, [element('file', file)])).attributes.error

  // Three bytes are four base64 characters, which is the size sent here; the directory later shows
  // the 3 bytes of the file itself.
  await send(unit, 'load_file', Buffer.from('abc'), { filename: 'new.ed4', size: 4 })
  // The entries are awaited in order, so the second delete of the same file meets one that is
  // already gone and gets 110. The last names no access area and is refused, which is why new.ed4
  // is still listed below.
  expect([
    await remove('delete_ffs_files', { filename: 'unit_info.csv', directory: '/User/' }),
    await remove('delete_files', { filename: '997Q0002.ed4', access_area: 'ramdisk_edf' }),
    await remove('delete_files', { filename: '997Q0002.ed4', access_area: 'ramdisk_edf' }),
    await remove('delete_files', { filename: 'new.ed4' }),
  ]).toEqual(['0', '0', '110', '102'])
  // The uploaded file's time is only checked not to be the installed files' date, since it depends
  // on the clock.
  expect(recordsAt(await ask(unit, 'read_directory', { directory: '/User/' }), 'file')).toEqual([
    { filename: '997Q0001.ed3', filetime: '02/14/24 09:30', filesize: '5600' },
    { filename: 'new.ed4', filetime: expect.not.stringContaining('02/14/24'), filesize: '3' },
  ])
})

test('a database is loaded only if a unit exported it; an older one is converted', async () => {
  const [main, annex] = (await siteForTest(twoUnitSite())).units
  const steps = ['db_security_check', 'unzip_database', 'load_verified_database']
  const older = { buffer: Buffer.from('an older database') }

  // Raw content, a software package and a damaged database all fail the first check, so the steps
  // after it fail too. The old format's loader refuses as well, since nothing was uploaded under
  // its name.
  for (const file of [older, SPK, damaged({ ...SPK, buffer: main.database() })]) {
    await upload(annex, file, 'smDatabase.7z')
    expect(await run(annex, ...steps, 'db_q47_load')).toBe('1111')
  }
  // Loading the old content into one unit and exporting it again yields a package that the other
  // unit accepts. This is the conversion that the test's name speaks of.
  await upload(main, older, 'smDatabase.q47')
  await run(main, 'db_q47_load', 'export_database')
  const buffer = await download(main, { filename: 'smDatabase.dpk' })
  await upload(annex, { buffer }, 'smDatabase.7z')
  // The leading 1 is the load tried before the check; the same step succeeds once it comes last.
  expect(await run(annex, 'load_verified_database', ...steps)).toBe('1000')
  expect(annex.database()).toEqual(older.buffer)
})

// The demand for access hangs on the step, not on the action: update_software refuses a rollback
// to the manager but lets the database export through.
test.each([
  ['update_software', { sw_upgrade_cmd: 'software_rollback' }, '15'],
  ['load_cert', {}, '15'],
  ['update_software', { sw_upgrade_cmd: 'export_database' }, '0'],
  ['get_database', { offset: 0 }, '0'],
  ['read_directory', { directory: '/User/' }, '0'],
])('without system access %s %o gets error %s', async (action, fields, code) => {
  const { user, password } = USERS.manager
  const answer = await ask(await startUnit(), action, { user, password, ...fields })
  expect(answer.attributes.error).toBe(code)
})

test("only a certificate for the unit's own key takes the place of the old one", async () => {
  const unit = await startUnit()
  const load = (pem: string) => send(unit, 'load_cert', Buffer.from(pem), { filename: 'a.pem' })
  const old = await exported(unit, 'read_cert')
  const issued = await unit.issueCertificate()

  // Text that is no certificate gets 132, and a well-formed one made for another key gets 133.
  expect([await load('Dear diary'), await load((await createCertificate()).cert)]).toEqual([
    '132',
    '133',
  ])
  // Neither refused load may have touched the certificate in use.
  expect(await exported(unit, 'read_cert')).toBe(old)
  expect(await load(issued)).toBe('0')
  expect(await exported(unit, 'read_cert')).toBe(issued)
  // Without this the test would also pass if the issued certificate were the old one, and the
  // replacement would prove nothing.
  expect(issued).not.toBe(old)
})
