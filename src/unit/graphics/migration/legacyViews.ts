import { DEVICE_PARAMS_ERROR } from '../../devices/enumerations'
import type { LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import { isXmlError } from '../../wire/xmlError'
import { parseFlpFile } from '../formats/containers'
import { refuseAbsentOwners, UnreadPointsError } from '../points/matchPoints'
import { type FlpView, type NamedBase64File, parseFlpFilesToViews } from '../points/pointDrawings'
import type { UnitNetworkOf, UrlOf } from '../values/pointLists'

/** What it takes to find the points that a file names. */
export interface MigrationSite {
  units: readonly UnitRecord[]
  user: LoginUser | null
  urlOf: UrlOf
  unitNetworkOf: UnitNetworkOf
}

export interface ParsedProject {
  /** Absent for plans that came without a project. */
  name?: string
  flpFiles: FlpView[]
}

/** Of many files, the user has to know which one to leave out. */
export class DamagedFileError extends Error {
  readonly filename: string

  constructor(filename: string, cause: unknown) {
    super(`Could not parse ${filename}`, { cause })
    this.filename = filename
  }
}

/** Whatever fails in `parse` is the file's fault, unless it is a unit's. */
export async function parseNamedFile<Result>(filename: string, parse: () => Promise<Result>) {
  try {
    return await parse()
  } catch (cause) {
    throw isXmlError(cause) || cause instanceof UnreadPointsError
      ? cause
      : new DamagedFileError(filename, cause)
  }
}

export function isUnansweredRead(error: unknown): boolean {
  return error instanceof Error && error.message === DEVICE_PARAMS_ERROR
}

export function toFlpView(file: NamedBase64File, site: MigrationSite): Promise<FlpView> {
  const { units, user, urlOf, unitNetworkOf } = site
  return parseNamedFile(file.name, async () => {
    refuseAbsentOwners(parseFlpFile(file.b64).projectDatapointsParsed, units, urlOf)
    const [view] = await parseFlpFilesToViews(units, user, [file], urlOf, unitNetworkOf)
    return view as FlpView
  })
}
