/*
 * Shows the tiles in their main states, with click handlers that do nothing.
 */
import { ICON } from '../../foundation/icons/glyphs'
import { RadioGroup } from '../fields/RadioGroup'
import { RadioGroupTile } from './RadioGroupTile'
import { SystemTile } from './SystemTile'

/**
 * The second tile is disabled and has a message, which is what the tooltip needs to appear; the
 * first has neither.
 */
export function SystemTiles() {
  return (
    <div className="gallery-row">
      <SystemTile title="Software update" icon={ICON.UPDATE} onClick={() => {}} />
      <SystemTile
        title="Import database"
        icon={ICON.DB_IMPORT}
        onClick={() => {}}
        disabled
        accessMessage="This function is not available."
      />
    </div>
  )
}

/**
 * Values are strings, so the selection has to be "0" and not the number 0. The third tile shows
 * the disabled look.
 */
export function RadioTiles() {
  return (
    <RadioGroup selected="0">
      <RadioGroupTile value="0" label="Unit 0: Main" />
      <RadioGroupTile value="1" label="Unit 1: Annex" />
      <RadioGroupTile value="2" label="Unit 2: Bakery" isDisabled />
    </RadioGroup>
  )
}
