import type { LoginUser } from '../session/user'
import { type ConfigurationItem, isSameRow, toInteger } from './listItem'

type Guarded = { authtype?: string } | null | undefined

/** The bit of a row's `authtype` that asks for a confirmation. */
const VERIFICATION_REQUEST = 2147483648

const USER_PASSWORD_PNUM = '4902'

/** The tab's mask, when it has one, replaces the row's. */
export function isListItemAuthorized(
  tab: Guarded,
  item: Guarded,
  user: Guarded,
  writeAccess: boolean,
): boolean {
  const tabMask = maskOf(tab)
  const itemMask = maskOf(item)
  if (tabMask === 0 && itemMask === 0) return true
  return writeAccess && (maskOf(user) & (tabMask || itemMask)) > 0
}

function maskOf(holder: Guarded): number {
  return holder ? toInteger(holder.authtype) : 0
}

export function asksForConfirmation(item: ConfigurationItem): boolean {
  return (maskOf(item) & VERIFICATION_REQUEST) !== 0
}

export function isPasswordItem(item: ConfigurationItem): boolean {
  return isUserPasswordItem(item) || Boolean(item.token?.toLowerCase().includes('password'))
}

/** The password of one of the unit's users, not that of a mail server or the like. */
export function isUserPasswordItem(item: ConfigurationItem): boolean {
  return item.pnum === USER_PASSWORD_PNUM
}

/** Whether a user of the unit logs in by this row: by a password, or by the name in the row above it. */
export function isUserLoginItem(
  item: ConfigurationItem,
  list: readonly ConfigurationItem[],
): boolean {
  const position = list.findIndex((row) => isSameRow(row, item))
  return list.slice(position, position + 2).some(isUserPasswordItem)
}

export function maskPassword(password = ''): string {
  return '*'.repeat(password.length)
}

/** A user's name stands in the row above the password. `list` is the page that the row is from. */
export function isCurrentUserPasswordItem(
  item: ConfigurationItem,
  list: readonly ConfigurationItem[],
  value: string | undefined,
  user: Pick<LoginUser, 'user' | 'password'> | null | undefined,
): boolean {
  // Through the cloud proxy nobody knows the user's name, and a free row has none either.
  if (!user?.user || !isPasswordItem(item)) return false
  const nameRow = list[list.findIndex((row) => isSameRow(row, item)) - 1]
  return nameRow?.value?.trim() === user.user.trim() && value !== user.password
}
