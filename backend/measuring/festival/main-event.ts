/*
 * Takes one tournament from its entries to the break. `openMainEvent` seats everybody, opens the
 * directors' desks and the players' phones, waits for them to be live and starts play; what it
 * returns is what `rushBeforeBreak` works with. The caller closes the screens.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { openDesk } from '../night/desk.ts'
import type { Hall } from '../night/hall.ts'
import { openPhone, type Person } from '../night/phone.ts'
import type { Deeds } from './deeds.ts'
import { type Announced, type Club, tellHead } from './owner.ts'

const LONGEST_OPENING_MS = 60_000
const BUSTED_EACH = 5
const BUSTED_EVERY_MS = 2000

interface Entry {
  id: string
  player_id: string
}

export type MainEvent = Awaited<ReturnType<typeof openMainEvent>>

/** Everybody sits down to one tournament, and follows it on his phone. */
export async function openMainEvent(
  hall: Hall,
  { time }: Deeds,
  club: Club,
  { id, name }: Announced,
  people: Person[],
) {
  const { ask } = club
  const entries =
    (await ask<Entry[]>(`tournament_registrations?select=id,player_id&tournament_id=eq.${id}&order=id`)) ?? []
  // Seats are numbered from 1 in the order of the entries' ids.
  const p_seats = entries.map(({ player_id }, at) => ({ player_id, from_seat: 0, seat_number: at + 1 }))
  const p_changes = entries.map((entry) => ({
    id: entry.id,
    seen: { status: 'registered' },
    changes: { status: 'playing' },
  }))
  await time('seats the whole field', () =>
    ask('rpc/assign_tournament_seats', { p_tournament_id: id, p_seats }),
  )
  await time('lets them all play', () => ask('rpc/change_entries', { p_tournament_id: id, p_changes }))

  // Each desk is told which of how many it is.
  const desks = club.staff.map((token, nth) => openDesk(hall, token, id, { nth, of: club.staff.length }))
  const phones = people.map((person) => ({ person, ...openPhone(hall, person, club.id, id) }))
  const screens = [...desks, ...phones]
  const countLive = () => screens.filter((screen) => screen.isLive()).length
  await time('all screens are live', async () => {
    // Gives up after a minute without an error; the caller sees from `countLive` how many screens
    // are lacking.
    const until = Date.now() + LONGEST_OPENING_MS
    while (countLive() < screens.length && Date.now() < until) await pause(200)
  })
  await desks[0]?.press('start_tournament')
  // Only after the start has been answered, so that the desks read a tournament that is already
  // running.
  await Promise.all(desks.map((desk) => desk.read()))
  return { id, name, desks, phones, screens, countLive }
}

/** Some go out; then, within so many ms, everybody asks for a re-entry or an add-on, and the directors answer. */
export async function rushBeforeBreak(
  hall: Hall,
  { time }: Deeds,
  club: Club,
  { id, name, desks, phones }: MainEvent,
  ms: number,
) {
  await Promise.all(
    desks.map(async (desk) => {
      // Each desk works through its five by itself, at least 10 seconds in all, and the rush
      // begins once the last one is through.
      for (let nth = 0; nth < BUSTED_EACH; nth++) {
        await time('busts a player', async () => desk.bust())
        await pause(BUSTED_EVERY_MS)
      }
    }),
  )
  await Promise.all(
    phones.map(async ({ person, request }) => {
      // A random moment within `ms` for each, so that requests come unevenly and some nearly
      // together.
      await pause(Math.random() * ms)
      await time('asks for a re-entry or an add-on', request)
      const news = { event: 'addon_request', tournamentId: id, tournamentName: name } as const
      await tellHead(hall.askAs(person.token), club, news)
    }),
  )
  // Begins when all requests have been sent and told, so none comes in behind the directors'
  // backs; the pause follows the last answer.
  await time('four directors answer them all', () => Promise.all(desks.map((desk) => desk.answerRequests())))
  await desks[0]?.press('pause_tournament')
}
