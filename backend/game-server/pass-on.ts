import type { IncomingMessage } from 'node:http'
import { connect } from 'node:net'
import type { Duplex } from 'node:stream'
import { findPeer } from '../server/limits/peers.ts'

const HEADER = 'x-passed-on'

/** Lets another server answer a request for a WebSocket, and carries everything that follows. */
export function passOn(address: string, request: IncomingMessage, stream: Duplex, head: Buffer) {
  // Two servers that each believe the other has the table would pass this back and forth.
  const hops = Number(request.headers[HEADER] ?? 0)
  if (hops > 1) return stream.destroy()
  const { hostname, port } = new URL(`http://${address}`)
  const other = connect(Number(port), hostname, () => {
    const lines = [`${request.method} ${request.url} HTTP/1.1`, `${HEADER}: ${hops + 1}`]
    for (let at = 0; at < request.rawHeaders.length; at += 2) {
      const name = request.rawHeaders[at] ?? ''
      if (name.toLowerCase() !== HEADER) lines.push(`${name}: ${request.rawHeaders[at + 1]}`)
    }
    // The last one counts: whatever a browser wrote there itself stands before it.
    lines.push(`x-forwarded-for: ${findPeer(request)}`)
    other.write(`${lines.join('\r\n')}\r\n\r\n`)
    other.write(head)
    stream.pipe(other).pipe(stream)
  })
  const end = () => {
    other.destroy()
    stream.destroy()
  }
  for (const side of [other, stream]) side.on('error', end).on('close', end)
}
