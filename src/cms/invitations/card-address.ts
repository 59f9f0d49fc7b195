import { composePageHead, type PageHead } from '@/core/seo/page-head.ts'
import type { SiteMode } from '@/core/site/site-mode.ts'
import { type InvitationFields, plainTitle, SAMPLE_INVITATION, UNKNOWN_POOL } from './invitation.ts'

/** A card's address carries all that the card says. */
const ALWAYS = [
  'title',
  'date',
  'time',
  'location',
  'buyIn',
  'format',
  'description',
  'contactInfo',
  'prizePool',
  'maxPlayers',
  'startingChips',
] as const
const WHERE_KNOWN = [
  'rebuyInfo',
  'addonInfo',
  'timerDuration',
  'breakInfo',
  'host',
  'club',
  'tournament',
] as const

/** Messengers take no addresses beyond some 4,000 characters, and a Russian letter is six of them. */
const LONGEST_DESCRIPTION = 400

/** An invitation with as much text as a card can carry. */
export function fitCard(invitation: InvitationFields): InvitationFields {
  const letters = [...invitation.description]
  if (letters.length <= LONGEST_DESCRIPTION) return invitation
  return { ...invitation, description: `${letters.slice(0, LONGEST_DESCRIPTION).join('').trimEnd()}…` }
}

export function getCardAddress(invitation: InvitationFields): string {
  const keys = [...ALWAYS, ...WHERE_KNOWN.filter((key) => invitation[key])]
  return `/invitation/card?${new URLSearchParams(keys.map((key): [string, string] => [key, invitation[key]]))}`
}

const NOT_SENT = Object.fromEntries(WHERE_KNOWN.map((key) => [key, '']))

export function readInvitation(search: string): InvitationFields {
  const given = [...new URLSearchParams(search)].filter(([, value]) => value)
  return {
    ...SAMPLE_INVITATION,
    title: plainTitle(SAMPLE_INVITATION),
    date: '01.01.2025',
    prizePool: UNKNOWN_POOL,
    ...NOT_SENT,
    ...Object.fromEntries(given),
  }
}

export const isCardPath = (path: string) => /^\/invitation\/[^/]+\/?$/.test(path)

/** How a card introduces itself, in the browser and wherever its link is shared. */
export function describeCardPage({ mode, address }: { mode: SiteMode; address: string }): PageHead {
  const invitation = readInvitation(new URL(address).search)
  const { date, time, location, buyIn, description } = invitation
  const page = {
    title: `${plainTitle(invitation)} — приглашение`,
    description: `${date} в ${time}, ${location}. Бай-ин: ${buyIn}. ${description}`,
  }
  // Anybody can write such an address: search engines are not to list it in our name.
  return composePageHead({ mode, address, isFindable: false, page })
}
