import { once } from 'node:events'
import http, { type IncomingMessage, type ServerResponse } from 'node:http'
import https from 'node:https'
import net, { type AddressInfo, type Socket } from 'node:net'
import { getCertificate } from './certificate'
import { send } from './exchange'

export const LOOPBACK = '127.0.0.1'

const TLS_HANDSHAKE = 0x16

export type RequestHandler = (request: IncomingMessage, response: ServerResponse) => unknown

export interface Listener {
  port: number
  dropConnections(): void
  stop(): Promise<void>
}

/** Serves HTTP and HTTPS on one loopback port: the wished one if it is free, else any. */
export async function listen(handler: RequestHandler, wishedPort = 0): Promise<Listener> {
  const guarded: RequestHandler = async (request, response) => {
    try {
      await handler(request, response)
    } catch (error) {
      if (request.readableAborted) return
      console.error('The simulator failed on', request.url, error)
      if (!response.headersSent) send(response, 500, 'text/plain', String(error))
    }
  }
  // Idle connections stay open: closing one races with the client's next request on it.
  const options = { keepAliveTimeout: 0 }
  const plain = http.createServer(options, guarded)
  const secure = https.createServer({ ...options, ...(await getCertificate()) }, guarded)

  const sockets = new Set<Socket>()
  const server = net.createServer({ noDelay: true }, (socket) => {
    sockets.add(socket)
    socket.on('close', () => sockets.delete(socket))
    socket.on('error', () => socket.destroy())
    socket.once('data', (head) => {
      socket.pause().unshift(head)
      const target = head[0] === TLS_HANDSHAKE ? secure : plain
      target.emit('connection', socket)
      if (target === plain) socket.resume()
    })
  })

  await once(server.listen(wishedPort, LOOPBACK), 'listening').catch(() =>
    once(server.listen(0, LOOPBACK), 'listening'),
  )

  const dropConnections = () => {
    for (const socket of sockets) socket.destroy()
  }
  return {
    port: (server.address() as AddressInfo).port,
    dropConnections,
    stop: () =>
      new Promise((resolve) => {
        server.close(() => resolve())
        dropConnections()
      }),
  }
}
