/*
 * Tests the database procedures that recount, reset, correct, reassign and import player ratings,
 * run under different accounts against one copy of the database. A rating exists twice, once per
 * club and once over all clubs, and most checks read both through one helper that returns six
 * numbers. The club and two players are made once and shared, so later tests see what earlier ones
 * did to them; the others mostly create their own players. Expected ratings start from 100 and add
 * the points of each result, unless a player brought a different base into a club.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { accounts, openCopy, players, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
/**
 * Filled in by beforeAll, so code that runs while the tests are still being collected finds them
 * undefined.
 */
let club: string
let anna: string
let boris: string
const { owner, admin, player: stranger } = accounts

beforeAll(async () => {
  database = await openCopy()
  club = await database.foundClub()
  anna = await database.insert(`insert into players (name, telegram_username) values ('Анна', 'anna')`)
  boris = await database.insert(`insert into players (name) values ('Борис')`)
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2), ($1, $3), ($1, $4)', [
    club,
    players.owner,
    anna,
    boris,
  ])
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечерний', now(), 'finished')`,
    [club],
  )
  await database.run(
    `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     values ($1, $2, 1, 100, 400, 300), ($1, $3, 2, 100, 200, 100)`,
    [tournament, anna, boris],
  )
})
afterAll(() => database.close())

/**
 * Runs one procedure as the given account. Two values become the placeholders $1,$2, so only the
 * procedure name is put into the SQL text. Array arguments are passed as Postgres literals such as
 * {id,id}, and an answer of several columns arrives as text such as (3,2).
 */
const call = async (account: string, procedure: string, ...values: unknown[]) => {
  const places = values.map((_, index) => `$${index + 1}`).join()
  return (await database.as(account, `select ${procedure}(${places}) as answer`, values))[0]?.answer
}

/** [club rating, games, wins; rating over all clubs, games, wins] */
async function figures(player: string) {
  // The left join keeps a player who has no rating in the club: his first three numbers are then
  // null and the last three still hold. Index 0 is the club rating and index 3 the overall one.
  const { rows } = await database.run<{ figures: number[] }>(
    `select array[rating.elo_rating, rating.games_played, rating.wins, players.elo_rating, players.games_played, players.wins]
       as figures
     from players left join club_ratings as rating on player_id = players.id and rating.clan_id = $2
     where players.id = $1`,
    [player, club],
  )
  return rows[0]?.figures
}

it('counts, resets and removes within a club, and leaves the rest to administrators', async () => {
  // Counted, and different from what is stored; a preview changes nothing.
  for (const [isPreview, changed] of [
    [true, 2],
    [false, 2],
    [false, 0],
  ])
    expect(await call(owner, 'recount_ratings', club, isPreview)).toBe(`(3,${changed})`)
  await call(admin, 'recount_ratings', null)
  expect(await figures(anna)).toEqual([400, 1, 1, 400, 1, 1])

  expect(await call(owner, 'reset_ratings', `{${anna}}`, club)).toBe(1)
  // Only the club's three numbers go back to the start. The overall rating stays 400 until the
  // administrator resets without naming a club.
  expect(await figures(anna)).toEqual([100, 0, 0, 400, 1, 1])
  await call(admin, 'reset_ratings', `{${anna}}`)
  // A reset must outlast later recounts: neither this one nor the next brings back the 300 points
  // or the win.
  expect(await call(admin, 'recount_games', null)).toBe(0)
  await call(owner, 'recount_ratings', club)
  expect(await figures(anna)).toEqual([100, 0, 0, 100, 0, 0])

  // Anna's and Boris's results are both still there after the resets, so a reset changes what
  // counts and deletes no result.
  expect(await database.as(owner, 'select * from count_player_records($1)', [`{${anna},${boris}}`])).toEqual([
    { results: 2, entries: 0 },
  ])
  // The head stays in his club, and with it.
  expect(await call(owner, 'remove_players', `{${boris},${players.owner}}`, club)).toBe(1)
  await expect(call(admin, 'remove_players', `{${boris},${players.owner}}`)).rejects.toThrow(
    'owner возглавляет клуб «Клуб»: сначала удалите клуб',
  )
  // Boris has lost his club rating but still exists with 200 overall, so the refused call deleted
  // nobody, not even the player named before the head.
  expect(await figures(boris)).toEqual([null, null, null, 200, 1, 0])

  // A stranger is refused even when he names the club, and its owner is refused as soon as he
  // leaves the club out, since that reaches beyond it. Code 42501 is the Postgres error for
  // insufficient privilege.
  for (const [account, procedure, ...values] of [
    [stranger, 'recount_ratings', club],
    [stranger, 'reset_ratings', `{${anna}}`, club],
    [stranger, 'remove_players', `{${anna}}`, club],
    [stranger, 'import_ratings', [], club],
    [owner, 'recount_games', null],
    [owner, 'reset_ratings', `{${anna}}`],
    [owner, 'remove_players', `{${anna}}`],
    [owner, 'import_ratings', []],
  ] as [string, string, ...unknown[]][]) {
    await expect(call(account, procedure, ...values), procedure).rejects.toMatchObject({ code: '42501' })
  }
})

