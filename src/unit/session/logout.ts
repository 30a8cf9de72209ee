import type { Dispatch } from '@/lib/reducerStore'
import type { UnitsAction } from '../site/unitsState'
import { buildCmdXml, type XmlAttributes } from '../wire/buildXml'
import { postXmlBody } from '../wire/command'
import { endLogin } from '../wire/loginNumber'
import { getProxyConfig } from '../wire/proxy'
import { removeEntries, SessionKey } from '../wire/sessionEntries'
import { clearSessionTokens, getSessionTokens, listSessionUrls } from '../wire/tokens'
import { toCommandUrl } from '../wire/urls'
import { SessionCmd, XmlAction } from '../wire/vocabulary'
import type { AppAction } from './appState'
import type { AuthAction } from './authState'

export function logoutUser(
  authDispatch: Dispatch<AuthAction>,
  unitsDispatch?: Dispatch<UnitsAction>,
  appDispatch?: Dispatch<AppAction>,
) {
  authDispatch({ type: 'LOGOUT_USER' })
  unitsDispatch?.({ type: 'CLEAR_UNITS' })
  appDispatch?.({ type: 'SET_BE_IP', payload: '' })
}

/** For a unit that has restarted, and so has no session left to clear. */
export function resetLogoutUser(dispatch: Dispatch<AuthAction>) {
  dispatch({ type: 'RESET_LOGOUT_USER' })
}

/** Forgets the login at once, then tells the units. Never fails. */
export async function clearSession(skipClearCommand = false): Promise<void> {
  endLogin()
  removeEntries(...ENTRIES_OF_A_LOGIN)

  // Copies: a dead unit can hold the steps below up until the next user has logged in.
  const proxy = getProxyConfig()
  const tokens = getSessionTokens()
  if (!skipClearCommand) clearSessionTokens()

  const sendToAll = (baseUrls: string[], attributes: XmlAttributes) =>
    Promise.all(
      baseUrls.map((baseUrl) =>
        postXmlBody(
          {
            body: buildCmdXml({ attributes }),
            url: toCommandUrl(baseUrl),
            cfg: { isNeverDropped: true },
          },
          proxy,
          tokens[baseUrl],
        ).catch((error) => console.warn(`Could not end the session at ${baseUrl}: ${error}`)),
      ),
    )

  if (proxy.proxyEnabled) await sendToAll(Object.keys(tokens), { action: XmlAction.LOG_OUT })
  if (skipClearCommand) return

  await sendToAll(listSessionUrls(tokens), { session_cmd: SessionCmd.CLEAR })
}

const ENTRIES_OF_A_LOGIN = [
  SessionKey.METADATA,
  SessionKey.PROXY,
  SessionKey.AUTH_LEVEL,
  SessionKey.LANGUAGE,
  SessionKey.PASSWORD,
  SessionKey.USER,
  SessionKey.BACKEND_IP,
  SessionKey.CHANGE_TOKEN,
  SessionKey.SELECTED_UNIT,
  SessionKey.INITIAL_UNIT,
]
