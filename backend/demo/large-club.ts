/*
 * Fills a database with a big club and its long history, to try screens and procedures under load.
 * Members come first, then the tournaments are made up in memory from the oldest to the newest,
 * and their rows are inserted together at the end. Ratings are carried from one finished
 * tournament to the next, so that order matters. The draws are seeded, but the ids are random, so
 * two runs give clubs of the same shape with different ids.
 */
import { randomUUID } from 'node:crypto'
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { STARTING_RATING } from '../../src/player/ratings.ts'
import { rateTournament } from '../../src/tournament/results/points.ts'
import { drawUpTo } from '../../src/tournament/seating/seats/chance.ts'
import { seededRandom } from '../../src/tournament/seating/seats/fixtures.ts'
import type { Run } from '../server/database/database.ts'
import { minutesAfter } from './calendar.ts'
import { insertRows } from './rows.ts'
import { KINDS, type Kind } from './structures.ts'

const FIRST_NAMES =
  'Анна Борис Вера Глеб Дина Егор Жанна Захар Инна Кирилл Лара Марк Нина Олег Полина Роман Софья Тимур'
const LAST_NAMES =
  'Акула Баттон Вист Громов Дуплет Ёлкин Жук Зимин Искра Колл Лис Морозов Норд Омут Пик Рейз Север Тёрн'

/**
 * In minutes, as minutesAfter takes them.
 */
const DAY = 24 * 60
/** In the tournament that is running. */
const SEATED = 25

/**
 * The tournaments include those that are running or still to come, and the days say how far back
 * the first one lies.
 */
interface ClubSize {
  members: number
  tournaments: number
  entrants: number
  days: number
}

/** What two busy years leave behind. */
const TWO_YEARS: ClubSize = { members: 1500, tournaments: 300, entrants: 40, days: 730 }

/**
 * A club with a long past, to see how screens and procedures bear it. `head` is the player who owns it. Gives the
 * club's id. The last tournaments are still to be played, and one is running.
 */
