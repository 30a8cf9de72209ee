import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useReturnWatch } from '@/runtime/site/useReturnWatch'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { convertReadablePart, type UnitView } from '@/unit/graphics/files/unitView'
import type { View } from '@/unit/graphics/model/View'
import { getRuleSourceIds } from '@/unit/graphics/points/pointRules'
import { isSameAddress } from '@/unit/site/unitRecord'
import { listUnreadUnits } from '@/unit/site/unitsState'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'

export const VIEWER_NOTICE = { title: 't17', seconds: 3 }

interface Outcome {
  isLoading: boolean
  /** The last one read. */
  view?: UnitView
  /** The labels of the units whose points are missing from it. */
  unreadUnits: string[]
  /** Where those of them are that have joined the site. */
  unreadUrls: string[]
}

const UNREAD: Outcome = { isLoading: true, unreadUnits: [], unreadUrls: [] }

/**
 * The view in this file of the unit. Each file is read once while the caller lives, also when the
 * user has moved on meanwhile; one that failed or lacks a unit's points is read again at the next
 * visit, when that unit answers again, or by `retry`.
 */
export function useUnitView(filename: string | undefined) {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, unreadNetworks, getFirstValidUrl: urlOf, getFirstValidUnitNetwork } = useUnit()
  const { showError } = useNotices()
  const logOut = useLostSessionLogout()
  const [outcomes, setOutcomes] = useState<ReadonlyMap<string, Outcome>>(new Map())
  const begun = useRef(new Set<string>())

  async function read(name: string | undefined) {
    if (!name || !user || begun.current.has(name)) return
    const isSameLogin = bindToLogin()
    const note = (news: Partial<Outcome>) =>
      setOutcomes((all) => new Map(all).set(name, merge(all.get(name), news)))
    begun.current.add(name)
    note({ isLoading: true })
    try {
      const file = await readUnitFileChunked([user, url, name])
      const opened = await convertReadablePart(file, units, user, urlOf, getFirstValidUnitNetwork)
      const { view, unread } = opened
      const absent = unreadNetworks.filter(({ addr }) =>
        view.unmatched.some(({ point }) => isSameAddress(String(point.host), addr)),
      )
      const unreadUnits = listUnreadUnits(unread, absent)
      if (unreadUnits.length > 0) begun.current.delete(name)
      const unreadUrls = unread.flatMap((unit) => urlOf(unit) ?? [])
      note({ isLoading: false, view, unreadUnits, unreadUrls })
    } catch (error) {
      if (!isSameLogin()) return
      begun.current.delete(name)
      note({ isLoading: false })
      if (isSessionLost(error)) logOut()
      else showError('t3818', VIEWER_NOTICE)
    }
  }
  const visit = useEffectEvent(read)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a unit that is back loads them anew
  useEffect(() => void visit(filename), [filename, units])

  const { isLoading, view, unreadUnits, unreadUrls } =
    (filename && outcomes.get(filename)) || UNREAD
  useReturnWatch(unreadUrls, () => void read(filename))
  return {
    view,
    unreadUnits,
    isLoading: Boolean(filename) && isLoading && !view,
    hasFailed: Boolean(filename) && !isLoading && !view,
    retry: () => void read(filename),
  }
}

/** Names what a viewer has to draw anew: somebody else may have saved the view meanwhile. */
export function drawingKeyOf(view: View): string {
  return [view.updatedAt, view.xml.length, pointsKeyOf(view)].join(' ')
}

/** A unit that is back adds its points to a unit view. */
function pointsKeyOf({ id, rules }: View) {
  return [id, ...getRuleSourceIds(rules.getRules())].join(' ')
}

/** Each read names the labels anew, so a view that brings no other points would not fit the drawn one. */
function merge(former = UNREAD, news: Partial<Outcome>): Outcome {
  const isSame = former.view && news.view && pointsKeyOf(former.view) === pointsKeyOf(news.view)
  return { ...former, ...news, ...(isSame && { view: former.view }) }
}
