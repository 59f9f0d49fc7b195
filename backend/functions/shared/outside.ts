import { lookup } from 'node:dns'
import http, { type ClientRequest, type IncomingMessage, type RequestOptions } from 'node:http'
import https from 'node:https'
import { BlockList, isIP, type LookupFunction } from 'node:net'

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

/** Checks the address to which the connection is really made: a name may lead to another one each time it is looked up. */
const lookUpOutside: LookupFunction = (host, options, done) =>
  lookup(host, { ...options, all: true }, (error, found = []) => {
    const [first, ...others] = found.filter(({ address, family }) => isOutside(address, family))
    if (error || !first) return done(error ?? refusal(host), '')
    if (options.all) done(null, [first, ...others])
    else done(null, first.address, first.family)
  })

/** Asks an address that came from outside, which must not lead into the server's own network. */
function ask(address: URL, options: RequestOptions): ClientRequest {
  const host = address.hostname.replace(/^\[|\]$/g, '')
  // An address in digits is never looked up.
  if (isIP(host) && !isOutside(host, isIP(host))) throw refusal(host)
  const { request } = address.protocol === 'https:' ? https : http
  // A new connection each time, so that each is checked.
  return request(address, { ...options, agent: false, lookup: lookUpOutside })
}

interface Parcel {
  headers: Record<string, string>
  body: Buffer
}

/** Posts to an address that came from outside. Gives the status. */
export const postOutside = (address: URL, { headers, body }: Parcel) =>
  new Promise<number>((done, failed) => {
    const posting = ask(address, { method: 'POST', headers, signal: AbortSignal.timeout(10_000) })
    posting.on('response', (answer) => {
      answer.resume()
      done(answer.statusCode ?? 0)
    })
    posting.on('error', failed)
    posting.end(body)
  })

const MOST_REDIRECTS = 4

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
