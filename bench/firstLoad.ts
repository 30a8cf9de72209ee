/*
 * Builds the app and checks what a browser loads before login, both its compressed size and
 * whether heavy modules are in it. The chunks must come from the build that the app serves, since
 * they are matched to the loaded addresses by file name; with another build the count could be 0
 * for lack of matches.
 */
import { build, type Rolldown } from 'vite'
import { loadLoginScripts, SCRIPT_LIMIT_KB } from '../flows/support/firstLoad'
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
  app: App,
  chunks: Rolldown.OutputChunk[],
): Promise<Figure[]> {
  const { urls, kilobytes } = await loadLoginScripts(app)
  const heavyModules = chunks
    .filter(({ fileName }) => urls.some((url) => url.endsWith(fileName)))
    .flatMap(({ moduleIds }) => moduleIds.filter((id) => HEAVY_MODULE.test(id)))

  return [
    { name: 'Compressed script before login', value: kilobytes, unit: 'KB', aim: SCRIPT_LIMIT_KB },
    { name: '  chart, canvas, PDF or catalogue modules in it', value: heavyModules.length, aim: 0 },
  ]
}
