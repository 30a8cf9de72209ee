/*
 * Shows the value in its three sizes, in the warning colour and as a loading placeholder, where
 * the default and the `medium` height stand side by side.
 */
import { BigValue } from './BigValue'

export function Sizes() {
  return (
    <div className="gallery-row">
      <BigValue value="-18.4" suffix="°C" />
      <BigValue value="-18.4" suffix="°C" medium />
      <BigValue value="-18.4" suffix="°C" small />
    </div>
  )
}

export function Warning() {
  return <BigValue value="9.2" suffix="°C" warning styles={{ root: { justifyContent: 'start' } }} />
}

export function Loading() {
  return (
    <div className="gallery-row">
      <BigValue loading suffix="°C" />
      <BigValue loading medium />
    </div>
  )
}
