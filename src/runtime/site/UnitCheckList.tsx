import { CheckLine } from '@/design/components/fields/CheckLine'
import { Div } from '@/design/foundation/styling/primitives'
import {
  getEntryAddress,
  getEntryLabel,
  isUnit,
  type SiteEntry,
  useSiteEntries,
} from './siteEntries'
import { TiledUnits, type TiledUnitsProps } from './TiledUnits'

interface UnitCheckListProps {
  /** The addresses of the ticked units, in the order of ticking. */
  ticked: readonly string[]
  onChange: (ticked: string[]) => void
  /** Draws a tile for each unit. */
  tiles?: Pick<TiledUnitsProps<SiteEntry>, 'title' | 'styles'>
  /** The beginning of each line's. */
  testId: string
}

/** The choice of several units. Those that failed to load are listed, but cannot be chosen. */
export function UnitCheckList({ ticked, onChange, tiles, testId }: UnitCheckListProps) {
  const { entries } = useSiteEntries()

  function drawLine(entry: SiteEntry) {
    const id = getEntryAddress(entry)
    const others = ticked.filter((address) => address !== id)
    return (
      <Div key={id} testId={`${testId}-${id}-label`} flex="1">
        <CheckLine
          id={id}
          name={id}
          testId={`${testId}-${id}-checkbox`}
          label={getEntryLabel(entry)}
          checked={isUnit(entry) && ticked.includes(id)}
          disabled={!isUnit(entry)}
          onChange={(isTicked) => onChange(isTicked ? [...others, id] : others)}
        />
      </Div>
    )
  }
  return tiles ? (
    <TiledUnits {...tiles} units={entries} content={drawLine} />
  ) : (
    entries.map(drawLine)
  )
}
