/*
 * Feeds plain host and query values to the functions that tell sites apart, so no browser location
 * is needed. The first table reads one address in three ways, which have to agree with each other;
 * the second follows links from such hosts to the platform. Expected values rest on the default
 * domains of the settings, and other ones in the environment would change them.
 */
import { expect, test } from 'vitest'
import { getClubSubdomain, getCustomDomain, getSiteAddress, getSiteMode } from './site-mode.ts'

/**
 * Null means that the address names no club in that way. A reserved or malformed label also costs
 * the portal's subdomain its mode: api.kortaro.ru and a.b.kortaro.ru count as platform. Parameters
 * work only where the host has no dots or is all digits and dots, so «pokerace.com.» ignores them
 * though it is no valid custom domain either.
 */
const cases: [host: string, search: string, mode: string, label: string | null, domain: string | null][] = [
  ['kortaro.ru', '', 'aggregator', null, null],
  ['www.kortaro.ru', '', 'aggregator', null, null],
  ['ace.kortaro.ru', '', 'aggregator', 'ace', null],
  ['api.kortaro.ru', '', 'platform', null, null],
  ['a.b.kortaro.ru', '', 'platform', null, null],
  ['-ace.kortaro.ru', '', 'platform', null, null],
  ['tavrello.ru', '', 'platform', null, null],
  ['www.tavrello.ru', '', 'platform', null, null],
  ['ace-1.tavrello.ru', '', 'platform', 'ace-1', null],
  ['staging.tavrello.ru', '', 'platform', null, null],
  ['tavrello.hosting.example', '', 'platform', null, null],
  ['other.hosting.example', '', 'platform', null, null],
  ['pokerace.com', '', 'platform', null, 'pokerace.com'],
  ['www.pokerace.com', '', 'platform', null, 'www.pokerace.com'],
  ['xn--90ard6a.xn--p1ai', '', 'platform', null, 'xn--90ard6a.xn--p1ai'],
  ['10.0.0.7', '', 'platform', null, null],
  ['club-computer', '', 'platform', null, null],
  ['localhost', '', 'platform', null, null],
  ['ace.localhost', '', 'platform', 'ace', null],
  ['localhost', '?mode=aggregator', 'aggregator', null, null],
  ['127.0.0.1', '?subdomain=ace&custom_domain=pokerace.com', 'platform', 'ace', 'pokerace.com'],
  ['localhost', '?subdomain=', 'platform', null, null],
  ['10.0.0.7', '?subdomain=ace', 'platform', 'ace', null],
  ['[fd00::7]', '?subdomain=ace', 'platform', 'ace', null],
  // Nobody shows one club's pages at the domain of another.
  ['pokerace.com', '?subdomain=other&mode=aggregator', 'platform', null, 'pokerace.com'],
  ['pokerace.com.', '?subdomain=other&mode=aggregator', 'platform', null, null],
  ['a_b.pokerace.com', '?custom_domain=other.com', 'platform', null, null],
  ['kortaro.ru', '?subdomain=ace&mode=platform', 'aggregator', null, null],
]

test.each(cases)('%s%s is a %s site', (hostname, search, mode, label, domain) => {
  const address = { hostname, search }
  expect([getSiteMode(address), getClubSubdomain(address), getCustomDomain(address)]).toEqual([
    mode,
    label,
    domain,
  ])
})

// A machine that serves all sites gets a bare path, which keeps its host and port. From
// ace.localhost that would stay on the club's site, so the host is written out.
test.each([
  ['kortaro.ru', '', 'https://tavrello.ru/profile'],
  ['localhost', '4000', '/profile'],
  ['10.0.0.7', '4000', '/profile'],
  ['ace.localhost', '4000', 'http://localhost:4000/profile'],
])('from %s a link to the platform leads to %s%s', (hostname, port, address) => {
  expect(getSiteAddress('platform', '/profile', { hostname, port })).toBe(address)
})
