import { setTimeout as pause } from 'node:timers/promises'
import { holdTournament } from '../night/club.ts'
import type { Hall } from '../night/hall.ts'
import { middleOf, printLine } from './deeds.ts'
import { inviteStrangers } from './invite-strangers.ts'
import type { MainEvent } from './main-event.ts'
import { knownEmail, sendPicture, signInByMail, signUpByMail } from './newcomers.ts'
import { type Announced, type Club, SUBDOMAIN } from './owner.ts'

/** How long each trick is watched, at least and at most, and how soon everybody does his next thing. */
const SHORTEST_MS = 6000
const LONGEST_MS = 20_000
const REST_MS = 500
/** Nobody may wait longer for what he has pressed; for other things not much longer than before. */
const SOON_MS = 1000
const AS_BEFORE = 3
const WIDTH = 11

/** Somebody who was here before the strangers came. */
const VICTIM = knownEmail(1)

async function findVictim({ database }: Hall) {
  const { rows } = await database.run<{ id: string; name: string }>(
    'select players.id, name from players join auth.users on users.id = user_id where users.email = $1',
    [VICTIM],
  )
  if (!rows[0]) throw new Error('Nobody has signed in')
  return { ...rows[0], email: VICTIM }
}

/** What people in the hall go on doing, each thing again and again. */
async function listHabits(
  hall: Hall,
  club: Club,
  event: MainEvent,
  tournaments: Announced[],
  victim: string,
) {
  const visitor = hall.askAs()
  const ended = await holdTournament(club.ask, club.id, 'Разминка', [], 10)
  await club.ask('rpc/start_tournament', { tournament_id_param: ended })
  await club.ask('/functions/v1/calculate-elo', { tournament_id: ended, finish: true })
  const next = <One>(list: One[]) => {
    let nth = 0
    return () => list[nth++ % list.length] as One
  }
  const nextDesk = next(event.desks)
  // Whoever signs in again and again is signed out on the device that he used first.
  const phones = event.phones.filter(({ person }) => person.player !== victim)
  for (const phone of event.phones) if (!phones.includes(phone)) phone.close()
  const nextPhone = next(phones)
  const nextToEnter = next(phones)
  const nextTournament = next(tournaments)
  let newcomers = 0
  return {
    press: async () => nextDesk().work(),
    latecomer: async () => nextDesk().enterLatecomer(),
    results: () => club.ask('/functions/v1/calculate-elo', { tournament_id: ended }),
    request: () => nextPhone().request(),
    entry() {
      const { person } = nextToEnter()
      const entry = { p_tournament_id: nextTournament().id, p_player_id: person.player }
      return hall.askAs(person.token)('rpc/register_tournament_safe', entry)
    },
    picture() {
      const { person } = nextPhone()
      return sendPicture(hall.askAs(person.token), person.player)
    },
    'sign in': () => signInByMail(visitor, VICTIM),
    'sign up': () => signUpByMail(visitor, 'Поздний гость', `late${newcomers++}@festival.example`),
    club: () => visitor('rpc/open_club', { p_subdomain: SUBDOMAIN }),
    ranking: () => visitor('rpc/get_cross_rating', {}),
    person: () => visitor('rpc/get_person_results', { p_player_id: victim }),
  }
}

type Habits = Awaited<ReturnType<typeof listHabits>>

/** Gives the times that each thing takes until `isOver`. */
async function watch(habits: Habits, isOver = () => true) {
  const since = Date.now()
  const goesOn = () => {
    const watched = Date.now() - since
    return watched < SHORTEST_MS || (watched < LONGEST_MS && !isOver())
  }
  return Promise.all(
    Object.values(habits).map(async (deed) => {
      const waits: number[] = []
      while (goesOn()) {
        const pressed = performance.now()
        await deed()
        waits.push(performance.now() - pressed)
        await pause(REST_MS)
      }
      return waits
    }),
  )
}

/** Strangers try to stop the others, one trick after another. True when nobody has been stopped, nor kept waiting. */
export async function bearStrangers(hall: Hall, club: Club, event: MainEvent, tournaments: Announced[]) {
  const victim = await findVictim(hall)
  const habits = await listHabits(hall, club, event, tournaments, victim.id)
  const strangers = await inviteStrangers(hall, victim, event.id)
  await event.desks[0]?.press('resume_tournament')
  const { refused } = hall.count
  refused.clear()
  const before = await watch(habits)
  const refusals = new Set<string>()
  const stopped: string[] = []

  function tell(name: string, waits: number[][]) {
    const slowest = waits.map((own) => Math.round(Math.max(...own)))
    printLine(name, slowest, WIDTH)
    // What a day has no more of is refused from then on.
    for (const refusal of refused.keys())
      if (!refusals.has(refusal)) stopped.push(`since "${name}" refused: ${refusal}`)
    for (const refusal of refused.keys()) refusals.add(refusal)
    refused.clear()
    const late = Object.keys(habits).filter((_, at) => {
      const [usual, now] = [before, waits].map((one) => middleOf(one[at] ?? []))
      return Number(now) > Math.max(SOON_MS, AS_BEFORE * Number(usual))
    })
    if (late.length) stopped.push(`"${name}" keeps waiting: ${late.join(', ')}`)
  }

  console.log('\nThe slowest in ms, while strangers send')
  printLine('', Object.keys(habits), WIDTH)
  tell('nothing', before)
  for (const trick of strangers.tricks) {
    let isPlayed = false
    const playing = strangers.play(trick).finally(() => {
      isPlayed = true
    })
    const waits = await watch(habits, () => isPlayed)
    strangers.end()
    const report = await playing
    tell(`${trick} (${report.sent}, refused: ${report.refused})`, waits)
  }
  strangers.leave()
  console.log(`\nStopped  ${stopped.length || 'nobody'}`)
  for (const one of stopped) console.log(`  ${one}`)
  return !stopped.length
}
