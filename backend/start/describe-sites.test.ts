import { expect, it } from 'vitest'
import { PLATFORM_DOMAIN, PORTAL_DOMAIN } from '../../src/core/site/settings.ts'
import { describeSites, findDoubts } from './describe-sites.ts'

it.each([
  [`https://${PLATFORM_DOMAIN}`, /the platform$/],
  [`https://www.${PORTAL_DOMAIN}`, /the clubs' portal$/],
  ['http://192.168.1.5:4000', /the platform$/],
  ['https://club.example', /a club's, since/],
  [`https://tournaments.${PLATFORM_DOMAIN}`, /a club's, since/],
])('says what opens at %s', (address, words) => {
  expect(describeSites(address)).toEqual([expect.stringMatching(words)])
})

it('doubts settings that are rarely meant', () => {
  const SITE_URL = 'https://platform.example'
  const doubts = (more: object) => findDoubts({ SITE_URL, ...more })
  expect(
    doubts({ SERVER_ADDRESS: '203.0.113.10', GAME_SERVER_URL: 'wss://tables.example/ws/poker' }),
  ).toEqual([])
  expect(doubts({ GAME_SERVER_URL: 'wss://platform.example/ws/poker' })).toEqual([
    expect.stringContaining('127.0.0.1'),
    expect.stringContaining('deals no tables'),
  ])
})
