/*
 * Checks how tournaments, payouts and blind structures are saved, under the account of a club's
 * owner and under that of a stranger. The tests share one database copy and one club, which has to
 * exist before evening() is called, since that puts the club's id into the form. Forms go in
 * through save(), and plain selects then show what was really stored, also after a refusal.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
let club: string
const { owner, player: stranger } = accounts

/**
 * Null levels leave the stored ones alone, an array replaces them. With an id the call edits that
 * tournament; without one it creates a tournament, unless the settings carry an id that is already
 * stored.
 */
async function save(account: string, settings: object, levels: object[] | null = null, id?: string) {
  const values = [settings, levels, id ?? null]
  const rows = await database.as<{ id: string }>(account, 'select save_tournament($1, $2, $3) as id', values)
  return String(rows[0]?.id)
}

const evening = () => ({ name: 'Вечерний', start_time: '2026-05-01T19:00:00+03:00', clan_id: club })
const level = (number: number) => ({ level: number, small_blind: 100, big_blind: 200, duration: 600 })

beforeAll(async () => {
  database = await openCopy()
  club = await database.insert(`insert into clans (name, owner_id) values ('Клуб', $1)`, [owner])
})

afterAll(() => database.close())

it('stores a new tournament with its levels or not at all', async () => {
  const id = await save(owner, evening(), [level(1), level(2)])
  expect(
    await database.as(owner, 'select level, ante from blind_levels where tournament_id = $1', [id]),
  ).toEqual([
    { level: 1, ante: 0 },
    { level: 2, ante: 0 },
  ])
  // Two levels with the number 1 break a unique constraint (23505), a zero big blind or duration
  // breaks a check (23514).
  await expect(save(owner, evening(), [level(1), level(1)])).rejects.toMatchObject({ code: '23505' })
  for (const flaw of [{ big_blind: 0 }, { duration: 0 }])
    await expect(save(owner, evening(), [{ ...level(1), ...flaw }])).rejects.toMatchObject({ code: '23514' })
  await expect(save(stranger, evening())).rejects.toMatchObject({ code: '42501' })
  // There is no condition here, so a tournament left behind by a refused save would show up as a
  // second row.
  expect(await database.as(owner, 'select max_players from tournaments')).toEqual([{ max_players: 9 }])
})

it('makes one tournament of a form that is sent again after a lost answer', async () => {
  const id = '11111111-2222-4333-8444-555555555555'
  await save(owner, { ...evening(), id, status: 'scheduled' }, [level(1)])
  // Somebody has started it meanwhile.
  await database.as(owner, 'select start_tournament($1)', [id])
  // The repeated form brings its new name and second level, but its status 'scheduled' must not
  // set the started tournament back.
  expect(
    await save(owner, { ...evening(), id, status: 'scheduled', name: 'Ночной' }, [level(1), level(2)]),
  ).toBe(id)
  await expect(save(stranger, { ...evening(), id, name: 'Чужой' })).rejects.toThrow()
  expect(
    await database.as(
      owner,
      `select name, status, (select count(*)::int from blind_levels where tournament_id = $1) as levels
         from tournaments where id = $1`,
      [id],
    ),
  ).toEqual([{ name: 'Ночной', status: 'running', levels: 2 }])
})

it('changes only what is given, and only for those who may', async () => {
  const id = await save(owner, { ...evening(), description: 'Фризаут' }, [level(1)])
  // Only max_players is sent, so the description and the one level have to survive.
  await save(owner, { max_players: 40 }, null, id)
  await expect(save(stranger, { max_players: 2 }, null, id)).rejects.toMatchObject({ code: '42501' })
  const stored = `select description, max_players,
    (select count(*)::int from blind_levels where tournament_id = tournaments.id) as levels
    from tournaments where id = $1`
  expect(await database.as(owner, stored, [id])).toEqual([
    { description: 'Фризаут', max_players: 40, levels: 1 },
  ])
})

it('keeps the zone of the place, if there is such a one', async () => {
  const id = await save(owner, { ...evening(), time_zone: 'Asia/Vladivostok' })
  // PostgreSQL can read a name followed by an offset as a POSIX zone, so 'Mars/Olympus+3' is a
  // case of its own beside the plain unknown name.
  for (const time_zone of ['Mars/Olympus', 'Mars/Olympus+3', ''])
    await expect(save(owner, { time_zone }, null, id)).rejects.toThrow()
  const stored = 'select time_zone from tournaments where id = $1'
  expect(await database.as(owner, stored, [id])).toEqual([{ time_zone: 'Asia/Vladivostok' }])
})

it('does not overwrite percentages that another director has saved', async () => {
  const id = await save(owner, evening())
  const table = (percentages: number[], rps_points: number) =>
    percentages.map((percentage, index) => ({ place: index + 1, percentage, rps_points }))
  const replace = (percentages: number[], expected: number[], points = 0) =>
    database.as(owner, 'select place from replace_tournament_payouts($1, $2, $3)', [
      id,
      table(percentages, points),
      table(expected, 0),
    ])
  await replace([65, 35], [], 10)
  // The stored rows carry 10 points and the expected ones 0, yet this passes: points take no part
  // in the comparison.
  expect(await replace([50, 30, 20], [65.0, 35.0])).toHaveLength(3)
  // By now 50, 30 and 20 are stored, so an expectation of 65 and 35 is out of date.
  await expect(replace([100], [65, 35])).rejects.toMatchObject({ code: 'PT409' })
})

it('leaves its levels to the templates that refer to a deleted structure, until it comes back', async () => {
  const structure = await database.insert(
    `insert into blind_structure_templates (clan_id, name, levels) values ('${club}', 'Турбо', '[{"level": 1}]')`,
  )
  await database.run(`insert into tournament_templates (clan_id, name, blind_structure_template_id, custom_blind_levels)
    values ('${club}', 'Пятница', '${structure}', null), ('${club}', 'Суббота', '${structure}', '[{"level": 7}]')`)
  await database.as(owner, 'delete from blind_structure_templates where id = $1', [structure])
  // Friday had no levels of its own and takes over level 1 of the deleted structure, while
  // Saturday keeps its own level 7.
  expect(
    await database.as(owner, 'select custom_blind_levels as levels from tournament_templates order by name'),
  ).toEqual([{ levels: [{ level: 1 }] }, { levels: [{ level: 7 }] }])
  await database.as(
    owner,
    `insert into blind_structure_templates (id, clan_id, name, levels) values ($1, $2, 'Турбо', '[{"level": 1}]')`,
    [structure, club],
  )
  // The structure is back under its old id. Friday refers to it again and gives up the copied
  // levels; Saturday doesn't, as its levels were its own.
  const referring =
    'select name, custom_blind_levels from tournament_templates where blind_structure_template_id = $1'
  expect(await database.as(owner, referring, [structure])).toEqual([
    { name: 'Пятница', custom_blind_levels: null },
  ])
})
