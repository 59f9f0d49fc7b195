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

/** Whoever has a line of the newer kind has endless addresses, of which the first half stays the same. */
export function lineOf(peer: string): string {
  if (!isIPv6(peer) || peer.includes('.')) return peer
  const [beginning = '', end] = peer.split('::').map((part) => part.split(':').filter(Boolean))
  const gap = end ? Array(8 - beginning.length - end.length).fill('0') : []
  return [...beginning, ...gap, ...(end ?? [])].slice(0, 4).join(':')
}
