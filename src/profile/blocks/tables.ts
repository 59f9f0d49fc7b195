/*
 * Lays out the profile as two ordered lists, one for a page of its own and one for the clubs' app.
 * An entry names a column and the block to show there on a phone, on a wide screen or on both. The
 * order of entries is the order of the list, so moving a line moves the part.
 */
import type { Block, PlacedBlock } from './block.ts'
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
  ticketsAndMore,
  wallet,
} from './shared.tsx'

/**
 * The second block defaults to the first: top(offers) gives offers for both sizes. An explicit
 * undefined triggers the default too, so a part for one size only has to be written out as an
 * object, as APP_BLOCKS does.
 */
const place =
  (column: PlacedBlock['column']) =>
  (phone?: Block, desk = phone): PlacedBlock => ({ column, phone, desk })

const top = place('top')
const main = place('main')
const aside = place('aside')

/** On a page of its own, with ways to the rest of the site. */
export const PAGE_BLOCKS: readonly PlacedBlock[] = [
  main(phone.head, desk.head),
  top(phone.live, desk.live),
  top(offers),
  aside(otherSelf),
  main(phone.figures, desk.figures),
  aside(ownClubs),
  main(phone.trend, desk.trend),
  aside(phone.form, desk.streak),
  aside(achievements),
  aside(statuses),
  aside(family),
  aside(wallet),
  aside(tickets),
  main(phone.entries, desk.entries),
  main(phone.history, desk.history),
  aside(push),
  aside(ownAccount),
  aside(phone.pokerLinks, desk.quickLinks),
]

/** In a club's app, or in one for all clubs. */
export const APP_BLOCKS: readonly PlacedBlock[] = [
  main(phone.head, clubDesk.head),
  top(phone.live, desk.live),
  top(offers),
  aside(otherSelf),
  { column: 'main', phone: phone.figures },
  main(phone.trend, clubDesk.trend),
  { column: 'main', desk: clubDesk.figures },
  aside(phone.form, clubDesk.form),
  { column: 'aside', phone: achievements },
  { column: 'aside', desk: clubDesk.rank },
  aside(statuses),
  aside(family),
  aside(wallet),
  aside(ticketsAndMore),
  { column: 'aside', desk: achievements },
  { column: 'aside', desk: clubDesk.statistics },
  main(phone.entries, desk.entries),
  main(phone.history, clubDesk.history),
  aside(push),
  aside(ownAccount),
]
