import { unusedSettings } from '../../src/tournament/record/formats.ts'
import { ENTRY_REQUESTS } from '../../src/tournament/seating/entries/entries.ts'
import type { Random } from '../../src/tournament/seating/seats/chance.ts'
import { minutesAfter, quarterBefore } from './calendar.ts'
import { clubId, membersOf } from './clubs.ts'
import { accountHolders, demoAccounts, type Person, people, playerId } from './people.ts'
import {
  chipsInPlay,
  clockAt,
  drawWeighted,
  type Entry,
  enter,
  lastLevel,
  PLAYERS_PER_TABLE,
  playUntil,
  seat,
  type Tournament,
} from './play.ts'
import { idOf } from './rows.ts'
import type { Plan } from './schedule.ts'
import { KINDS } from './structures.ts'

const DAY = 24 * 60

const isOver = ({ status }: Plan) => status === 'finished' || status === 'completed'
const isLive = ({ status }: Plan) => status === 'running' || status === 'paused'

const isAccount = (person: Person) => demoAccounts.some(({ name }) => name === person.name)

/** On the night itself the club's own staff has no time to play. */
const ON_DUTY = ['Дина Раевская', 'Олег Савин']

/** Who comes: the people with an account rather often, so that they have something to look back on. */
function drawField(plan: Plan, random: Random): Person[] {
  const { club, entrants, waiting = 0 } = plan
  const invited = club ? membersOf(club) : accountHolders
  const free = isLive(plan)
    ? invited.filter((person) => person.club === club && !ON_DUTY.includes(person.name))
    : invited
  const order = drawWeighted(free, (person) => (isAccount(person) ? 6 : 1), random)
  // Whoever signs in still has something to enter for, and stands first where he has to wait.
  if (plan.status === 'registration' && !plan.series) {
    const others = order.filter((person) => !isAccount(person))
    const own = order.filter(({ name }) => waiting && name === 'Павел Ривер')
    return [...others.slice(0, entrants), ...own, ...others.slice(entrants)].slice(0, entrants + waiting)
  }
  return order.slice(0, entrants + waiting)
}

function settle({ name, kind, club, start, status, settings }: Plan): Tournament {
  const { levels, settings: ofKind } = KINDS[kind]
  const seconds = levels[0]?.duration
  return {
    id: idOf('tournament', name),
    name,
    clan_id: club && clubId(club),
    players_per_table: PLAYERS_PER_TABLE,
    ...ofKind,
    ...unusedSettings(ofKind.tournament_format, 'additional_fee' in ofKind),
    timer_duration: seconds,
    timer_remaining: seconds,
    start_time: start.toISOString(),
    status,
    is_published: true,
    registration_open: status === 'registration',
    created_at: minutesAfter(start, -45 * DAY).toISOString(),
    ...(settings?.is_published !== false && {
      announced_at: minutesAfter(start, -45 * DAY).toISOString(),
      announced_start: start.toISOString(),
    }),
    ...settings,
  }
}

/** Entered and not yet confirmed, each with the stack he will sit down with. */
const register = (tournament: Tournament, field: Person[]): Entry[] =>
  field.map((person) => ({
    tournament_id: tournament.id,
    player_id: playerId(person.name),
    status: 'registered',
    chips: tournament.starting_chips,
    reentries: 0,
    additional_sets: 0,
    final_position: null,
    eliminated_at: null,
  }))

interface Played {
  tournament: Tournament
  entries: Entry[]
}

/** From the first hand to the winner; the clock stands where the last one was dealt. */
function playOut(plan: Plan, tournament: Tournament, field: Person[], random: Random): Played {
  const { levels } = KINDS[plan.kind]
  const bySkill = drawWeighted(field, ({ skill }) => skill, random)
  const bought = enter(tournament, bySkill, random)
  const level = lastLevel(levels, chipsInPlay(tournament, bought))
  const { clock, minutesPlayed } = clockAt(levels, level, Math.floor(level.duration * random()))
  const started = minutesAfter(plan.start, 5)
  const now = minutesAfter(started, minutesPlayed)
  const finished_at = now.toISOString()
  const entries = playUntil({ started, now, playersLeft: 1 }, tournament, bought, random)
  return {
    tournament: { ...tournament, ...clock, started_at: started.toISOString(), finished_at },
    entries: entries.map((entry, index) =>
      index ? entry : { ...entry, status: 'eliminated', final_position: 1, eliminated_at: finished_at },
    ),
  }
}

const SECONDS_INTO_LEVEL = 400

/** In the middle of its evening, with the players at the tables. */
function playOn(plan: Plan, tournament: Tournament, field: Person[], now: Date, random: Random): Played {
  const { levels } = KINDS[plan.kind]
  const level = levels.find((row) => row.level === plan.level) ?? lastLevel(levels, 0)
  const { clock, minutesPlayed } = clockAt(levels, level, SECONDS_INTO_LEVEL)
  const started = minutesAfter(now, -minutesPlayed)
  // Whoever signs in finds himself at a table.
  const order = drawWeighted(field, (person) => (isAccount(person) ? 1000 : person.skill), random)
  const bought = enter(tournament, order, random)
  const playersLeft = plan.playersLeft ?? bought.length
  const entries = seat(playUntil({ started, now, playersLeft }, tournament, bought, random), random)
  const isRunning = plan.status === 'running'
  return {
    tournament: {
      ...tournament,
      ...clock,
      start_time: quarterBefore(started).toISOString(),
      started_at: started.toISOString(),
      level_started_at: isRunning ? minutesAfter(now, -SECONDS_INTO_LEVEL / 60).toISOString() : null,
    },
    entries: isRunning ? addRequests(tournament, entries, now) : entries,
  }
}

/** What waits for the director: entries to sell, and somebody who has come late. */
function addRequests(tournament: Tournament, entries: Entry[], now: Date): Entry[] {
  const at = minutesAfter(now, -2).toISOString()
  const requests = new Map<number, Partial<Entry>>([
    [3, ENTRY_REQUESTS.addon(at)],
    [6, ENTRY_REQUESTS.doubleAddon(at)],
    [entries.length - 2, ENTRY_REQUESTS.reentry(at)],
  ])
  const late = people.filter(({ name }) => name === 'Граф')
  return [
    ...entries.map((entry, index) => ({ ...entry, ...requests.get(index) })),
    ...register(tournament, late),
  ]
}

/** A planned tournament as far as it has come by now. */
export function followPlan(plan: Plan, now: Date, random: Random): Played & { waiting: Person[] } {
  const tournament = settle(plan)
  const field = drawField(plan, random)
  const entering = field.slice(0, plan.entrants)
  const waiting = field.slice(plan.entrants)
  if (isOver(plan)) return { ...playOut(plan, tournament, entering, random), waiting }
  if (isLive(plan)) return { ...playOn(plan, tournament, entering, now, random), waiting }
  return { tournament, entries: register(tournament, entering), waiting }
}