it('adds a club’s own results to what a player brought along there, and to his global rating what each club gave', async () => {
  const player = await database.insert(`insert into players (name) values ('Вера')`)
  for (const [name, brought, points, places] of [
    ['Первый', { base_elo: 350, games_played_imported: 20, wins_imported: 4, top3_imported: 9 }, 40, [1, 3]],
    ['Второй', { base_elo: 0 }, -300, [2]],
  ] as const) {
    const clan_id = await database.insert('insert into clans (name) values ($1)', [name])
    await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [clan_id, player])
    // Fields missing from the JSON would become null in the record, so zeros are laid down first
    // and the brought values override them.
    const known = { games_played_imported: 0, wins_imported: 0, top3_imported: 0, ...brought }
    await database.run(
      `insert into club_ratings (clan_id, player_id, base_elo, games_played_imported, wins_imported, top3_imported)
       select $1, $2, base_elo, games_played_imported, wins_imported, top3_imported
       from jsonb_populate_record(null::club_ratings, $3)`,
      [clan_id, player, JSON.stringify(known)],
    )
    // Two results of one tournament are one game.
    await database.run(
      `with played as (insert into tournaments (clan_id, name, start_time) values ($1, 'Т', now()) returning id)
       insert into game_results (tournament_id, player_id, position, elo_change)
       select id, $2, place, $4 from played, unnest($3::integer[]) as place`,
      [clan_id, player, places, points],
    )
    await call(admin, 'recount_ratings', clan_id)
  }
  await call(admin, 'recount_ratings', null)
  const { rows } = await database.run<{ figures: number[] }>(
    `select array[elo_rating, games_played, wins, top3_finishes] as figures from club_ratings
     where player_id = $1 order by games_played desc`,
    [player],
  )
  // In the first club 350 + 2 × 40 gives 430, one tournament makes 20 + 1 games, one first place 4
  // + 1 wins, and places 1 and 3 make 9 + 2 top finishes. In the second, 0 - 300 stops at 0.
  expect(rows.map((row) => row.figures)).toEqual([
    [430, 21, 5, 11],
    [0, 1, 0, 1],
  ])
  // Overall the player starts at 100 and gains what each club added, 430 - 350 = 80 and 0 - 0 = 0.
  // The 20 games and 4 wins he brought along are not counted here.
  expect((await figures(player))?.slice(3)).toEqual([180, 2, 1])
})

it('writes down who has corrected which result, and how', async () => {
  const galya = await database.insert(`insert into players (name) values ('Галя')`)
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Поздний', now(), 'finished')`,
    [club],
  )
  const result = await database.insert(
    `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     values ($1, $2, 2, 100, 150, 50)`,
    [evening, galya],
  )
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, galya])
  // Brings the stored club rating to 150 first, so that the first correction has that as its
  // rating before.
  await call(owner, 'recount_ratings', club)
  await expect(call(owner, 'correct_game_result', result, 99, 120)).rejects.toThrow('Последнее место')
  await call(owner, 'correct_game_result', result, 1, 120)
  await call(owner, 'delete_game_result', result)
  const told = await database.as(
    owner,
    'select rating_before, rating_after, reason, corrected_by from get_rating_corrections($1, $2)',
    [club, galya],
  )
  // Newest first. Raising the points from 50 to 120 takes the rating from 150 to 220, and the
  // deletion takes it back to 100. The deletion names place 1 and 120 points, the values after the
  // correction.
  expect(told).toEqual([
    {
      rating_before: 220,
      rating_after: 100,
      reason: 'Результат в «Поздний»: удалён (место 1, очки 120)',
      corrected_by: 'owner',
    },
    {
      rating_before: 150,
      rating_after: 220,
      reason: 'Результат в «Поздний»: место 2 → 1, очки 50 → 120',
      corrected_by: 'owner',
    },
  ])
})

