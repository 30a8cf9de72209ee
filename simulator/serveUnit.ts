/*
 * Answers HTTP requests for one simulated unit: a GET leads to a file, anything else must go to
 * /xml.cgi and carry a command. A command is read, logged, put through the planned trouble, and
 * only then carried out and answered. The unit holds the shared state: its log, its troubles and
 * its restart count. Because requests overlap while they wait, the restart count is read before a
 * wait and compared after it, so that a command from before a restart gets no answer.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import { TLSSocket } from 'node:tls'
import {
  allowCrossOrigin,
  header,
  requestPath,
  send,
  sendJson,
  sendNotFound,
  sendXml,
} from './http/exchange'
import { type Pages, servePage } from './http/pages'
import { dropLine, isOutOfReach, later, type Unit } from './state'
import { publicFile } from './topics/files'
import { metadataOf } from './topics/units'
import { causeTrouble } from './trouble'
import { countRestartOrders } from './updates/restarts'
import { answerCommand, commandName, readCommand } from './wire/answerCommand'
import { type Arrival, type Command, errorReply, Refusal } from './wire/command'
import { writeXml } from './wire/xml'

export const AUTH_HEADER = 'rzhm-auth'
export const COMMAND_HEADERS = `${AUTH_HEADER}, authorization, content-type`

/** `npm start` may run for days. */
const LOG_LENGTH = 10_000

/** After which a browser finds out that a restart has cut a silent connection. */
const CONNECTION_CHECK_MS = 60_000

/** The unit's own web server. */
export function serveUnit(
  unit: Unit,
  request: IncomingMessage,
  response: ServerResponse,
  pages?: Pages,
) {
  // Comes before the cross-origin check, so that a unit that is away does not answer even a
  // browser's preflight request.
  if (isOutOfReach(unit)) return response.destroy()
  if (allowCrossOrigin(request, response, { headers: COMMAND_HEADERS })) return
  const path = requestPath(request)
  if (request.method === 'GET') return serveFile(unit, path.slice(1), response, pages)
  if (path !== '/xml.cgi') return sendNotFound(response)
  // One port takes both schemes, so this is decided for each connection by its socket.
  const secure = request.socket instanceof TLSSocket
  return serveCommand(unit, request, response, { secure, authHeader: header(request, AUTH_HEADER) })
}

export async function serveCommand(
  unit: Unit,
  request: IncomingMessage,
  response: ServerResponse,
  arrival: Arrival,
) {
  const command = readCommand(await text(request), arrival)
  // A body that cannot be read as a command never reaches `receive`, so it is neither logged nor
  // met by trouble.
  if (command instanceof Refusal) {
    return sendXml(response, writeXml(errorReply(command.code, command.message)))
  }
  return receive(unit, command, response)
}

async function receive(unit: Unit, command: Command, response: ServerResponse) {
  // `push` returns the new length: entry 10,001 drives out the oldest.
  if (unit.log.push(command) > LOG_LENGTH) unit.log.shift()

  const names = [undefined, command.action, commandName(command)]
  const { restarts } = unit
  // Passed on as a function, so that the trouble can decide whether and when the command is
  // carried out.
  const answer = () => answerCommand(unit, command)
  const request = { names, attributes: command.attributes }
  const line = {
    drop: (milliseconds: number) => dropLine(unit, milliseconds),
    // A repeated command takes the whole way again: it is logged once more, as a copy, and can
    // meet further trouble. The unit may have gone away during the delay, hence the second check
    // of its reach.
    async repeat(delay: number) {
      if (delay) await new Promise<void>((resolve) => later(unit, delay, resolve))
      if (isOutOfReach(unit)) response.destroy()
      else await receive(unit, { ...command }, response)
    },
  }
  if (await causeTrouble(unit.troubles, request, response, answer, line)) return
  // The wait above may have outlasted a restart. Answering now would carry out an old command in
  // the restarted unit.
  if (unit.restarts > restarts) return response.destroy()
  const orders = countRestartOrders(unit)
  const answering = answer()
  // Read before waiting, when only this command can have ordered a restart.
  const silence = countRestartOrders(unit) > orders ? unit.record.onRestart : undefined
  // Awaited even if the reply is then withheld, since the command is to be carried out in either
  // case.
  const xml = writeXml(await answering)
  if (silence === 'closes') response.destroy()
  else if (silence === 'http-500') send(response, 500, 'text/plain', 'Internal Server Error')
  else if (silence === 'hangs') later(unit, CONNECTION_CHECK_MS, () => response.destroy())
  else sendXml(response, xml)
}

export async function serveFile(unit: Unit, name: string, response: ServerResponse, pages?: Pages) {
  // A file is matched by its bare name, such as "env.js", so trouble can be planned for a single
  // file.
  if (await causeTrouble(unit.troubles, { names: [name] }, response)) return
  const metadata = name === 'metadata.json' && metadataOf(unit)
  if (metadata) return sendJson(response, metadata)
  // The unit's own public files come before the pages and hide a page of the same name.
  const file = publicFile(unit, name)
  if (file) return send(response, 200, 'application/octet-stream', file)
  return pages ? servePage(pages, name, response) : sendNotFound(response)
}
