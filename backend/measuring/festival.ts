/*
 * Plays the day as one sequence against a single hall: the club is founded and its players
 * imported, guests come by the bot, people arrive and enter tournaments, and the main event runs
 * up to its break. Each stage hands on what the next one needs, above all `club`, `announced` and
 * `people`, while `deeds` gathers the times and `hall.count` the refusals. In the end the database
 * is counted against what the constants promise, and any difference makes the exit code 1.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { openOutsideService } from '../functions/tests/outside-service.ts'
import { bearStrangers } from './festival/beside-strangers.ts'
import { createDeeds, printLine } from './festival/deeds.ts'
import { openMainEvent, rushBeforeBreak } from './festival/main-event.ts'
import {
  addKnown,
  arrive,
  enterTournaments,
  knownEmail,
  openWays,
  sendPicture,
  signInByMail,
} from './festival/newcomers.ts'
import { type Announced, announce, foundClub, importPlayers, SUBDOMAIN } from './festival/owner.ts'
import { learnVisit } from './festival/visit.ts'
import { times } from './night/club.ts'
import { openHall } from './night/hall.ts'
import type { Person } from './night/phone.ts'

/**
 * A festival's first day at a club that has just moved here, all of it over one Wi-Fi: nobody who means well may be refused
 * anything. Afterwards strangers on the same Wi-Fi do what they can to stop the others; `STRANGERS=off` keeps them out.
 * `MINUTES` says within how many people come.
 */

const MINUTES = Number(process.env.MINUTES) || 2
/**
 * With the default of 2 minutes people arrive over 120,000 ms, the bot's guests over half of that,
 * and the last minute before the break is cut to 20,000 ms.
 */
const ARRIVING_MS = MINUTES * 60_000
const LAST_MINUTE_MS = ARRIVING_MS / 6
/**
 * Holds for everything after the hall has opened. Both arrivals together take one and a half times
 * `MINUTES`, so 7 would already need 10.5 minutes and run into this limit.
 */
const LONGEST_MS = 600_000

const ROSTER = 3000
const LOOKS = 10
const BY_BOT = 1000
const PEOPLE = 500
const TOURNAMENTS = 40
const ENTERED_EACH = 6
/** So many press something in the same moment. */
const AT_ONCE = 400

/** Telegram knows the club's bot. */
const telegram = await openOutsideService(({ path }) => {
  // The answer names the bot whose token was used: a path that begins with `/bot123:` gives the id
  // 123.
  const [, id] = /^\/bot(\d+):/.exec(decodeURI(path)) ?? []
  return { body: { ok: true, result: { id: Number(id), username: 'festival_bot' } } }
})
const hall = await openHall({
  TELEGRAM_API_URL: telegram.url,
  // Nothing leaves this machine.
  MAIL_WEBHOOK_URL: '',
  SMS_WEBHOOK_URL: '',
  VAPID_PUBLIC_KEY: '',
  VAPID_PRIVATE_KEY: '',
})
// A run that hangs ends as a failure. `unref` keeps the timer itself from holding the process
// open.
setTimeout(async () => {
  console.error('\nThe festival takes too long, and ends here.')
  await hall.close()
  process.exit(1)
}, LONGEST_MS).unref()
const deeds = createDeeds()
const begun = Date.now()
const tell = (what: string) => console.log(`${Math.round((Date.now() - begun) / 1000)} s: ${what}`)

const club = await foundClub(hall)
const imported = await importPlayers(club, deeds, ROSTER, LOOKS)
tell(`${imported} players came from the spreadsheet`)

const visit = await learnVisit(hall, `/?subdomain=${SUBDOMAIN}`)
const ways = openWays(hall, deeds, club)
/** They come one by one, evenly over the time. */
async function comeIn<T>(count: number, ms: number, come: (nth: number) => Promise<T>): Promise<T[]> {
  // All start waiting at once, each for his own share: of 1000 within 60,000 ms, number 500 comes
  // after 30,000. Nobody waits for those before him, so slow answers don't thin out the stream.
  return Promise.all(
    times(count, async (nth) => {
      await pause((ms * nth) / count)
      return come(nth)
    }),
  )
}
const byBot = await comeIn(BY_BOT, ARRIVING_MS / 2, (nth) =>
  arrive(hall, club, ways.byBot, `Гость бота ${nth}`, nth),
)
tell(`${byBot.filter(Boolean).length} came by the bot`)

