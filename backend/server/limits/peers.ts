import type { IncomingMessage } from 'node:http'
import { isIPv6 } from 'node:net'
import { isThisMachine } from '../../../src/core/site/this-machine.ts'
import type { Caller } from '../database/database.ts'
import type { Asker } from './fair-queue.ts'

/** The address that a request comes from. Only a proxy on this machine is believed when it names another one. */
export function findPeer({ socket, headers }: IncomingMessage): string {
  const direct = socket.remoteAddress ?? ''
  const forwarded = String(headers['x-forwarded-for'] ?? '')
    .split(',')
    .at(-1)
  return (isThisMachine(direct) && forwarded?.trim()) || direct
}

/**
 * What limits count as one caller: an IPv4 address, or the IPv6 network of a home, whose devices can change their
 * addresses at will. The result is the address of that network.
 */
export function lineOf(peer: string): string {
  const plain = peer.replace(/^::ffff:(?=[\d.]+$)/i, '')
  if (!isIPv6(plain) || isThisMachine(plain)) return plain
  const [beginning = '', end] = plain.split('::').map((part) => part.split(':').filter(Boolean))
  const gap = end ? Array(8 - beginning.length - end.length).fill('0') : []
  const [first, second, third, home = '0'] = [...beginning, ...gap, ...(end ?? [])]
  // Most providers give a home 256 networks, which differ in the last two digits of this part.
  return `${first}:${second}:${third}:${(Number.parseInt(home, 16) & 0xff00).toString(16)}::`
}

/**
 * Half as many minutes, or twice as many, make another crowd: whoever has made a thousand accounts stands with them. Those who
 * work for one club stand together, as few clubs can be founded in a day: so a new one is as quick as any other.
 */
const crowdOf = ({ club, since }: Caller['claims']) =>
  club || since
    ? String(club ?? Math.floor(Math.log2(1 + Math.max(0, Date.now() / 1000 - Number(since)) / 60)))
    : undefined

export const askerOf = ({ line, claims }: Caller): Asker => ({
  line,
  crowd: crowdOf(claims),
  account: claims.sub ? String(claims.sub) : undefined,
})
