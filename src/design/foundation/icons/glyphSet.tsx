import { type ComponentType, type SVGProps, useEffect, useSyncExternalStore } from 'react'
import { firstGlyphs } from './firstGlyphs'
import { ICON } from './glyphs'
import { NotFoundGlyph, QuillaryGlyph, VeltronaGlyph } from './pictures'

const IRREGULAR_KEYS: Record<string, string> = {
  csv: 'CSVGlyph',
  hp_control: 'HPControlGlyph',
  hvac_copy: 'HVACCopyGlyph',
  hvac_layout: 'HVACLayoutGlyph',
}

const FILLED = { stroke: 'none' }
const STROKED = {
  fill: 'none',
  strokeWidth: 1.8,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const

const keyByName = new Map<string, string>(Object.values(ICON).map((name) => [name, glyphKey(name)]))

const glyphSet: Record<string, ComponentType> = {
  ...artworks(firstGlyphs, FILLED),
  NotFoundGlyph,
  QuillaryGlyph,
  VeltronaGlyph,
}

const importPackageGlyphs = retriable(() => import('./packageGlyphs'))
const importEquipmentGlyphs = retriable(() => import('./equipmentGlyphs'))
let loading: Promise<void> | undefined
const listeners = new Set<() => void>()

/** The artwork of a glyph; nothing until it is loaded, or for a name that is no value of `ICON`. */
export function getGlyphComponent(name: string): ComponentType | undefined {
  const key = keyByName.get(name)
  return key === undefined ? undefined : glyphSet[key]
}

/** As `getGlyphComponent`, but fetches an artwork that is not loaded and redraws its caller. */
export function useGlyphComponent(name = '') {
  const Artwork = useSyncExternalStore(subscribe, () => getGlyphComponent(name))
  useEffect(() => {
    if (keyByName.has(name) && !getGlyphComponent(name)) void loadAllGlyphs()
  }, [name])
  return Artwork
}

/** The whole set weighs a tenth of what the login page may load, so it comes when it is needed. */
export function loadAllGlyphs() {
  loading ??= Promise.all([importPackageGlyphs(), importEquipmentGlyphs()]).then(
    ([{ packageGlyphs }, { equipmentGlyphs }]) => {
      Object.assign(glyphSet, artworks(packageGlyphs, FILLED), artworks(equipmentGlyphs, STROKED))
      for (const notify of listeners) notify()
    },
    (error) => {
      // The next icon tries again.
      loading = undefined
      console.warn(`The icons could not be loaded: ${error}`)
    },
  )
  return loading
}

/**
 * An older Chromium never fetches a failed import again, but names its address in the error. Under
 * a new fragment that address is new to the browser, and the same to the server.
 */
function retriable<Module>(load: () => Promise<Module>) {
  let failedUrl: string | undefined
  let tries = 0
  return async (): Promise<Module> => {
    if (failedUrl) return import(/* @vite-ignore */ `${failedUrl}#${++tries}`)
    return load().catch((error) => {
      failedUrl = String(error).match(/\w+:\/\/\S+$/)?.[0]
      throw error
    })
  }
}

function subscribe(notify: () => void) {
  listeners.add(notify)
  return () => listeners.delete(notify)
}

function glyphKey(name: string) {
  const words = name.replace(/(?:^|[-_])(.)/g, (_, first: string) => first.toUpperCase())
  return IRREGULAR_KEYS[name] ?? `${words}Glyph`
}

/** Scales paths from their 24 by 24 grid to the 84 by 84 view box. */
function artworks(paths: Record<string, string>, paint: SVGProps<SVGPathElement>) {
  return Object.fromEntries(
    Object.entries(paths).map(([key, path]) => [
      key,
      () => <path d={path} transform="scale(3.5)" {...paint} />,
    ]),
  )
}
