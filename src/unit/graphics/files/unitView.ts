import type { LoginUser } from '../../session/user'
import { answersKnock } from '../../site/absentUnits'
import type { UnitRecord } from '../../site/unitRecord'
import { ViewSource } from '../constants'
import { formatXml } from '../drawing/formatXml'
import {
  type GraphicFileContent,
  parseFlpFile,
  parseUnitViewFile,
  toFileContent,
} from '../formats/containers'
import type { UnmatchedPoint } from '../formats/projectDataPoint'
import { View } from '../model/View'
import { ownersOf, UnreadPointsError } from '../points/matchPoints'
import { buildGraphModelFromDataPoints } from '../points/pointDrawings'
import { buildRules, dataPointsToRules } from '../points/pointRules'
import type { UnitNetworkOf, UrlOf } from '../values/pointLists'

const PATIENCE_MS = 10_000

/** A view that was made from a file of the unit, with what a save needs of that file. */
export class UnitView extends View {
  readonly source = ViewSource.SM_View
  b64ByteArray = new Uint8Array()
  unmatched: UnmatchedPoint[] = []

  override toJSON() {
    return { ...super.toJSON(), source: this.source }
  }
}

/** Fails for a damaged file, and when a unit cannot list its points. */
export async function convertUnitViewFile(
  { b64, filename }: { b64: string; filename: string },
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
): Promise<[UnitView]> {
  const { actualB64ByteArray, parsedImage, parsedDatapoints: points } = parse(b64, filename)
  const { xml, mappings, unmatched } = await buildGraphModelFromDataPoints(
    parsedImage,
    points,
    units,
    user,
    urlOf,
    unitNetworkOf,
    true,
  )

  const view = new UnitView(filename)
  view.id = `${filename}-1`
  view.sortIndex = '0'
  view.xml = formatXml(xml)
  view.rules = buildRules(dataPointsToRules(mappings, points))
  view.b64ByteArray = actualB64ByteArray
  view.unmatched = unmatched
  return [view]
}

/**
 * For a viewer: units that cannot list their points, or do not answer, cost the view only these. Gives
 * such units too, where the view has points of theirs.
 */
export async function convertReadablePart(
  file: { b64: string; filename: string },
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
): Promise<{ view: UnitView; unread: UnitRecord[] }> {
  const unread: UnitRecord[] = []
  const silences = new Map(units.map((unit) => [unit, failWhenSilent(unit, urlOf(unit))]))
  for (;;) {
    const others = units.filter((unit) => !unread.includes(unit))
    try {
      const [view] = await Promise.race([
        convertUnitViewFile(file, others, user, urlOf, unitNetworkOf),
        ...others.flatMap((unit) => silences.get(unit) ?? []),
      ])
      return {
        view,
        unread: ownersOf(
          view.unmatched.map(({ point }) => point),
          unread,
        ),
      }
    } catch (error) {
      if (!(error instanceof UnreadPointsError)) throw error
      unread.push(error.unit)
    }
  }
}

/** A long list of points is worth waiting for, unlike one of a unit that does not even answer a knock. */
function failWhenSilent(unit: UnitRecord, url: string | undefined) {
  return new Promise<never>((_, reject) => {
    if (!url) return
    const timer = setTimeout(() => reject(new UnreadPointsError(unit)), PATIENCE_MS)
    void answersKnock(url).then((isAnswered) => isAnswered && clearTimeout(timer))
  })
}

function parse(base64: string, filename: string): GraphicFileContent {
  return filename.includes('_flp') ? parseUnitViewFile(base64) : toFileContent(parseFlpFile(base64))
}