it('gives an evening to whoever has played it, with its place and points, and back', async () => {
  const people: string[] = []
  for (const name of ['Женя', 'Женя', 'Чужой'])
    people.push(await database.insert('insert into players (name) values ($1)', [name]))
  const [one = '', other = '', stranger = ''] = people
  for (const player of [one, other])
    await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, player])
  // Creates the tournament, the entry and the result together. The number shifts created_at by
  // that many hours, which fixes the order of the two evenings in the chain of ratings.
  const play = async (day: number, player: string) => {
    const evening = await database.insert(
      `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечер', now(), 'finished')`,
      [club],
    )
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, final_position) values ($1, $2, 'eliminated', 1)`,
      [evening, player],
    )
    return database.insert(
      `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change, created_at)
        values ($1, $2, 1, 100, 150, 50, now() + $3 * interval '1 hour')`,
      [evening, player, day],
    )
  }
  const result = await play(1, one)
  await play(2, other)
  await call(owner, 'recount_ratings', club)
  const course = async (player: string) => {
    // Joining on both tournament and player means that a result shows up only if the entry belongs
    // to the same player, so a result moved without its entry would vanish from the list.
    const { rows } = await database.run<{ course: string }>(
      `select elo_before || '-' || elo_after as course from game_results join tournament_registrations as entry
        using (tournament_id, player_id) where player_id = $1 order by game_results.created_at`,
      [player],
    )
    return [...rows.map(({ course }) => course), (await figures(player))?.[0]]
  }
  const before = [await course(one), await course(other)]
  expect(before).toEqual([
    ['100-150', 150],
    ['100-150', 150],
  ])
  await call(owner, 'give_game_result', result, other)
  // The earlier evening goes in front of the receiver's own, so his later result shifts from
  // 100-150 to 150-200. The giver is left with no results and a rating of 100.
  expect([await course(one), await course(other)]).toEqual([[100], ['100-150', '150-200', 200]])
  await call(owner, 'give_game_result', result, one)
  // Giving the result back must restore both chains exactly, including the later result that had
  // shifted.
  expect([await course(one), await course(other)]).toEqual(before)
  await expect(call(owner, 'give_game_result', result, stranger)).rejects.toThrow('нет в клубе')
})

it('refuses what was decided by a result or a rating that others have changed since', async () => {
  const people = [await database.insert(`insert into players (name) values ('Рома')`)]
  people.push(await database.insert(`insert into players (name) values ('Сеня')`))
  const [player = ''] = people
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Спорный', now(), 'finished')`,
    [club],
  )
  // The insert into clan_members runs although nothing reads from it, as Postgres completes
  // data-modifying WITH parts regardless. The ordinality gives the first player place 1 and the
  // second place 2.
  const { rows } = await database.run<{ id: string }>(
    `with joined as (insert into clan_members (clan_id, player_id) select $1, unnest($3::uuid[]))
     insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     select $2, id, place, 100, 150, 50 from unnest($3::uuid[]) with ordinality as listed (id, place)
     returning id, player_id, position, elo_change`,
    [club, evening, people],
  )
  const [first, second] = rows
  await call(owner, 'recount_ratings', club)
  const seen = JSON.stringify(rows)
  // Moves the second player up to place 1 with 80 points and leaves 20 to the player who held it,
  // whose rating becomes 100 + 20 = 120. The last argument is what the caller saw, and the change
  // goes through only if that still holds.
  const correct = () => call(owner, 'correct_game_result', second?.id, 1, 80, 20, seen)
  await correct()
  // Each call rests on something outdated: the two results as first read, a rating of 150 that is
  // now 120, or a count of 0 results where there is 1. Even repeating the correction that
  // succeeded is refused, since its own change made the snapshot old.
  for (const refused of [
    correct,
    () => call(owner, 'delete_game_result', first?.id, seen),
    () => call(owner, 'give_game_result', first?.id, boris, seen),
    () => call(owner, 'set_club_rating', club, player, 300, null, null, null, 'Бонус', 150),
    () => call(admin, 'update_player_rating_safe', player, 300, 'Бонус', 150),
    () => call(owner, 'reset_ratings', `{${player}}`, club, 0),
  ])
    await expect(refused()).rejects.toMatchObject({ code: 'PT409' })
  // The same change passes once the rating seen is the current 120, and the reset after it passes
  // with the right count of 1.
  await call(owner, 'set_club_rating', club, player, 300, null, null, null, 'Бонус', 120)
  await call(owner, 'reset_ratings', `{${player}}`, club, 1)
  // The reset undoes the 300 as well, while the overall rating keeps the 120 that the corrected
  // result gave.
  expect(await figures(player)).toEqual([100, 0, 0, 120, 1, 0])
})

