import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { convertUnitViewFile, type UnitView } from '@/unit/graphics/files/unitView'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'

export const VIEWER_NOTICE = { title: 't17', seconds: 3 }

/**
 * The view in this file of the unit. Each file is read once while the caller lives, also when the
 * user has moved on meanwhile; one that failed is read again at the next visit, or by `retry`.
 */
export function useUnitView(filename: string | undefined) {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, getFirstValidUrl: urlOf, getFirstValidUnitNetwork: networkOf } = useUnit()
  const { showError } = useNotices()
  const logOut = useLostSessionLogout()
  const [outcomes, setOutcomes] = useState<ReadonlyMap<string, UnitView | 'failed' | undefined>>(
    new Map(),
  )
  const begun = useRef(new Set<string>())

  async function read(name: string | undefined) {
    if (!name || !user || begun.current.has(name)) return
    const isSameLogin = bindToLogin()
    const note = (outcome?: UnitView | 'failed') =>
      setOutcomes((outcomes) => new Map(outcomes).set(name, outcome))
    begun.current.add(name)
    note(undefined)
    try {
      const file = await readUnitFileChunked([user, url, name])
      const [view] = await convertUnitViewFile(file, units, user, urlOf, networkOf)
      note(view)
    } catch (error) {
      if (!isSameLogin()) return
      begun.current.delete(name)
      note('failed')
      if (isSessionLost(error)) logOut()
      else showError('t3818', VIEWER_NOTICE)
    }
  }
  const visit = useEffectEvent(read)
  useEffect(() => void visit(filename), [filename])

  const outcome = filename ? outcomes.get(filename) : undefined
  return {
    view: outcome === 'failed' ? undefined : outcome,
    isLoading: Boolean(filename) && !outcome,
    retry: outcome === 'failed' ? () => void read(filename) : undefined,
  }
}
