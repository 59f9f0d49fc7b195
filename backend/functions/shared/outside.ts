import type { LookupAddress } from 'node:dns'
import { lookup, Resolver } from 'node:dns/promises'
import http, { type ClientRequest, type IncomingMessage, type RequestOptions } from 'node:http'
import https from 'node:https'
import { BlockList, isIP, type LookupFunction } from 'node:net'
import { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import { isThisMachine } from '../../../src/core/site/this-machine.ts'

/** Addresses that lead to this machine, into its own network, or nowhere. */
const closed = new BlockList()
const CLOSED_NETWORKS: [string, number][] = [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.0.0.0', 24],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['224.0.0.0', 3],
]
for (const [address, bits] of CLOSED_NETWORKS) closed.addSubnet(address, bits, 'ipv4')
// Of IPv6, 2000::/3 is the open internet; 2002::/16 in it wraps addresses of the kind above.
const open = new BlockList()
open.addSubnet('2000::', 3, 'ipv6')
closed.addSubnet('2002::', 16, 'ipv6')

export const isOutside = (address: string, family: number) =>
  family === 6
    ? open.check(address, 'ipv6') && !closed.check(address, 'ipv6')
    : !closed.check(address, 'ipv4')

const refusal = (host: string) => new Error(`${host} is not on the open internet`)

type Finder = (host: string) => Promise<LookupAddress[]>

/** Some name servers are silent when they are asked for IPv6. */
const LATER_MS = 300

/**
 * Asks the name servers by itself. The system's look-up has few places for the whole process, and a name that never answers
 * keeps one of them for long.
 */
export const findByName: Finder = async (host) => {
  const resolver = new Resolver({ timeout: 1500, tries: 2 })
  const found: LookupAddress[] = []
  const add = (addresses: string[], family: number) =>
    found.push(...addresses.map((address) => ({ address, family })))
  const four = resolver.resolve4(host).then((addresses) => add(addresses, 4))
  const both = Promise.allSettled([four, resolver.resolve6(host).then((addresses) => add(addresses, 6))])
  await Promise.race([
    both,
    four.then(
      () => setTimeout(LATER_MS),
      () => both,
    ),
  ])
  if (!found.length) await four
  return found
}

/** Checks the address to which the connection is really made: a name may lead to another one each time it is looked up. */
const findOutside: Finder = async (host) => {
  const found = (await findByName(host)).filter(({ address, family }) => isOutside(address, family))
  if (!found.length) throw refusal(host)
  return found
}

const THIS_MACHINE = [
  { address: '127.0.0.1', family: 4 },
  { address: '::1', family: 6 },
]

/** Those whom the operator has chosen may stand in his own network, and in the list of hosts that this machine keeps. */
const findChosen: Finder = async (host) => {
  if (isThisMachine(host)) return THIS_MACHINE
  return findByName(host).catch((error) => {
    if (error.code === 'ETIMEOUT') throw error
    return lookup(host, { all: true })
  })
}

const lookUpBy =
  (find: Finder): LookupFunction =>
  (host, { all }, done) => {
    find(host).then(
      (found) => (all ? done(null, found) : done(null, found[0]?.address ?? '', found[0]?.family)),
      (error) => done(error, ''),
    )
  }

/** Before the next address of a name is tried. Node's own quarter of a second cuts off whoever is far away. */
const CONNECTING_MS = 2000

function ask(address: URL, options: RequestOptions, find = findOutside): ClientRequest {
  const host = address.hostname.replace(/^\[|\]$/g, '')
  // An address in digits is never looked up.
  if (find === findOutside && isIP(host) && !isOutside(host, isIP(host))) throw refusal(host)
  const { request } = address.protocol === 'https:' ? https : http
  // A new connection each time, so that each is checked.
  const connection = { agent: false, lookup: lookUpBy(find), autoSelectFamilyAttemptTimeout: CONNECTING_MS }
  return request(address, { ...options, ...connection })
}

/** Nobody has answered. What was sent may have arrived all the same; what never left surely hasn't. */
export class NoAnswer extends Error {
  constructor(
    host: string,
    readonly wasSent: boolean,
    cause: unknown,
  ) {
    super(`${host} gave no answer`, { cause })
  }
}

/** The rests after which somebody who was away is asked again. */
export const RESTS_MS = [15_000, 45_000, 120_000, 600_000]

export const mayHaveArrived = (error: unknown) => error instanceof NoAnswer && error.wasSent

interface Parcel {
  headers: Record<string, string>
  body: string | Buffer
  limitMs?: number
}

function post(address: URL, { headers, body, limitMs = 10_000 }: Parcel, find: Finder) {
  const posting = ask(address, { method: 'POST', headers, signal: AbortSignal.timeout(limitMs) }, find)
  let wasSent = false
  return new Promise<IncomingMessage>((done, failed) => {
    posting
      .on('finish', () => {
        wasSent = true
      })
      .on('response', done)
      .on('error', (cause) => failed(new NoAnswer(address.host, wasSent, cause)))
      .end(body)
  })
}

/** Posts to an address that came from outside, which must not lead into the server's own network. Gives the status. */
export async function postOutside(address: URL, parcel: Parcel): Promise<number> {
  const answer = await post(address, parcel, findOutside)
  answer.destroy()
  return answer.statusCode ?? 0
}

const MOVED = [301, 307, 308]
const MOST_REDIRECTS = 4
const WITHOUT_BODY = [204, 205, 304]

/** Posts to a service that the operator has chosen; to one that has moved, at its new address. */
export async function postToService(
  address: URL,
  parcel: Parcel,
  redirects = MOST_REDIRECTS,
  find = findChosen,
): Promise<Response> {
  const answer = await post(address, parcel, find)
  const { statusCode: status = 0, headers, socket } = answer
  const next = headers.location && new URL(headers.location, address)
  const isSafe = next && (next.protocol === 'https:' || next.protocol === address.protocol)
  if (!MOVED.includes(status) || !isSafe || !redirects) {
    const body = WITHOUT_BODY.includes(status) ? null : (Readable.toWeb(answer) as ReadableStream)
    return new Response(body, { status })
  }
  // Whoever stands outside doesn't lead into the own network.
  const { remoteAddress = '' } = socket
  const isInside = isIP(remoteAddress) && !isOutside(remoteAddress, isIP(remoteAddress))
  answer.destroy()
  return postToService(next, parcel, redirects - 1, isInside ? find : findOutside)
}

/** Reads what stands at an address that came from outside, up to so many bytes. */
export async function readOutside(
  address: URL,
  most: number,
  signal = AbortSignal.timeout(15_000),
  redirects = MOST_REDIRECTS,
): Promise<{ type: string; content: Buffer }> {
  if (!/^https?:$/.test(address.protocol) || address.port || address.username)
    throw new Error('Not the address of a page')
  const answer = await new Promise<IncomingMessage>((done, failed) => {
    ask(address, { signal }).on('response', done).on('error', failed).end()
  })
  const { statusCode = 0, headers } = answer
  if (statusCode === 200) {
    const chunks: Buffer[] = []
    let size = 0
    for await (const chunk of answer) {
      size += chunk.length
      // Leaving the loop ends the connection.
      if (size > most) throw new Error('Too large')
      chunks.push(chunk)
    }
    return { type: headers['content-type']?.split(';')[0]?.trim() ?? '', content: Buffer.concat(chunks) }
  }
  answer.destroy()
  if (statusCode < 300 || statusCode > 399 || !headers.location || !redirects)
    throw new Error(`The address answered ${statusCode}`)
  return readOutside(new URL(headers.location, address), most, signal, redirects - 1)
}
