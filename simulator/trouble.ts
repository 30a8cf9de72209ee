import type { ServerResponse } from 'node:http'
import { setTimeout as sleep } from 'node:timers/promises'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { send, sendXml } from './http/exchange'
import { type Bend, bendAnswer } from './wire/bend'
import { errorReply, type RefusalCode, reply } from './wire/command'
import { writeXml, type XmlElement } from './wire/xml'

export type Trouble =
  | keyof typeof FAULTS
  /** The command is carried out, and then the connection closes: a browser may send it again. */
  | 'lost-answer'
  /** The browser's line drops for so many milliseconds, and the unit goes on. */
  | { lineDown: number; loses: 'command' | 'answer' }
  /** The same as 'lost-answer' for a client that never repeats: it arrives again so much later. */
  | { repeatedAfter: number }
  | { error: RefusalCode; message?: string }
  /** A step of an update that is refused, though the command was understood. */
  | { returnCode: string }
  /** Of the cloud proxy, which answers so for a unit that it does not reach. */
  | { status: number }
  /** This text in place of the answer. */
  | { reply: string }
  /** The true answer to a command, its text fields written in another form or left out. */
  | Bend
  /** The true answer, but this many milliseconds late. */
  | { delay: number }
  /** The true answer, held back until the test lets it go. */
  | { until: Promise<unknown> }

export interface TroubleScope {
  /** An action, a `sw_upgrade_cmd` or a file such as "metadata.json". Default: any command. */
  action?: string
  /** Only commands for this table: every navigation also reads the store's settings. */
  tableaddress?: number | string
  /** Only commands for this list of the table. */
  index?: number | string
  /** Only commands that carry these values: `{ page: 2 }`. */
  attributes?: Record<string, number | string>
  /** How many requests it hits. Default 1; `Infinity` lasts until `recover()`. */
  times?: number
  /** How many matching requests pass first. */
  after?: number
}

interface Request {
  /** What a scope's `action` may be, to hit it. */
  names: (string | undefined)[]
  attributes?: Record<string, string>
}

/** What only a unit can play. */
interface UnitLine {
  drop(milliseconds: number): void
  /** Lets the command arrive once more, and be answered. */
  repeat(delay: number): Promise<unknown>
}

export interface PlannedTrouble extends TroubleScope {
  trouble: Trouble
}

const FAULTS = {
  'no-answer': () => {},
  'closed-connection': (response) => response.destroy(),
  'http-500': (response) => send(response, 500, 'text/plain', 'Internal Server Error'),
  'http-401': (response) =>
    sendXml(response, writeXml(errorReply(XmlErrorCode.FAILED_AUTHORIZATION, 'Unauthorized')), 401),
  /** Of another machine that has got the unit's address. */
  'foreign-401': (response) => send(response, 401, 'text/html', '<h1>Unauthorized</h1>'),
  'broken-xml': (response) => sendXml(response, '<resp error="0"><device name="Dai'),
  'empty-body': (response) => sendXml(response, ''),
  'missing-error': (response) => sendXml(response, writeXml(reply({ error: undefined }))),
  'operation-failed': (response) =>
    sendXml(response, writeXml(reply({ operation: 'Failed', message: 'Operation failed' }))),
} satisfies Record<string, (response: ServerResponse) => void>

/**
 * Lets the first trouble planned for this request happen.
 * True when it has taken the place of the answer.
 */
export async function causeTrouble(
  planned: PlannedTrouble[],
  request: Request,
  response: ServerResponse,
  answer?: () => Promise<XmlElement>,
  line?: UnitLine,
): Promise<boolean> {
  const trouble = takeTrouble(planned, request)
  if (!trouble) return false
  if (trouble === 'lost-answer') {
    await answer?.()
    response.destroy()
  } else if (typeof trouble === 'object' && 'lineDown' in trouble) {
    if (trouble.loses === 'answer') await answer?.()
    line?.drop(trouble.lineDown)
    response.destroy()
  } else if (typeof trouble === 'object' && 'repeatedAfter' in trouble) {
    await answer?.()
    await line?.repeat(trouble.repeatedAfter)
  } else if (typeof trouble === 'string') FAULTS[trouble](response)
  else if ('reply' in trouble) sendXml(response, trouble.reply)
  else if ('status' in trouble) send(response, trouble.status, 'text/plain', 'No answer')
  else if ('returnCode' in trouble)
    sendXml(response, writeXml(reply({ return_code: trouble.returnCode })))
  else if ('error' in trouble)
    sendXml(response, writeXml(errorReply(trouble.error, trouble.message ?? '')))
  else if ('bend' in trouble) {
    if (!answer) return false
    sendXml(response, writeXml(bendAnswer(await answer(), trouble)))
  } else {
    await ('delay' in trouble ? sleep(trouble.delay, undefined, { ref: false }) : trouble.until)
    return false
  }
  return true
}

/** Gives the call that lets the held requests go on. */
export function planHold(planned: PlannedTrouble[], scope: TroubleScope) {
  let release = () => {}
  const until = new Promise<void>((resolve) => {
    release = resolve
  })
  planned.push({ trouble: { until }, ...scope })
  return release
}

export function takeTrouble<Kind>(planned: (TroubleScope & { trouble: Kind })[], request: Request) {
  for (const plan of planned.filter((scope) => isInScope(request, scope))) {
    if (plan.after) {
      plan.after -= 1
      continue
    }
    plan.times = (plan.times ?? 1) - 1
    if (plan.times <= 0) planned.splice(planned.indexOf(plan), 1)
    return plan.trouble
  }
  return undefined
}

function isInScope(request: Request, { action, tableaddress, index, attributes }: TroubleScope) {
  return (
    request.names.includes(action) &&
    Object.entries({ tableaddress, index, ...attributes }).every(
      ([name, value]) => value === undefined || request.attributes?.[name] === String(value),
    )
  )
}
