import { BACKEND_URL, PROD_URL } from './settings.ts'

const TIMER_PATH = '/external-timer'
const PAGE_PROTOCOLS = new Set(['http:', 'https:'])

/** Any other scheme could open a file or start a program. */
const OUTSIDE_PROTOCOLS = new Set([...PAGE_PROTOCOLS, 'mailto:', 'tel:', 'tg:'])

const parse = (address: string) => (URL.canParse(address) ? new URL(address) : undefined)

export const backendHost = new URL(BACKEND_URL).hostname

const knownHosts = new Set([new URL(PROD_URL).hostname, backendHost])

/** Whether a window of the application may show this address. Off this machine, plain http could be anybody's answer. */
export function isKnownPage(address: string): boolean {
  const url = parse(address)
  if (url?.hostname === 'localhost') return PAGE_PROTOCOLS.has(url.protocol)
  return url?.protocol === 'https:' && knownHosts.has(url.hostname)
}

/** Whether a page asks for the tournament timer of its own site. */
export function isTimer(address: string, askedBy: string): boolean {
  const url = parse(address)
  return url?.pathname === TIMER_PATH && isKnownPage(address) && url.origin === parse(askedBy)?.origin
}

export const timerAddress = (site: string, tournamentId: string) =>
  `${site}${TIMER_PATH}?tournamentId=${encodeURIComponent(tournamentId)}`

export const mayOpenOutside = (address: string) => OUTSIDE_PROTOCOLS.has(parse(address)?.protocol ?? '')
