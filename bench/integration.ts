/*
 * Times the device editor with one large description: from choosing the file to its form, the
 * longest task while a name is typed, and from the click on Download to the finished file. The
 * watchers for opening and saving start in the page before the action they time, and are awaited
 * after it.
 */
import { DEVICE_INTEGRATION, deviceEditor } from '../flows/pages/deviceEditors'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { fullDescription } from '../testing/deviceDescriptions'
import type { Figure } from './figures'
import { findLongestTask } from './inPage'

export async function measureDeviceEditor(app: App): Promise<Figure[]> {
  const { page } = app
  const editor = deviceEditor(page)
  await enter(app, DEVICE_INTEGRATION)
  await editor.field('fileName').waitFor()

  const opened = page.evaluate(async () => {
    const choice = await new Promise<Event>((resolve) => addEventListener('change', resolve, true))
    // Looks once a frame for the first parameter's field, whose presence stands for the whole
    // form.
    do await new Promise(requestAnimationFrame)
    while (!document.getElementById('parameters.0.description'))
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - choice.timeStamp
  })
  await editor.open('full.ed3', fullDescription())
  const openTime = await opened
  const elements = await page.locator('*').count()

  // The second parameter has an alarm, whose select follows its name.
  const name = editor.field('parameters.1.description')
  await name.clear()
  // Both run side by side: 20 characters at 100 ms each take about two of the three seconds
  // watched.
  const [longestTask] = await Promise.all([
    findLongestTask(page, 3000),
    name.pressSequentially('Suction pressure MT1', { delay: 100 }),
  ])

  const saved = page.evaluate(async () => {
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    await new Promise<void>((resolve) => {
      const create = URL.createObjectURL
      // The request for an object URL marks the moment the file's content is ready. The call is
      // still passed on, so the download goes ahead.
      URL.createObjectURL = (content) => {
        resolve()
        return create(content)
      }
    })
    return performance.now() - click.timeStamp
  })
  await editor.save()

  return [
    { name: 'Description of 800 parameters to its form', value: openTime, unit: 'ms', aim: 1000 },
    { name: '  elements in the page', value: elements, aim: 6000 },
    { name: '  longest task while typing a name', value: longestTask, unit: 'ms', aim: 50 },
    { name: '  click on Download to the file', value: await saved, unit: 'ms', aim: 300 },
  ]
}
