import type { ProfileBlocks } from './block.ts'
import * as clubDesk from './club-desk.tsx'
import * as desk from './desk.tsx'
import * as phone from './phone.tsx'
import {
  achievements,
  family,
  offers,
  otherSelf,
  ownAccount,
  ownClubs,
  push,
  statuses,
  tickets,
  wallet,
} from './shared.tsx'

const ON_TOP = [phone.head, phone.live, offers, otherSelf, phone.figures]
const BELOW = [
  phone.trend,
  phone.form,
  achievements,
  statuses,
  family,
  wallet,
  tickets,
  phone.entries,
  phone.history,
  push,
  ownAccount,
]

/** On a page of its own, with ways to the rest of the site. */
export const PAGE_BLOCKS: ProfileBlocks = {
  phone: [...ON_TOP, ownClubs, ...BELOW, phone.pokerLinks],
  main: [desk.head, desk.figures, desk.trend, desk.entries, desk.history],
  aside: [
    otherSelf,
    ownClubs,
    desk.streak,
    achievements,
    statuses,
    family,
    wallet,
    tickets,
    push,
    ownAccount,
    desk.quickLinks,
  ],
}

/** In a club's app, or in one for all clubs. */
export const APP_BLOCKS: ProfileBlocks = {
  phone: [...ON_TOP, ...BELOW],
  main: [clubDesk.head, clubDesk.trend, clubDesk.figures, desk.entries, clubDesk.history],
  aside: [
    otherSelf,
    clubDesk.form,
    clubDesk.rank,
    statuses,
    family,
    wallet,
    tickets,
    achievements,
    clubDesk.statistics,
    push,
    ownAccount,
  ],
}
