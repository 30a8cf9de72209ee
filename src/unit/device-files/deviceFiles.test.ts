/*
 * Runs the device file commands against simulated units and compares what was sent, stored and
 * answered. The first test goes through check, upload and restart in turn, and the others cover
 * refusals and failed restarts.
 */
import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../simulator/sites/supermarket'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import {
  checkDeviceFileExists,
  cutIntoChunks,
  sendRestartApp,
  uploadDeviceFileChunks,
} from './deviceFiles'

test('the three commands carry exactly their attributes', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite({ security: 'compatible' }))
  // One byte more than two chunks hold.
  const text = '°'.padEnd(153_600, 'x')
  // "°" takes two bytes in UTF-8, so 153,600 characters make 153,601 bytes. Base64 turns each 3
  // bytes into 4 characters: 153,600 bytes fill two chunks of 102,400, and the last byte is padded
  // to 4.
  const { chunks, byteLength } = cutIntoChunks(text)

  await checkDeviceFileExists(user, url, 'a.ed3')
  expect(await uploadDeviceFileChunks(url, user, chunks, 'a.ed3', byteLength)).toMatchObject({
    done: '1',
  })
  expect(await sendRestartApp(user, url)).toBeDefined()

  const login = `user=${user?.user} password=${user?.password}`
  // `size` and `offset` are the same in every chunk. Only `index`, `done` and, from the second
  // chunk on, `file_id` differ.
  const chunk = `action=g3p_load_device_file ${login} filename=a.ed3 size=3 offset=153601`
  expect(chunks.map(({ length }) => length)).toEqual([102_400, 102_400, 4])
  // Between them, the unit is asked who it is.
  expect(commandsOf(main).filter((command) => !command.includes('read_units'))).toEqual([
    `${login} action=g3p_does_device_file_exist filename=a.ed3`,
    `${chunk} index=1 done=0`,
    `${chunk} index=2 done=0 file_id=4701`,
    `${chunk} index=3 done=1 file_id=4701`,
    `${login} action=update_software sw_upgrade_cmd=restart_app`,
  ])
  expect(String(main.files.get('user/a.ed3'))).toBe(text)
})

test('a unit tells of a file that it has, and refuses a size in characters', async () => {
  const { url, user } = await logInToSite(stillSupermarket())
  // 138 is the value of `DEVICE_FILE_EXISTS`.
  await expect(checkDeviceFileExists(user, url, 'gasdet.ed3')).rejects.toMatchObject({ code: 138 })
  await expect(
    uploadDeviceFileChunks(url, user, cutIntoChunks('°').chunks, 'a.ed3', 1),
  ).rejects.toMatchObject({ code: 98 })
})

test.each([{ returnCode: '1' }, { reply: '<resp error="0"/>' }, 'http-500'] as const)(
  'a restart answered with %j gives nothing',
  async (trouble) => {
    // The trouble starts only after the login, which therefore succeeds.
    const { main, url, user } = await logInToSite(oneUnitSite())
    main.trouble(trouble)
    expect(await sendRestartApp(user, url)).toBeUndefined()
  },
)
