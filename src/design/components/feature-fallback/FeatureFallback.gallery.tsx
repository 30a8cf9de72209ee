import { FeatureFallback } from './FeatureFallback'

export function FillingItsBox() {
  return (
    <div style={{ width: 168, height: 168 }}>
      <FeatureFallback />
    </div>
  )
}