it('moves those later results that count as the corrected one does', async () => {
  const dasha = await database.insert(`insert into players (name) values ('Даша')`)
  // Three results an hour apart, each stored as 100 to 150. The first two are left out of the club
  // rating and the third is not, so they belong to different chains.
  const { rows } = await database.run<{ id: string }>(
    `insert into game_results (clan_id, player_id, position, elo_before, elo_after, elo_change, created_at, left_out)
     select $1, $2, 1, 100, 150, 50, now() + nth * interval '1 hour', left_out::text[]
     from unnest(array['{club rating}', '{club rating}', '{}']) with ordinality as listed (left_out, nth) returning id`,
    [club, dasha],
  )
  await call(owner, 'correct_game_result', rows[0]?.id, 1, 70)
  const told = await database.run<{ elo_before: number }>(
    'select elo_before from game_results where player_id = $1 order by created_at',
    [dasha],
  )
  // The correction adds 20 points, from 50 to 70. The second result counts like the first and now
  // starts at 120; the third counts differently and keeps its 100.
  expect(told.rows.map(({ elo_before }) => elo_before)).toEqual([100, 120, 100])
})

describe('a list of ratings', () => {
  // Two usable lines, then one each for a rating out of range, a rating that is no number and an
  // empty name. The answers come back in this order, so a bad line must still take up its place.
  const lines = [
    { name: 'anna', telegram_username: 'ANNA', rating: 1500.5 },
    { name: '=HYPERLINK("x")', telegram: '12345', rating: 1200 },
    { name: 'Слишком', rating: 1e9 },
    { name: 'Без рейтинга', rating: 'много' },
    { name: '', rating: 300 },
  ]
  const fates = async (account: string, clan: string | null, sent: object[] = lines) =>
    (await database.as(account, 'select import_ratings($1, $2) as fates', [sent, clan]))[0]?.fates

  it('says whom its lines mean, and by what', async () => {
    const [{ answer } = {}] = await database.as(owner, 'select find_players($1, $2) as answer', [
      [{ name: 'x', telegram_username: '@Anna' }, { name: 'Борис' }, { name: 'Никто' }],
      club,
    ])
    // The username matches without regard to the @ sign or to case, and although the name on that
    // line is wrong. Boris is found by name but is no member, because the first test removed him
    // from the club.
    expect(answer).toMatchObject([
      [{ id: anna, name: 'Анна', rating: 100, is_member: true, found_by: 'username' }],
      [{ id: boris, name: 'Борис', rating: 100, is_member: false, found_by: 'name' }],
      [],
    ])
  })

  // The club is wrapped in a function because this table is built before beforeAll has set it. The
  // last number picks the rating to check: 0 for the club, 3 for overall.
  it.each<[string, () => string | null, string, number]>([
    ['of a club', () => club, owner, 0],
    ['of the platform', () => null, admin, 3],
  ])('%s goes on after a bad line, and can be sent again', async (_, clan, account, at) => {
    // The first run of this test leaves this player behind, and the second could not report him as
    // created if he were still there.
    await database.run(`delete from players where telegram = '12345'`)
    const skipped = [
      { outcome: 'skipped', reason: 'Рейтинг должен быть от 0 до 99999' },
      { outcome: 'skipped', reason: 'Строку не удалось прочитать' },
      { outcome: 'skipped', reason: 'Введите покерный ник' },
    ]
    const updated = { outcome: 'updated' }
    expect(await fates(account, clan())).toMatchObject([updated, { outcome: 'created' }, ...skipped])
    expect(await fates(account, clan())).toMatchObject([updated, updated, ...skipped])
    // 1500.5 is rounded up to 1501, for the club or overall, depending on the run.
    expect((await figures(anna))?.[at]).toBe(1501)
    const { rows } = await database.run(`select name from players where telegram = '12345'`)
    // The name is stored as it was sent, even though it looks like a spreadsheet formula, and
    // sending the list twice made only one player.
    expect(rows).toEqual([{ name: '=HYPERLINK("x")' }])
    // An evening has ended while the list was looked through.
    const seen = (rating: number) => [{ player_id: anna, name: 'Анна', rating: 1600, seen: rating }]
    // The stored rating is 1501, so a line based on 1400 is skipped. The next one sets 1600, and
    // repeating it still succeeds although 1501 is no longer current, because the player already
    // has the rating that it asks for.
    for (const [rating, outcome] of [
      [1400, 'skipped'],
      [1501, 'updated'],
      [1501, 'updated'],
    ] as const)
      expect(await fates(account, clan(), seen(rating))).toMatchObject([{ outcome }])
  })
})
