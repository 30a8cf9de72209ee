// Bundled and run in the page by viz.ts.
import { formatXml } from '@/unit/graphics/drawing/formatXml'
import { convertBmpToViz } from '@/unit/graphics/formats/bmp'
import { parseVizFile } from '@/unit/graphics/formats/viz'
import { buildGraphModelFromDataPoints } from '@/unit/graphics/points/pointDrawings'
import { exampleBmp } from '../testing/exampleBmp'

declare global {
  var timeVizConversion: () => Promise<{ toViz: number; toDrawing: number }>
}

globalThis.timeVizConversion = async () => {
  // Colours so far apart that the finer grids are tried in vain.
  const bmp = exampleBmp(
    (pixel) => pixel % 256,
    (index) => [(index & 7) << 5, ((index >> 3) & 7) << 5, (index >> 6) << 6],
  )
  const none = () => undefined

  const start = performance.now()
  const viz = convertBmpToViz(bmp, String)
  const converted = performance.now()
  const { imageParsed } = parseVizFile(viz, String, null)
  const { xml } = await buildGraphModelFromDataPoints(imageParsed, [], [], null, none, none, false)
  formatXml(xml)
  return { toViz: converted - start, toDrawing: performance.now() - converted }
}
