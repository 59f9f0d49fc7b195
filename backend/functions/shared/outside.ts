import { lookup } from 'node:dns'
import { request } from 'node:https'
import { BlockList, type LookupFunction } from 'node:net'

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

/** Looked at when the connection is made: a name may lead elsewhere each time it is asked for. */
const lookUpOutside: LookupFunction = (host, options, done) =>
  lookup(host, { ...options, all: true }, (error, found = []) => {
    const [first, ...others] = found.filter(({ address, family }) => isOutside(address, family))
    if (error || !first) return done(error ?? new Error(`${host} is not on the open internet`), '')
    if (options.all) done(null, [first, ...others])
    else done(null, first.address, first.family)
  })

interface Parcel {
  headers: Record<string, string>
  body: Buffer
}

/** Posts to an address that came from outside, which must not lead into the server's own network. Gives the status. */
export const postOutside = (address: URL, { headers, body }: Parcel) =>
  new Promise<number>((done, failed) => {
    const options = { method: 'POST', headers, lookup: lookUpOutside, signal: AbortSignal.timeout(10_000) }
    const posting = request(address, options, (answer) => {
      answer.resume()
      done(answer.statusCode ?? 0)
    })
    posting.on('error', failed)
    posting.end(body)
  })
