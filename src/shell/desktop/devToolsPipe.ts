import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'

/** Speaks Chromium's DevTools protocol over a pipe, which unlike a port no other program can open. */
export function connectDevTools(toBrowser: Writable, fromBrowser: Readable) {
  /** Emits an event by its name, and the answer to a command by the command's number. */
  const messages = new EventEmitter()
  let lastId = 0
  let unfinished = ''

  fromBrowser.setEncoding('utf8').on('data', (chunk: string) => {
    const texts = (unfinished + chunk).split('\0')
    unfinished = texts.pop() ?? ''
    for (const message of texts.map((text) => JSON.parse(text))) {
      if (message.method) messages.emit(message.method, message.params)
      else messages.emit(String(message.id), message)
    }
  })
  // The pipes break when the browser ends, and its exit code tells why.
  for (const pipe of [toBrowser, fromBrowser]) pipe.on('error', () => {})

  function send<Result>(method: string, params: object = {}, sessionId?: string) {
    const id = ++lastId
    toBrowser.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    return new Promise<Result>((resolve, reject) => {
      messages.once(String(id), ({ result, error }) =>
        error ? reject(new Error(`${method}: ${error.message}`)) : resolve(result),
      )
    })
  }

  return { send, messages }
}
