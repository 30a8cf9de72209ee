import type { ServerResponse } from 'node:http'
import { setTimeout as sleep } from 'node:timers/promises'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { send, sendXml } from './http/exchange'
import { errorReply, reply } from './wire/command'
import { writeXml } from './wire/xml'

export type Trouble =
  | keyof typeof FAULTS
  | { error: XmlErrorCode; message?: string }
  /** This text in place of the answer. */
  | { reply: string }
  /** The true answer, but this many milliseconds late. */
  | { delay: number }
  /** The true answer, held back until the test lets it go. */
  | { until: Promise<unknown> }

export interface TroubleScope {
  /** An action, a `sw_upgrade_cmd` or a file such as "metadata.json". Default: any command. */
  action?: string
  /** How many requests it hits. Default 1; `Infinity` lasts until `recover()`. */
  times?: number
  /** How many matching requests pass first. */
  after?: number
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
  'broken-xml': (response) => sendXml(response, '<resp error="0"><device name="Dai'),
  'empty-body': (response) => sendXml(response, ''),
  'missing-error': (response) => sendXml(response, writeXml(reply({ error: undefined }))),
  'operation-failed': (response) =>
    sendXml(response, writeXml(reply({ operation: 'Failed', message: 'Operation failed' }))),
} satisfies Record<string, (response: ServerResponse) => void>

/**
 * Lets the first trouble planned for a request of one of these names happen.
 * True when it has taken the place of the answer.
 */
export async function causeTrouble(
  planned: PlannedTrouble[],
  names: (string | undefined)[],
  response: ServerResponse,
): Promise<boolean> {
  const trouble = takeTrouble(planned, names)
  if (!trouble) return false
  if (typeof trouble === 'string') FAULTS[trouble](response)
  else if ('reply' in trouble) sendXml(response, trouble.reply)
  else if ('error' in trouble)
    sendXml(response, writeXml(errorReply(trouble.error, trouble.message ?? '')))
  else {
    await ('delay' in trouble ? sleep(trouble.delay, undefined, { ref: false }) : trouble.until)
    return false
  }
  return true
}

function takeTrouble(planned: PlannedTrouble[], names: (string | undefined)[]) {
  for (const plan of planned.filter(({ action }) => names.includes(action))) {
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
