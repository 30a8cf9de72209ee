import { formatXml } from '../drawing/formatXml'
import { GraphModelHelper } from '../drawing/GraphModelHelper'
import { BACKGROUND_IMAGE_STYLE_PREFIX } from '../drawing/styles'
import { createBackgroundNode, type GraphNode, parseNodeList } from '../model/graphNode'
import type { View } from '../model/View'
import { changeViews } from './changeViews'
import type { ViewStorage } from './ViewStorage'

export interface SvgBackground {
  /** A short data address. */
  image: string
  width: number
  height: number
}

export interface ReplaceOutcome {
  replaced: View[]
  failed: { view: View; error: unknown }[]
  /** Why nothing was stored. The views are then as they were. */
  writeError?: unknown
}

/**
 * The view that is called like the file without its ending; else the first that has an ending, too,
 * and that no other of the chosen files is called like.
 */
export function findViewOfFile(
  views: readonly View[],
  fileName: string,
  chosenNames: readonly string[],
): View | undefined {
  const wanted = withoutEnding(fileName)
  const taken = chosenNames.map(withoutEnding)
  return (
    // What follows a point need not be an ending, as in "1. OG": such a view never takes another's plan.
    views.find(({ name }) => name.normalize() === wanted) ??
    views.find(({ name }) => withoutEnding(name) === wanted && !taken.includes(name.normalize()))
  )
}

/** A Mac writes an "ä" as two characters. */
function withoutEnding(name: string) {
  return name.normalize().replace(/\.[^.]*$/, '')
}

/** Never fails. A view that cannot take its picture does not stop the others. */
export async function replaceBackgroundImages(
  storage: ViewStorage,
  backgrounds: ReadonlyMap<View, SvgBackground>,
): Promise<ReplaceOutcome> {
  const replaced: View[] = []
  const failed: ReplaceOutcome['failed'] = []
  try {
    // Once for all: each write sends every picture of the storage.
    await changeViews(storage, () => {
      for (const [view, background] of backgrounds) {
        try {
          const stored = storage.getViewById(view.id)
          if (!stored) throw new Error('t5297')
          stored.xml = withSvgBackground(stored.xml, background)
          replaced.push(view)
        } catch (error) {
          failed.push({ view, error })
        }
      }
    })
    return { replaced, failed }
  } catch (error) {
    const unwritten = [...backgrounds.keys()].filter(
      (view) => !failed.some((it) => it.view === view),
    )
    failed.push(...unwritten.map((view) => ({ view, error })))
    return { replaced: [], failed, writeError: error }
  }
}

/** Fails with a message key for a graph model that has no background. */
function withSvgBackground(drawing: string, background: SvgBackground): string {
  const nodes = drawing ? parseNodeList(drawing) : []
  if (nodes) return JSON.stringify(withBackgroundNode(nodes, background))

  const { image, width, height } = background
  const helper = new GraphModelHelper()
  const model = helper.createModelFromXml(drawing)
  if (!helper.setBackgroundImage(model, image, width, height, true)) throw new Error('t3208')
  return formatXml(helper.transformModelIntoXml(model))
}

function withBackgroundNode(nodes: GraphNode[], { image, width, height }: SvgBackground) {
  const former = nodes.find(({ data }) => data?.base64Image)
  if (!former) return [...nodes, createBackgroundNode(image, width, height)]

  const base64Image = BACKGROUND_IMAGE_STYLE_PREFIX + image
  const data = { ...former.data, base64Image, width: `${width}`, height: `${height}` }
  return nodes.map((node) => (node === former ? { ...node, width, height, data } : node))
}
