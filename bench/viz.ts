/*
 * Bundles the probe into `folder`, loads it into a freshly opened page and has it time both
 * conversions there, then reports the two times beside their aims.
 */
import { join } from 'node:path'
import type { App } from '../flows/support/fixtures'
import { bundleScript } from '../scripts/build/bundleScript'
import type { Figure } from './figures'

/** Runs the program's own conversions in the browser, each for the first time. */
export async function measureVizConversion({ page, url }: App, folder: string): Promise<Figure[]> {
  await bundleScript({ entry: 'bench/vizProbe.ts', target: join(folder, 'viz.js'), format: 'iife' })
  await page.goto(url)
  // The relative address resolves against the page just opened, so `folder` must be what is served
  // there.
  await page.addScriptTag({ url: 'viz.js' })
  const { toViz, toDrawing } = await page.evaluate(() => timeVizConversion())
  return [
    { name: 'A BMP of 256 colours to a .viz', value: toViz, unit: 'ms', aim: 150 },
    { name: '  that .viz to a drawing', value: toDrawing, unit: 'ms', aim: 300 },
  ]
}
