import { useEffect, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import type { LoginUser } from '@/unit/session/user'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { ProxySettings } from '@/unit/wire/proxy'
import { fetchProxyUser } from './proxyUser'
import { getSegmentationValues, type SegmentationValues } from './segmentation'

interface Inputs {
  units: UnitRecord[]
  user: LoginUser | null | undefined
  width: number
  orientation: string
  proxy: ProxySettings | null
  proxyUserService?: string
  pollingInterval?: number
}

/** The present values. Equal ones keep their identity, since new ones rebuild the flag client. */
export function useSegmentation(inputs: Inputs) {
  const {
    units,
    user,
    width,
    orientation,
    proxy,
    proxyUserService,
    pollingInterval = 5000,
  } = inputs
  const [values, setValues] = useState<SegmentationValues>()

  useEffect(() => {
    let timer: number | undefined
    let isStopped = false

    async function refresh() {
      const own = getSegmentationValues(units, user, { width, orientation })
      const proxyUser =
        proxy?.token && proxyUserService
          ? await fetchProxyUser(proxy, proxyUserService).catch(() => ({ mail: 'N/A' }))
          : {}
      if (isStopped) return
      const next = own && { ...own, ...proxyUser }
      setValues((kept) => (isDeepEqual(kept, next) ? kept : next))
      timer = window.setTimeout(refresh, pollingInterval)
    }

    void refresh()
    return () => {
      isStopped = true
      clearTimeout(timer)
    }
  }, [units, user, width, orientation, proxy, proxyUserService, pollingInterval])

  return values
}
