/*
 * Follows three pairs of namesakes from a club's old list through a tournament of 40 to their
 * ratings. The roster is read, matched against known players and corrected by hand, then imported;
 * after that, people are entered by id where a name is not enough. Eliminations are sent in one
 * batch, as from a device that was offline, and the results are compared per id. The ids gathered
 * at the start are used to the end, so a mix-up at any step shows in the final figures.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import {
  matchRoster,
  type RosterRow,
  readRoster,
  toSought,
  toStored,
} from '../../../src/club-admin/players/roster-import.ts'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { choosePeople } from '../../../src/core/import/import-rows.ts'
import { parseTableText } from '../../../src/core/import/table-file.ts'
import type { KnownPlayer } from '../../../src/player/search/recognition.ts'
import { startTestBackend } from '../../server/testing.ts'

const kit = await startTestBackend()
afterAll(kit.close)

async function must<T>(call: PromiseLike<{ data: T; error: unknown }>): Promise<NonNullable<T>> {
  const { data, error } = await call
  expect(error).toBeNull()
  return data as NonNullable<T>
}

it('gives each result to the right one of three pairs who share a name', async () => {
  const owner = await kit.signIn('owner')
  const club = await kit.database.foundClub()
  const p_clan_id = club
  // Makes an account, a player tied to it and a membership, and returns the id of the player.
  const join = async (name: string) => {
    const account = await kit.database.insert(`insert into auth.users (email) values ($1)`, [
      `${randomUUID()}@mail.ru`,
    ])
    const id = await kit.database.insert('insert into players (name, user_id) values ($1, $2)', [
      name,
      account,
    ])
    await kit.database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, id])
    return id
  }
  // Gives one list of candidates for each person asked about, in which namesakes stand together.
  const find = async (people: Json) =>
    (await must(owner.rpc('find_players', { p_clan_id, p_people: people }))) as unknown as KnownPlayer[][]

  // Two with accounts; one with an account, whose namesake is on the club's old list; and two who stand there both.
  const [sergey1, sergey2, anna1] = [await join('Сергей'), await join('Сергей'), await join('Анна')]
  const crowd = Array.from({ length: 34 }, (_, index) => `Игрок ${index + 1}`)
  // A heading and 23 people. The other 14 of `crowd` become known only when they are entered in
  // the tournament.
  const lines = ['Имя', 'Анна', 'Олег', 'Олег', ...crowd.slice(0, 20)]
  const [anna2, oleg2] = [randomUUID(), randomUUID()]
  const rows = readRoster(parseTableText(lines.join('\n')))?.rows ?? []
  let roster = matchRoster(rows, await find(rows.map(toSought)))
  expect(roster.slice(0, 4).map(({ known, problem }) => problem ?? known?.id)).toEqual([
    anna1,
    undefined,
    'Повторяет строку 3',
    undefined,
  ])
  const [anna, , oleg] = roster as [RosterRow, RosterRow, RosterRow]
  // Settles both doubts by hand: the Анна of the list is somebody new, and the second Олег is a
  // person of his own.
  roster = choosePeople(roster, [
    [anna, anna2],
    [oleg, oleg2],
  ])
  const imported = { p_clan_id, p_people: roster.map(toStored) }
  const fates = await must(owner.rpc('import_club_players', imported))
  expect(fates).toMatchObject(Array(23).fill({ outcome: 'imported', reason: null }))
  // The first Олег got his id during the import, so he is found as the one who is not `oleg2`. The
  // lower-case name must find both.
  const [olegs = []] = await find([{ name: 'олег' }])
  const oleg1 = olegs.find(({ id }) => id !== oleg2)?.id ?? ''

  const p_tournament_id = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status, tournament_format, participation_fee, starting_chips,
       knockout_bounty, max_players)
     values ($1, 'Нокаут', now(), 'registration', 'knockout', 1000, 10000, 50, 40)`,
    [club],
  )
  // The shares add up to 100, so nothing of the pool is left over.
  const percentages = [30, 25, 18, 12, 10, 5]
  for (const [index, percentage] of percentages.entries())
    await kit.database.run(
      'insert into tournament_payouts (tournament_id, place, percentage, amount) values ($1, $2, $3, 0)',
      [p_tournament_id, index + 1, percentage],
    )
  const enter = (...people: { name?: string; player_id?: string }[]) =>
    must(owner.rpc('register_players', { p_tournament_id, p_people: people })) as Promise<
      { player_id: string; error: string | null }[]
    >
  // A name tells of neither; who is chosen is entered, from the list of members or for what was typed.
  const asked = { player_id: null, error: 'Several have this name' }
  expect(await enter({ name: 'Сергей' }, { name: 'анна' }, { name: 'Олег' })).toEqual([asked, asked, asked])
  await enter({ player_id: sergey1 }, { player_id: anna2 })
  await enter({ name: 'Сергей', player_id: sergey2 }, { name: 'Олег', player_id: oleg2 })
  // The answers come in the order asked: two chosen people first, then the crowd. The `slice(2)`
  // below depends on this.
  const rest = await enter({ player_id: anna1 }, { player_id: oleg1 }, ...crowd.map((name) => ({ name })))
  // Still six people, so entering somebody by id together with a typed name has made no further
  // player.
  const people = await must(owner.from('players').select('id').in('name', ['Сергей', 'Анна', 'Олег']))
  expect(people).toHaveLength(6)

  // The hall has no connection: whoever goes out waits on the device, with the one who did it.
  const best = [anna1, sergey2, oleg1, sergey1, oleg2, anna2]
  // The 34 of the crowd go out first, then the best from sixth place up to second. The winner,
  // `anna1`, is never in the list.
  const out = [...rest.slice(2).map(({ player_id }) => player_id), ...best.slice(1).toReversed()]
  const entries = await must(
    owner.from('tournament_registrations').select('id').eq('tournament_id', p_tournament_id),
  )
  const seated = entries.map(({ id }, index) => {
    return { id, seen: { status: 'registered' }, changes: { status: 'playing', seat_number: index + 1 } }
  })
  await must(owner.rpc('change_entries', { p_tournament_id, p_changes: seated }))
  expect((await owner.rpc('start_tournament', { tournament_id_param: p_tournament_id })).error).toBeNull()
  // `place` counts exits from zero and is not a finishing place. From 34 on, `anna1` takes out the
  // last five. Of the 34 before, the 12 divisible by three fall to `sergey1` and the other 22 to
  // `sergey2`.
  const knockerOf = (place: number) => (place >= 34 ? anna1 : place % 3 ? sergey2 : sergey1)
  const waiting = out.map((p_player_id, place) => {
    const payload = { p_tournament_id, p_player_id, p_knocker_id: knockerOf(place) }
    return { id: randomUUID(), action: 'eliminate_player', payload }
  })
  // The batch keeps the order of the exits, from which the places follow. An answer with a code
  // would be a change that was not accepted.
  const answers = await must(owner.rpc('send_waiting_changes', { p_changes: waiting }))
  expect(answers.filter(({ code }) => code)).toEqual([])
  await must(
    owner.functions.invoke('calculate-elo', { body: { tournament_id: p_tournament_id, finish: true } }),
  )

  // By hand: 40 entries of 1000 roubles, a tenth of a point each.
  const { rows: rated } = await kit.database.run<{ id: string; figures: number[] }>(
    `select player.id, array[position, player.elo_rating, player.games_played, rating.elo_rating, (
         select count(*)::integer from knockouts where eliminator_id = player.id)] as figures
     from game_results as result join players as player on player.id = player_id
       join club_ratings as rating on rating.player_id = player.id
     where position <= 7 order by position`,
  )
  const knockouts = [5, 22, 0, 12, 0, 0]
  expect(rated.slice(0, 6)).toEqual(
    best.map((id, index) => {
      // The pool is 40 × 100 = 4000 points, so one per cent is 40. The winner's 30 per cent gives
      // 1200 and a rating of 1300; sixth place gives 200 and 300.
      const rating = 100 + 40 * (percentages[index] ?? 0)
      return { id, figures: [index + 1, rating, 1, rating, knockouts[index]] }
    }),
  )
  // The first place without a prize keeps the starting rating of 100 but still counts as a game
  // played.
  expect(rated[6]?.figures).toEqual([7, 100, 1, 100, 0])
})
