/*
 * Bundles a probe script, loads it into the app's page and turns the times it returns into
 * figures. The bundle must be written before the page asks for it, and its relative address means
 * that the folder has to be the one the page is served from.
 */
import { join } from 'node:path'
import type { App } from '../flows/support/fixtures'
import { bundleScript } from '../scripts/build/bundleScript'
import type { Figure } from './figures'

export async function measureCanvas({ page, url }: App, folder: string): Promise<Figure[]> {
  const target = join(folder, 'canvasProbe.js')
  await bundleScript({ entry: 'bench/canvasProbe.ts', target, format: 'iife' })
  await page.goto(url)
  await page.addScriptTag({ url: 'canvasProbe.js' })
  const times = await page.evaluate(() => timeCanvas(300, 30))
  return [
    { name: 'Canvas with a picture and 300 labels', value: times.drawing, unit: 'ms', aim: 500 },
    { name: '  their first values', value: times.firstPoll, unit: 'ms' },
    { name: '  a poll that changes 30', value: times.poll, unit: 'ms', aim: 50 },
    { name: '  page changes at an equal poll', value: times.redrawn, aim: 0 },
  ]
}
