import { nextTask } from '@/lib/pause'
import { buildCmdXml, type XmlAttributes, type XmlItem } from './buildXml'
import { buildAuthHeader, hasPassword, removeCredentials } from './credentials'
import { bindToLogin, hasLoggedOut } from './loginNumber'
import {
  buildProxyHeader,
  buildProxyUrl,
  ExpiredTokenError,
  getProxyConfig,
  type ProxyConfig,
} from './proxy'
import { type ReplyOptions, readReply, type XmlReply } from './reply'
import { ConnectionError, type TimedRequest, timedFetch } from './timedFetch'
import { getSessionToken } from './tokens'
import { stripXmlCgi } from './urls'

export interface XmlCommand {
  url: string
  attributes: XmlAttributes
  items?: readonly XmlItem[]
  cfg?: XmlCommandOptions
}

export interface XmlCommandOptions
  extends ReplyOptions,
    Pick<TimedRequest, 'isNeverDropped' | 'answerLimitMs' | 'signal'> {
  /** By default `READ_TIME_LIMIT_MS`; for none, `NO_TIME_LIMIT`. */
  timeLimitMs?: number
  /** For a write that need not wait until the login unit has proved to be of the same store. */
  skipsStoreCheck?: boolean
}

const LARGE_BODY_LENGTH = 1_000_000

type SessionKeeper = <Reply>(
  command: Omit<XmlCommand, 'items'>,
  send: () => Promise<Reply>,
) => Promise<Reply>

let keepSession: SessionKeeper = (_, send) => send()

/** What becomes of a lost session is for the site to say: it knows which unit the user works on. */
export function setSessionKeeper(keeper: SessionKeeper) {
  keepSession = keeper
}

/** The one road to a unit. `Reply` names the fields that the caller expects; nothing checks them. */
export async function sendXmlCommand<Reply = XmlReply>(command: XmlCommand): Promise<Reply> {
  const { url, cfg } = command
  return keepSession(command, () => postXmlBody<Reply>({ body: buildCmdXml(command), url, cfg }))
}

/** Sends a command whose children are a ready-made run of `b64` elements. */
export async function sendMultiB64Command<Reply = XmlReply>(command: {
  url: string
  attributes: XmlAttributes
  multipleB64: string
  cfg?: XmlCommandOptions
}): Promise<Reply> {
  const startTag = buildCmdXml({ attributes: command.attributes }).replace(/\/>$/, '>')
  const body = `${startTag}${command.multipleB64}</cmd>`
  return keepSession(command, () => postXmlBody<Reply>({ ...command, body }))
}

/** Posts a built command. Proxy and token are those of this moment, unless the caller brings its own. */
export async function postXmlBody<Reply = XmlReply>(
  { body, url, cfg }: { body: string; url: string; cfg?: XmlCommandOptions },
  proxy = getProxyConfig(),
  token = getSessionToken(stripXmlCgi(url)),
): Promise<Reply> {
  const isSameLogin = bindToLogin()
  // The next step of work that a logout has overtaken: the token is gone, so the password would go.
  if (hasLoggedOut() && removeCredentials(body) !== body) throw new Error('The login has ended')
  // Or a link has, which logs in without a password, and may lead to another store.
  if (proxy.proxyEnabled && !token && hasPassword(body)) throw new Error('The login has ended')

  const request: RequestInit = {
    method: 'POST',
    mode: 'cors',
    credentials: proxy.proxyEnabled ? 'include' : 'same-origin',
    headers: {
      'Content-Type': proxy.proxyEnabled ? 'application/xml' : 'application/x-www-form-urlencoded',
      ...buildAuthHeader(url, body, token),
      ...buildProxyHeader(proxy),
    },
    // Also over HTTP, where the token itself is not sent.
    body: encodeURIComponent(token ? removeCredentials(body) : body),
  }
  const target = proxy.proxyEnabled ? buildProxyUrl(proxy, url) : url

  if (body.length > LARGE_BODY_LENGTH) {
    // Encoding it and handing it to the browser each take a while: let the page draw in between.
    await nextTask()
    if (!isSameLogin()) throw new Error('The login has ended')
  }

  const text = await timedFetch(target, (response) => readBody(response, proxy), {
    ...request,
    timeLimitMs: cfg?.timeLimitMs,
    answerLimitMs: cfg?.answerLimitMs,
    isNeverDropped: cfg?.isNeverDropped,
    signal: cfg?.signal,
    unitUrl: url,
  })
  const reply = await readReply(text, cfg)
  // Or that next step would go out in the name of whoever has logged in since.
  if (!cfg?.isNeverDropped && !isSameLogin()) throw new Error('The login has ended')
  return reply as Reply
}

async function readBody(response: Response, { proxyEnabled }: ProxyConfig) {
  if (response.ok) return response.text()
  const reason = response.statusText || `HTTP ${response.status}`
  // So the proxy answers for a unit that it does not reach.
  if (proxyEnabled && [502, 503, 504].includes(response.status)) throw new ConnectionError(reason)
  if (response.status !== 401) throw new Error(reason)

  // With 401 the unit says in the body why it refused.
  const text = await response.text()
  if (proxyEnabled && !/<resp[\s/>]/.test(text)) throw new ExpiredTokenError()
  return text
}
