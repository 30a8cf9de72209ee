import { useCallback, useMemo } from 'react'
import { buildCommandUrl } from '@/unit/wire/urls'
import { useApp } from './AppStateProvider'

/** The login unit's command URL, and the address in it. */
export function useXmlUrl() {
  const [{ protocol, xmlBackendIp: ip }, dispatch] = useApp()
  const setIp = useCallback(
    (address: string) => dispatch({ type: 'SET_BE_IP', payload: address }),
    [dispatch],
  )
  return useMemo(() => ({ url: buildCommandUrl(protocol, ip), ip, setIp }), [protocol, ip, setIp])
}
