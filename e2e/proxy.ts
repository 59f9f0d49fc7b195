/*
 * Forwards HTTP requests to the local test server and streams the answers back. The returned
 * object is the state itself, so a caller who sets isServerAway changes what the next request
 * gets.
 */
import { createServer, request as forward } from 'node:http'
import type { AddressInfo } from 'node:net'

/** Stands before the server as in a data centre, and answers for it while it is away. */
export async function openProxy() {
  const state = { isServerAway: false }
  const target = { host: '127.0.0.1', port: process.env.E2E_PORT }
  const server = createServer((incoming, outgoing) => {
    if (state.isServerAway) return outgoing.writeHead(502, { 'content-type': 'text/html' }).end('Bad Gateway')
    const { method, url: path, headers } = incoming
    const passedOn = forward({ ...target, method, path, headers }, (answer) => {
      outgoing.writeHead(answer.statusCode ?? 502, answer.headers)
      answer.pipe(outgoing)
    })
    passedOn.on('error', () => outgoing.destroy())
    incoming.pipe(passedOn)
  })
  // Port 0 lets the system choose a free one, which address() knows only once the server listens.
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  // Connections kept alive would otherwise hold the server open.
  const close = () => server.close().closeAllConnections()
  return Object.assign(state, { url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, close })
}
