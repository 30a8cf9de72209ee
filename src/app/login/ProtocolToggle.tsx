import { Toggle } from '@/design/components/fields/Toggle'
import { Div } from '@/design/foundation/styling/primitives'
import { useApp } from '@/runtime/session/AppStateProvider'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { UnitProtocol } from '@/unit/wire/urls'
import { reloadUnder } from './pageScheme'

export function ProtocolToggle({ disabled }: { disabled: boolean }) {
  const [{ protocol }, dispatch] = useApp()
  const isHttps = protocol === UnitProtocol.https

  function toggle() {
    const next = isHttps ? UnitProtocol.http : UnitProtocol.https
    dispatch({ type: 'SET_PROTOCOL', payload: next })
    if (!isDesktopPackage) reloadUnder(next)
  }

  return (
    <Div id="protocolToggler" display="flex" alignItems="center" justifyContent="space-between">
      <Div fontWeight="bold">{isHttps ? 'HTTPS' : 'HTTP'}</Div>
      <Toggle
        name="https"
        aria-label="HTTPS"
        isLarge
        isChecked={isHttps}
        isDisabled={disabled}
        onChange={toggle}
      />
    </Div>
  )
}
