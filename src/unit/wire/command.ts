import { buildCmdXml, type XmlAttributes, type XmlItem } from './buildXml'
import { buildAuthHeader, removeCredentials } from './credentials'
import { buildProxyHeader, buildProxyUrl, getProxyConfig } from './proxy'
import { type ReplyOptions, readReply, type XmlReply } from './reply'
import { withTimeLimit } from './timeLimit'
import { getSessionToken } from './tokens'
import { stripXmlCgi } from './urls'

export interface XmlCommand {
  url: string
  attributes: XmlAttributes
  items?: readonly XmlItem[]
  cfg?: XmlCommandOptions
}

export interface XmlCommandOptions extends ReplyOptions {
  /** Fails with a `TimeLimitError` after this long. Without it a command waits as long as it takes. */
  timeLimitMs?: number
}

/** The one road to a unit. `Reply` names the fields that the caller expects; nothing checks them. */
export async function sendXmlCommand<Reply = XmlReply>(command: XmlCommand): Promise<Reply> {
  return postXmlBody<Reply>({ body: buildCmdXml(command), url: command.url, cfg: command.cfg })
}

/** Sends a command whose children are a ready-made run of `b64` elements. */
export async function sendMultiB64Command<Reply = XmlReply>(command: {
  url: string
  attributes: XmlAttributes
  multipleB64: string
}): Promise<Reply> {
  const startTag = buildCmdXml({ attributes: command.attributes }).replace(/\/>$/, '>')
  return postXmlBody<Reply>({ body: `${startTag}${command.multipleB64}</cmd>`, url: command.url })
}

/** Posts a built command. Proxy and token are those of this moment, unless the caller brings its own. */
export async function postXmlBody<Reply = XmlReply>(
  { body, url, cfg }: { body: string; url: string; cfg?: XmlCommandOptions },
  proxy = getProxyConfig(),
  token = getSessionToken(stripXmlCgi(url)),
): Promise<Reply> {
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

  const text = await withTimeLimit(cfg?.timeLimitMs, async (signal) => {
    const response = await fetch(target, { ...request, signal })
    // With 401 the unit says in the body why it refused.
    if (response.ok || response.status === 401) return response.text()
    throw new Error(response.statusText || `HTTP ${response.status}`)
  })
  return (await readReply(text, cfg)) as Reply
}
