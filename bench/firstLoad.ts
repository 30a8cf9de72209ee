import { gzipSync } from 'node:zlib'
import type { Response } from 'playwright'
import { build, type Rolldown } from 'vite'
import { loginPage } from '../flows/pages/loginPage'
import type { App } from '../flows/support/fixtures'
import type { Figure } from './figures'

const HEAVY_MODULE =
  /node_modules\/(echarts|zrender|@xyflow|@maxgraph|@react-pdf)\/|src\/catalogue\/|virtual:catalogue/

export async function buildPages(outDir: string) {
  const { output } = (await build({
    logLevel: 'error',
    build: { outDir, emptyOutDir: true },
  })) as Rolldown.RolldownOutput
  return output.filter((file) => file.type === 'chunk')
}

/** Opens the login page. */
export async function measureFirstLoad(
  { page, url }: App,
  chunks: Rolldown.OutputChunk[],
): Promise<Figure[]> {
  const responses: Response[] = []
  page.on('response', (response) => responses.push(response))
  await page.goto(url)
  await loginPage(page).button.waitFor()

  const scripts = responses.filter((response) => response.request().resourceType() === 'script')
  const bodies = await Promise.all(scripts.map((script) => script.body()))
  const heavyModules = chunks
    .filter(({ fileName }) => scripts.some((script) => script.url().endsWith(fileName)))
    .flatMap(({ moduleIds }) => moduleIds.filter((id) => HEAVY_MODULE.test(id)))

  return [
    {
      name: 'Compressed script before login',
      value: bodies.reduce((bytes, body) => bytes + gzipSync(body).length, 0) / 1000,
      unit: 'KB',
      aim: 250,
    },
    { name: '  chart, canvas, PDF or catalogue modules in it', value: heavyModules.length, aim: 0 },
  ]
}
