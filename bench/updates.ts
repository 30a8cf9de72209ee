import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import en from '@/runtime/messages/en.json'
import { systemPage, updateWizard } from '../flows/pages/system'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { buildPackage } from '../simulator/updates/packages'
import type { Figure } from './figures'
import { measureHeap } from './heap'
import { findLongestTask } from './inPage'

const MEGABYTE = 1024 * 1024

export async function measurePackageUpload(app: App): Promise<Figure[]> {
  // From the disk, as a user's file is: one that is handed to the page would live in its memory.
  const folder = await mkdtemp(join(tmpdir(), 'package-'))
  try {
    const { name, buffer } = buildPackage({ kind: 'spk', size: 100 * MEGABYTE })
    await writeFile(join(folder, name), buffer)
    return await measureUploadOf(join(folder, name), app)
  } finally {
    await rm(folder, { recursive: true })
  }
}

async function measureUploadOf(path: string, app: App): Promise<Figure[]> {
  const { page, site } = app
  const [unit] = site.units
  const wizard = updateWizard(page)
  await page.addInitScript(hideLargeBodies)
  await enter(app, '/system')
  await systemPage(page).tile(en.t2260).click()
  await wizard.computerTile.click()
  await wizard.chooseFile(path)
  const before = await measureHeap(page)

  const releaseLastChunk = unit.hold({ action: 'load_file', attributes: { done: 1 } })
  const isAtLastChunk = () => unit.commands('load_file').at(-1)?.attributes.done === '1'
  const start = Date.now()
  let longestTask = 0
  await wizard.button(en.t3031).click()
  while (!isAtLastChunk()) {
    if (await wizard.button(en.t430).isVisible()) throw new Error('The upload has failed')
    longestTask = Math.max(longestTask, await findLongestTask(page, 2000))
  }
  const duration = Date.now() - start
  const growth = (await measureHeap(page)) - before
  releaseLastChunk()

  return [
    { name: 'Upload of a 100 MB package', value: duration, unit: 'ms' },
    { name: '  longest task meanwhile', value: longestTask, unit: 'ms', aim: 150 },
    { name: '  heap growth at the last chunk', value: growth / 1024, unit: 'KB', aim: 30 * 1024 },
  ]
}

/**
 * The debugging protocol that drives the page copies every text body on the main thread, for longer
 * than all the page's own work on a chunk takes. It leaves a blob alone.
 */
function hideLargeBodies() {
  const send = window.fetch
  window.fetch = (url, request) =>
    typeof request?.body === 'string' && request.body.length > 100_000
      ? send(url, { ...request, body: new Blob([request.body]) })
      : send(url, request)
}
