/*
 * Plays forty tournaments against one test backend, with twenty simulated directors acting at once
 * in each, and then checks the standings in the database. Every evening gets sixteen players of
 * its own, so their games and wins start from nothing. Seeded generators choose the deeds' players
 * and seats, so a run draws the same ones again, though the requests may meet in another order.
 * One query then compares the stored places and ratings with an order worked out anew from stacks
 * and times of elimination.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { drawUpTo, type Random } from '../../../src/tournament/seating/seats/chance.ts'
import { seededRandom } from '../../../src/tournament/seating/seats/fixtures.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

const EVENINGS = 40
const DIRECTORS = 20
const PLAYERS = 16

let kit: TestBackend
let director: TestClient

beforeAll(async () => {
  kit = await startTestBackend()
  director = await kit.signIn('admin')
})
afterAll(() => kit.close())

async function openTournament(evening: number) {
  const id = await kit.database.insert(
    `insert into tournaments (name, start_time, status, max_players, starting_chips)
     values ($1, now(), 'running', 0, 1000)`,
    [`Вечер ${evening}`],
  )
  // Both ids come back because the deeds need different ones: a re-entry names the entry, while
  // elimination and seating name the player.
  const { rows } = await kit.database.run<{ id: string; player_id: string }>(
    `with people as (
       insert into players (name) select 'Игрок ' || n from generate_series(1, $2::integer) as n returning id
     )
     insert into tournament_registrations (tournament_id, player_id, status, chips)
     select $1, id, 'playing', 1000 from people returning id, player_id`,
    [id, PLAYERS],
  )
  return { id, entries: rows }
}

type Tournament = Awaited<ReturnType<typeof openTournament>>
type Entry = Tournament['entries'][number]

/** What one director does, one deed after the other, without knowing of the others. Every fifth wants to go home. */
async function direct({ id, entries }: Tournament, index: number, random: Random) {
  // Nobody looks whether the drawn player is still in, and two directors may well draw the same
  // one.
  const draw = <T>(list: T[]) => list[drawUpTo(list.length, random)] as T
  const deeds = {
    eliminate: ({ player_id }: Entry) =>
      director.rpc('eliminate_player', { p_tournament_id: id, p_player_id: player_id }),
    reenter: (entry: Entry) => {
      const changes = { status: 'playing', reentries: 1 }
      // The director claims without looking that the player is out and has not re-entered yet,
      // which is often untrue by then.
      const step = { id: entry.id, seen: { status: 'eliminated', reentries: 0 }, changes, gained: 1000 }
      return director.rpc('change_entries', { p_tournament_id: id, p_changes: [step] })
    },
    seat: ({ player_id }: Entry) =>
      director.rpc('move_player_seat', {
        p_tournament_id: id,
        p_player_id: player_id,
        p_seat_number: 1 + drawUpTo(PLAYERS, random),
      }),
    finish: () => director.functions.invoke('calculate-elo', { body: { tournament_id: id, finish: true } }),
  }
  const evening = ['eliminate', 'reenter', 'seat', 'eliminate'] as const
  // Directors 0, 5, 10 and 15 eliminate one player and then finish, so four attempts to finish
  // meet the deeds of sixteen others.
  for (const deed of index % 5 ? evening : (['eliminate', 'finish'] as const)) {
    const { error } = await deeds[deed](draw(entries))
    // Whoever comes second is told so, but an end is an end.
    const isRefusal = deed !== 'finish' && /^P[0T]/.test((error as { code?: string } | null)?.code ?? '')
    // A code such as P0001, which a plain `raise exception` gives in PL/pgSQL, counts as a
    // refusal. Other errors fail the test, and from `finish` even a refusal does.
    expect(isRefusal ? null : error, deed).toBeNull()
  }
}

it('ends with the right places and one result for each, however many directors act at once', async () => {
  for (let evening = 1; evening <= EVENINGS; evening++) {
    const tournament = await openTournament(evening)
    // Seeds don't overlap between evenings: the first uses 100 to 119, the second starts at 200.
    await Promise.all(
      Array.from({ length: DIRECTORS }, (_, index) =>
        direct(tournament, index, seededRandom(100 * evening + index)),
      ),
    )
    const { rows } = await kit.database.run(
      `select entry.final_position as place, result.position as rated, player.games_played as games, player.wins,
         player.elo_rating - result.elo_after as unpaid,
         -- Who was in at the end stands by his stack before those who went out, the last of them first.
         row_number() over (order by eliminated_at = finished_at desc, case when eliminated_at = finished_at then chips end desc,
           eliminated_at desc, entry.created_at, entry.id)::integer as earned
       from tournament_registrations as entry join tournaments on tournaments.id = tournament_id
         join players as player on player.id = entry.player_id
         left join game_results as result on result.tournament_id = entry.tournament_id
           and result.player_id = entry.player_id
       where entry.tournament_id = $1 order by entry.final_position`,
      [tournament.id],
    )
    // Rows are sorted by stored place, so a place given twice or left out breaks the count from 1
    // to 16. One game each shows that several finishes counted once.
    expect(rows, `evening ${evening}`).toEqual(
      Array.from({ length: PLAYERS }, (_, index) => ({
        place: index + 1,
        earned: index + 1,
        rated: index + 1,
        games: 1,
        wins: index ? 0 : 1,
        unpaid: 0,
      })),
    )
  }
})
