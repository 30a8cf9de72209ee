import { toArray } from '@/lib/lists'
import { readListPage } from '../../menus/lists'
import { ConfigurationMenuId } from '../../menus/menuIds'
import type { LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import { textOf } from '../../wire/reply'
import { wrapFailure } from '../../wire/xmlError'
import { SECURITY_LEVEL_PNUM, SECURITY_LIST_INDEX } from '../constants'

/** The unit's enforcement level, which decides the warning before a restart; null when it has none. */
export async function readSecurityLevel(url: string, unit: UnitRecord, user: LoginUser) {
  try {
    const list = [ConfigurationMenuId.SECURITY_TAB, SECURITY_LIST_INDEX] as const
    const { items } = await readListPage([url, unit, ...list, user])
    const level = toArray(items?.l).find(
      ({ pnum }) => textOf(pnum)?.split('|')[0]?.trim() === SECURITY_LEVEL_PNUM,
    )
    return textOf(level?.iVal) ?? null
  } catch (cause) {
    // Not as the unit's refusal: a user who may not see the list came to look at a floor plan.
    throw wrapFailure(cause, 'The security level was not read')
  }
}
