/*
 * Reads the plans that unit 0 holds and returns them grouped by project. A G08 unit gets one
 * unnamed project made of the names passed in; for others, the project files are read first to
 * learn the names. Each distinct plan is then fetched in pieces, converted and shared by the
 * projects that list it, while onStatus follows the progress. One failed read or an abort rejects
 * the whole result.
 */
import { binaryStringToText, decodeBase64 } from '@/lib/base64'
import { pause } from '@/lib/pause'
import { readFileInPieces } from '../../files/download'
import { isNewerGeneration, isUnitGeneration, UnitGeneration } from '../../site/generations'
import { isSameAddress, type UnitRecord } from '../../site/unitRecord'
import { compareSoftwareVersions } from '../../updates/compareVersions'
import { parseProjectFile } from '../formats/projectFile'
import type { FlpView } from '../points/pointDrawings'
import { readDpjFiles, readEdfAreaFile, readGraphicHtmlFile } from './legacyFiles'
import { type MigrationSite, type ParsedProject, parseNamedFile, toFlpView } from './legacyViews'

/** How far the read of one plan has come. */
export interface FileStatus {
  name: string
  /**
   * Empty until the plan has been read and converted.
   */
  fileContent: FlpView | ''
  done: boolean
  loading: boolean
  olderVersion: boolean
}

interface UnitRead {
  /** What a G08 unit is asked for. The others name their plans in projects. */
  allFlpFiles: readonly { filename: string }[]
  /** The rest that a G08 unit needs after the first piece of a file. */
  olderUnitDelayMs: number
  /**
   * Gets the full list each time: once with every plan loading, then again after each finished
   * plan.
   */
  onStatus: (files: FileStatus[]) => void
  /** Ends the reads at the next piece. */
  signal: AbortSignal
}

const PAUSE_AFTER_FILE_MS = 500
const FIRST_WITH_RAW_NAMES = 'G09.002.004'

/** The plans of unit 0, which held them for the whole site. */
export async function readViewsFromUnit(
  site: MigrationSite,
  { allFlpFiles, olderUnitDelayMs, onStatus, signal }: UnitRead,
): Promise<ParsedProject[]> {
  const { units, user, urlOf } = site
  const firstUnit = units.find(({ unit_addr }) => isSameAddress(unit_addr, '0'))
  const url = firstUnit && urlOf(firstUnit)
  if (!url) throw new Error('Unit 0 cannot be reached')

  const olderVersion = isUnitGeneration(units, [UnitGeneration.G08])
  const projects: ListedProject[] = olderVersion
    ? [{ filenames: allFlpFiles.map(({ filename }) => filename) }]
    : await readProjects(url, site)

  let files = [...new Set(projects.flatMap(({ filenames }) => filenames))].map(
    (name): FileStatus => ({ name, fileContent: '', done: false, loading: true, olderVersion }),
  )
  onStatus(files)

  // Plans of one project are read one after another, but projects run side by side, so two reads
  // may overlap.
  const readView = oncePerName(async (name) => {
    const file = await readFileInPieces(async ({ index, offsetText }) => {
      signal.throwIfAborted()
      const piece = await readGraphicHtmlFile(url, user, name, offsetText, takesRawNames(units))
      if (olderVersion && index === 0) await pause(olderUnitDelayMs)
      return piece
    })
    if (!olderVersion) await pause(PAUSE_AFTER_FILE_MS)
    // Checked again because the abort may come during the last piece or the pause; without this,
    // the plan would still be converted and reported.
    signal.throwIfAborted()

    const fileContent = await toFlpView({ name, b64: file?.b64 ?? '' }, site)
    const read = { fileContent, done: true, loading: false }
    // Builds a new list from the latest one without an await in between, so overlapping reads lose
    // no update and lists already handed out stay unchanged.
    files = files.map((status) => (status.name === name ? { ...status, ...read } : status))
    onStatus(files)
    return fileContent
  })

  return Promise.all(
    projects.map(async ({ name, filenames }) => {
      const flpFiles: FlpView[] = []
      for (const filename of filenames) flpFiles.push(await readView(filename))
      return { name, flpFiles }
    }),
  )
}

interface ListedProject {
  name?: string
  filenames: string[]
}

async function readProjects(url: string, { user }: MigrationSite): Promise<ListedProject[]> {
  const names = await readDpjFiles(url, user)
  return Promise.all(
    names.map(async (name) => {
      const { b64 = '' } = (await readEdfAreaFile(user, url, name)) ?? {}
      const parse = () => parseProjectFile(binaryStringToText(decodeBase64(b64)))
      return { name, filenames: await parseNamedFile(name, parse) }
    }),
  )
}

/**
 * The comparison tells how the unit's software stands to the constant: G09.002.003 is "lower" and
 * keeps the folder prefix, G09.002.004 is not. Anything after a hyphen in the version is ignored.
 */
function takesRawNames(units: readonly UnitRecord[]) {
  const software = units[0]?.software?.split('-')[0]
  const isEarlier = compareSoftwareVersions(FIRST_WITH_RAW_NAMES, software) === 'lower'
  return isNewerGeneration(units) && !isEarlier
}

/** Each name is worked on once, however many projects list it. */
function oncePerName<Result>(work: (name: string) => Promise<Result>) {
  const started = new Map<string, Promise<Result>>()
  return (name: string) => {
    // The promise is stored before it settles, so a second project joins a read under way. A
    // failed one is kept too and not retried.
    const result = started.get(name) ?? work(name)
    started.set(name, result)
    return result
  }
}
