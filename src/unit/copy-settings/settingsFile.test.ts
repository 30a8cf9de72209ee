/*
 * Saves a controller's settings from a simulated unit and loads such files again, checking the
 * file text, the command that results, and the refusals. `connect` binds both functions to one
 * logged-in user and one target, so the tests differ only in the reply or the file.
 */
import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { loadControllerSettingsFile, saveControllerSettingsFile } from './settingsFile'

/**
 * "05" finds the option "5" because both are compared as numbers. The last word of its text,
 * "Kühl&Co", is the model that a file must name.
 */
const browseItem = { bnum: '05', listdata: [{ datavalue: '5', _: '12  Dairy 1  Kühl&Co ' }] }
const fields = '<model_name>Kühl&amp;Co</model_name><enc_bytes>8</enc_bytes>'
const fileOf = (lines: string, model = fields) => `<resp>${lines}${model}</resp>`

async function connect() {
  const { main, url, user } = await logInToSite(oneUnitSite())
  // Counted from zero, so the load command carries 5, the same number that `save` passes directly.
  const to = { url, user, bpidx: '4', isWanted: () => true }
  return {
    main,
    save: () => saveControllerSettingsFile(url, user, 5),
    load: (content: string, name = 'a.cfz') =>
      loadControllerSettingsFile(new File([content], name), browseItem, to),
  }
}

test('a file with one line, an accent, an ampersand and missing fields loads again', async () => {
  const { main, save, load } = await connect()
  main.trouble({
    reply: `<resp error="0" lang="a&quot;" bpidx="5"><b64>QUJD</b64>${fields}<num_bytes>3</num_bytes></resp>`,
  })
  const { fileContent, fileName } = await save()
  expect(fileName).toBe('Kühl&Co')
  // Fields that the reply lacks are written empty, not left out.
  expect(fileContent).toBe(
    '<resp bpidx= "5" action="" lang="a&quot;" offset="" quillary_only="" version="" error="0">' +
      '<b64> QUJD</b64><operation></operation><model_name>Kühl&amp;Co</model_name>' +
      '<device_id></device_id><enc_bytes>8</enc_bytes><num_lines></num_lines>' +
      '<num_bytes>3</num_bytes></resp>',
  )

  main.trouble({ reply: '<resp error="0"><status>1</status></resp>' })
  await load(fileContent)
  // `size` comes from `enc_bytes` and `offset` from `num_bytes`; `id` is empty because the file
  // has an empty `device_id`.
  expect(commandsOf(main).at(-1)).toBe(
    'lang=eng action=load_config_file bpidx=5 size=8 name=Kühl&Co from=a.cfz id= offset=3',
  )
})

test('no line adds an element to the command, and only status 1 is success', async () => {
  const { main, load } = await connect()
  // The reply reports no error, yet the load must still fail, since the status is not 1.
  main.trouble({ reply: '<resp error="0"><status>0</status></resp>' })
  const lines = '<b64> QQ==</b64><b64>&lt;/b64>&lt;reset/>&lt;b64></b64><num_lines>1</num_lines>'
  await expect(load(fileOf(lines))).rejects.toMatchObject({ name: 'XmlError' })
  // Parsing turns the second line into real angle brackets. They are percent-encoded before
  // sending, so the line arrives as the text of one element and no `reset` appears.
  expect(main.log[0]?.children.map(({ name, text }) => [name, text])).toEqual([
    ['b64', 'QQ=='],
    ['b64', '%3C/b64%3E%3Creset/%3E%3Cb64%3E'],
  ])
})

test('a reply without lines is not saved', async () => {
  const { main, save } = await connect()
  // The fields alone would make a file that could never be loaded.
  main.trouble({ reply: `<resp error="0">${fields}</resp>` })
  await expect(save()).rejects.toThrow()
})

const line = '<b64>QUJD</b64>'
// The extension is compared with its case, so "a.CFZ" fails. The 50 MB file is refused by its size
// before it is read, and a file that does not parse counts as one without fields.
test.each([
  ['a wrong name', fileOf(line), 'a.CFZ', { fault: 'name' }],
  ['no content', '', 'a.cfz', { fault: 'content' }],
  ['its end cut off', fileOf(line).slice(0, -4), 'a.cfz', { fault: 'content' }],
  ['another root', `<site>${line}${fields}</site>`, 'a.cfz', { fault: 'content' }],
  ['no lines', fileOf(''), 'a.cfz', { fault: 'content' }],
  ['50 MB', fileOf(`<b64>${'A'.repeat(50e6)}</b64>`), 'a.cfz', { fault: 'content' }],
  [
    'another model',
    fileOf(line, '<model_name>XY1</model_name>'),
    'a.cfz',
    { fault: 'model', expectedModel: 'Kühl&Co' },
  ],
])('a file with %s is not sent', async (_, content, name, error) => {
  const { main, load } = await connect()
  await expect(load(content, name)).rejects.toMatchObject(error)
  // A rejection alone could also come from the unit; the empty log shows that nothing was sent.
  expect(main.log).toEqual([])
})