const announced: Announced[] = []
// One after another, since the order in `announced` matters: the first becomes the main event, and
// these six are the ones that people enter on arrival.
for (const nth of times(ENTERED_EACH, (at) => at + 1))
  announced.push(await announce(club, deeds, `Событие ${nth}`))
await addKnown(hall, PEOPLE)
await Promise.all(times(AT_ONCE, () => deeds.time('opens it with 400 others', visit)))
await Promise.all(
  times(AT_ONCE, (nth) =>
    deeds.time('signs in with 400 others', () => signInByMail(hall.askAs(), knownEmail(nth))),
  ),
)
/**
 * Taken in turns, so of 500 people 250 come by mail, 125 by password and 125 by code.
 */
const roads = [ways.byMail, ways.byPassword, ways.byMail, ways.byCode]
const people = (
  await comeIn(PEOPLE, ARRIVING_MS, async (nth) => {
    await deeds.time("opens the club's address", visit)
    // Whoever doesn't get in is left out of `people`, does nothing further, and is then lacking in
    // the counts below.
    const person = await arrive(hall, club, roads[nth % roads.length] ?? ways.byMail, `Игрок ${nth}`, nth)
    if (!person) return
    await enterTournaments(hall, deeds, club, person, announced)
    await deeds.time('sends a picture', () => sendPicture(hall.askAs(person.token), person.player))
    return person
  })
).filter((person): person is Person => person !== undefined)
tell(`${people.length} people are in the hall`)

// These come after the arrivals, so nobody has entered them; the numbers go on from 7 to 40.
for (const nth of times(TOURNAMENTS - ENTERED_EACH, (at) => at + ENTERED_EACH + 1))
  announced.push(await announce(club, deeds, `Событие ${nth}`))
tell(`${announced.length} tournaments are announced`)

const [first] = announced
if (!first) throw new Error('No tournament')
const event = await openMainEvent(hall, deeds, club, first, people)
/**
 * Counted before the rush; the table and the verdict below use this number.
 */
const live = event.countLive()
tell(`${live} of ${event.screens.length} screens follow the main event`)
await rushBeforeBreak(hall, deeds, club, event, LAST_MINUTE_MS)
tell('the break begins')

/** What the pages have called done, and what is there. */
const { rows } = await hall.database.run<{ what: string; found: number }>(
  `select 'players from the spreadsheet' as what, count(*)::integer as found from players where name like 'Участник %'
   union all select 'members', count(*) from clan_members where clan_id = $1
   union all select 'entries', count(*) from tournament_registrations
   union all select 're-entries and add-ons', sum(reentries + additional_sets) from tournament_registrations
   union all select 'pictures', count(*) from storage.objects
   union all (select 'pushes about the first tournament', cardinality(string_to_array(recipient, ' ')) from outbox
     where kind = 'push' and data ->> 'event' = 'tournament_new' order by created_at limit 1)`,
  [club.id],
)
/**
 * The keys must be the very words that the query gives as `what`, or the row counts as wrong.
 * Members come to 3000 + 1000 + 500 + 1 = 4501, entries to 500 × 6 = 3000.
 */
const wanted: Record<string, number> = {
  'players from the spreadsheet': ROSTER,
  members: ROSTER + BY_BOT + PEOPLE + 1,
  entries: PEOPLE * ENTERED_EACH,
  're-entries and add-ons': PEOPLE,
  pictures: PEOPLE,
  // What is announced within minutes is told together.
  'pushes about the first tournament': first.told,
}
console.log()
deeds.print()
console.log()
printLine('', ['done', 'of'])
for (const { what, found } of rows) printLine(what, [found, wanted[what]])
printLine('screens that follow live', [live, event.screens.length])
/**
 * Has to be printed and judged before the strangers come, as `bearStrangers` clears the same map.
 */
const { refused } = hall.count
console.log(`\nRefusals  ${refused.size || 'none'}`)
for (const [refusal, count] of refused) console.log(`  ${count} × ${refusal}`)
/**
 * `Number` lets the comparison hold also where a count arrives as a string.
 */
let isWell =
  !refused.size &&
  live === event.screens.length &&
  rows.every(({ what, found }) => Number(found) === wanted[what])

// The call stands before `&& isWell`, so the strangers' part runs even if the day itself has
// failed. It gets the tournaments that nobody has entered yet.
if (process.env.STRANGERS !== 'off')
  isWell = (await bearStrangers(hall, club, event, announced.slice(ENTERED_EACH))) && isWell

for (const screen of event.screens) screen.close()
telegram.close()
await hall.close()
process.exit(isWell ? 0 : 1)
