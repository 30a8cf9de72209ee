/*
 * Joins the screen's write access from the context with a tab and a user into one check per row.
 * The result keeps its identity until one of the three changes, so it can stand in dependency
 * lists.
 */
import { use, useMemo } from 'react'
import { isListItemAuthorized } from '@/unit/menus/itemAccess'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import type { LoginUser } from '@/unit/session/user'
import { ConfigurationAuthContext } from '../state/ConfigurationAuthProvider'

/** Which rows of a tab the user may write on this screen. */
export function useConfigurationAuth(
  tab: { authtype?: string } | null | undefined,
  user: LoginUser | null,
) {
  const { writeAccess } = use(ConfigurationAuthContext)
  return useMemo(
    () => ({
      writeAccess,
      getItemIsAuthorized: (item: ConfigurationItem) =>
        isListItemAuthorized(tab, item, user, writeAccess),
    }),
    [tab, user, writeAccess],
  )
}
