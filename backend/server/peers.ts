import type { IncomingMessage } from 'node:http'
import { isIPv6 } from 'node:net'

export const isThisMachine = (address: string) => address === '::1' || address.endsWith('127.0.0.1')

/** Where a request comes from. A proxy on this machine speaks for others; anybody else's word on that counts for nothing. */
export function findPeer({ socket, headers }: IncomingMessage): string {
  const direct = socket.remoteAddress ?? ''
  const forwarded = String(headers['x-forwarded-for'] ?? '')
    .split(',')
    .at(-1)
  return (isThisMachine(direct) && forwarded?.trim()) || direct
}

/**
 * Whom limits count: an address, or the network of one home, which has endless ones. It reads as an address itself, that
 * of the network.
 */
export function lineOf(peer: string): string {
  const plain = peer.replace(/^::ffff:(?=[\d.]+$)/i, '')
  if (!isIPv6(plain) || isThisMachine(plain)) return plain
  const [beginning = '', end] = plain.split('::').map((part) => part.split(':').filter(Boolean))
  const gap = end ? Array(8 - beginning.length - end.length).fill('0') : []
  return `${[...beginning, ...gap, ...(end ?? [])].slice(0, 4).join(':')}::`
}