export async function addLargeClub(
  run: Run,
  head: string,
  size = TWO_YEARS,
  now = new Date(),
): Promise<string> {
  const random = seededRandom(7)
  const club = randomUUID()
  const [first = [], last = []] = [FIRST_NAMES, LAST_NAMES].map((names) => names.split(' '))
  // One fewer than the members, because the owner exists already. First names change with each
  // index and last names after every 18, so pairs repeat after 324 people; the number at the end
  // keeps the names distinct. Index 20 takes the third first name and the second last name, with
  // 21 behind them.
  const players = Array.from({ length: size.members - 1 }, (_, index) => ({
    id: randomUUID(),
    name: `${first[index % first.length]} ${last[Math.floor(index / first.length) % last.length]} ${index + 1}`,
    phone: `+7 999 ${String(1_000_000 + index)}`,
  }))
  // The owner has to stay first: index 0 is what makes him the don below.
  const members = [head, ...players.map(({ id }) => id)]
  await insertRows(run, 'clans', [
    { id: club, name: `Большой зал ${club.slice(0, 4)}`, don_player_id: head, is_public: true },
  ])
  await insertRows(run, 'players', players)
  await insertRows(
    run,
    'clan_members',
    members.map((player_id, index) => ({
      clan_id: club,
      player_id,
      hierarchy_role: index ? 'member' : 'don',
      joined_at: minutesAfter(now, -(size.days * DAY * index) / members.length).toISOString(),
    })),
  )
  await insertRows(run, 'club_staff', [
    {
      clan_id: club,
      player_id: head,
      role: 'owner',
      permissions: {
        manage_tournaments: true,
        manage_players: true,
        manage_staff: true,
        view_analytics: true,
      },
    },
  ])

  const rows = {
    tournaments: [] as TablesInsert<'tournaments'>[],
    blind_levels: [] as TablesInsert<'blind_levels'>[],
    tournament_registrations: [] as TablesInsert<'tournament_registrations'>[],
    game_results: [] as TablesInsert<'game_results'>[],
  }
  const ratings = new Map<string, number>()
  const kinds = Object.keys(KINDS) as Kind[]
  // Up to four tournaments are left unfinished. Of 300, the first 296 are over, index 296 is
  // running and the last three take registrations. With fewer than ten nothing is held back, so
  // none is running.
  const played = size.tournaments - Math.min(4, Math.floor(size.tournaments / 10))

  for (let index = 0; index < size.tournaments; index++) {
    const { levels, settings } = KINDS[kinds[index % kinds.length] as Kind]
    const status = index < played ? 'finished' : index === played ? 'running' : 'registration'
    const isOver = status === 'finished'
    // Finished ones are spread evenly over the period, from 730 days ago for index 0 to about two
    // and a half for index 295. For those to come the number is negative, so index 297 starts a
    // day from now.
    const daysAgo = isOver ? (1 - index / played) * size.days : played - index
    const start = minutesAfter(now, status === 'running' ? -90 : -daysAgo * DAY)
    const id = randomUUID()
    const finished_at = isOver ? minutesAfter(start, 240).toISOString() : null
    // The running tournament stands on its fourth level, which began three minutes ago.
    const level = levels[3]
    rows.tournaments.push({
      ...settings,
      id,
      clan_id: club,
      name: `Вечер №${index + 1}`,
      start_time: start.toISOString(),
      created_at: minutesAfter(start, -7 * DAY).toISOString(),
      announced_at: minutesAfter(start, -7 * DAY).toISOString(),
      announced_start: start.toISOString(),
      status,
      is_published: true,
      is_archived: isOver && daysAgo > 90,
      players_per_table: 9,
      finished_at,
      timer_duration: 1200,
      timer_remaining: 1200,
      ...(status === 'running' && {
        current_level: level?.level,
        current_small_blind: level?.small_blind,
        current_big_blind: level?.big_blind,
        level_started_at: minutesAfter(now, -3).toISOString(),
      }),
    })
    rows.blind_levels.push(...levels.map((level) => ({ tournament_id: id, ...level })))

    // Regulars come often, most members now and then.
    const field = new Set<string>()
    // Squaring the draw favours the front of the list: 0.5 becomes 0.25, so half of the draws land
    // in the first quarter of the members. The set ignores repeats, and the smaller of the two
    // limits keeps the loop from running forever in a club with fewer members than entrants.
    while (field.size < Math.min(size.entrants, members.length))
      field.add(members[Math.floor(random() ** 2 * members.length)] as string)
    // The order of the draw is the order of the finish. In the running tournament the first 25
    // still play, and with 40 entrants the others hold places 26 to 40.
    const entries = [...field].map((player_id, place) => {
      const isOut = isOver || (status === 'running' && place >= SEATED)
      const isSeated = status === 'running' && !isOut
      return {
        tournament_id: id,
        player_id,
        status: isOut ? ('eliminated' as const) : isSeated ? ('playing' as const) : ('registered' as const),
        seat_number: isSeated ? place + 1 : null,
        chips: settings.starting_chips,
        reentries: isOver && 'reentry_fee' in settings ? drawUpTo(3, random) : 0,
        additional_sets: isOver && 'additional_fee' in settings ? drawUpTo(2, random) : 0,
        final_position: isOut ? place + 1 : null,
        created_at: minutesAfter(start, -drawUpTo(3 * DAY, random)).toISOString(),
      }
    })
    rows.tournament_registrations.push(...entries)
    // Without a finish there are no results to rate, so the ratings stay as they were.
    if (!finished_at) continue

    // Each player enters with the rating his previous tournament left him, or the starting one if
    // this is his first.
    const results = rateTournament({
      ...settings,
      entries: entries.map((entry) => ({
        ...entry,
        earlier_terms: null,
        place: entry.final_position,
        rating: ratings.get(entry.player_id) ?? STARTING_RATING,
      })),
      payouts: [],
      claims: [],
      settings: null,
    })
    for (const result of results) {
      ratings.set(result.player_id, result.elo_after)
      rows.game_results.push({
        tournament_id: id,
        created_at: start.toISOString(),
        counted_at: finished_at,
        ...result,
      })
    }
  }
  // Tournaments are the first key, so they are inserted before the rows that carry their ids.
  for (const [table, list] of Object.entries(rows)) await insertRows(run, table as keyof typeof rows, list)
  // Both procedures run once, after all rows are in, so that they count over the whole history.
  await run('select app.recount_players($1::uuid[])', [members])
  await run('select app.recount_club_players($1, $2::uuid[])', [club, members])
  return club
}
