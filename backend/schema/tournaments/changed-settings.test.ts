/*
 * Saves, corrects and undoes the settings of a tournament whose entries, re-entries and add-ons
 * may already be sold, then checks the money, chips, levels and requests that the database holds.
 * A test creates its evening with `save`, fills it with `enter`, sells with `buy` and compares
 * what `moneyOf` reads with sums worked out by hand. All tests share one copied database and one
 * club, but each has tournaments of its own. The pool is expected at a tenth of the money taken,
 * until the last test changes that rate.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
let club: string
const { owner } = accounts

beforeAll(async () => {
  database = await openCopy()
  club = await database.insert(`insert into clans (name, owner_id) values ('Клуб', $1)`, [owner])
})
afterAll(() => database.close())

/**
 * The sums and levels expected below rest on these values: an entry costs 1000, a re-entry 700 and
 * an add-on 500. Re-entries end with level 6, and the add-on belongs to level 7, which is the
 * break in `STRUCTURE`.
 */
const SETTINGS = {
  participation_fee: 1000,
  starting_chips: 10_000,
  tournament_format: 'reentry-additional',
  reentry_fee: 700,
  reentry_chips: 5000,
  reentry_end_level: 6,
  additional_fee: 500,
  additional_chips: 8000,
  additional_start_level: 7,
  additional_level: 7,
  max_players: 0,
}
/**
 * Saved without a new format, this ends add-ons while re-entries go on.
 */
const NO_ADDON = {
  additional_fee: 0,
  additional_chips: 0,
  additional_start_level: null,
  additional_level: null,
}
const NO_REENTRY = { reentry_fee: 0, reentry_chips: 0, reentry_end_level: null }

/**
 * Without an id it creates an evening from `SETTINGS` and whatever `settings` overrides; with one
 * it sends just the given fields. `corrected` names the fields whose old value was a slip, so what
 * was already sold gets the new value too, while a plain change leaves it as it was. `more.seen`
 * holds the values that were shown to whoever saves, and `more.isUndo` takes a correction back.
 */
async function save(
  settings: object,
  id: string | null = null,
  corrected: string[] = [],
  levels?: object[],
  more: { seen?: object; isUndo?: boolean } = {},
) {
  const sent = id
    ? settings
    : { ...SETTINGS, name: 'Вечер', start_time: '2026-05-01', clan_id: club, ...settings }
  const call = 'select save_tournament($1, $2, $3, $4, null, $5, $6) as id'
  // An array in a template turns into text with commas, so two names give
  // `{participation_fee,starting_chips}` and none gives `{}`, both Postgres array literals.
  // Nothing is quoted, which is enough for plain column names.
  const values = [sent, levels ?? null, id, `{${corrected}}`, more.seen ?? null, more.isUndo ?? false]
  const [row] = await database.as<{ id: string }>(owner, call, values)
  return row?.id ?? ''
}

/** Players who are in play, or still expected. */
async function enter(id: string, names: string[], is_playing = true) {
  const people = names.map((name) => ({ name, is_playing }))
  await database.as(owner, 'select register_players($1, $2)', [id, people])
  // Entries come back in the order of `names`, so callers can take them apart by position.
  return Promise.all(names.map((name) => entryOf(id, name)))
}

/**
 * The tests reuse the same few names, so a name is looked up within one evening. The result is
 * undefined if nobody of that name is entered.
 */
async function entryOf(id: string, name: string) {
  const { rows } = await database.run<{ id: string; chips: number }>(
    `select entry.id, chips::int, sold_chips::int from tournament_registrations as entry join players on players.id = player_id
     where tournament_id = $1 and name = $2`,
    [id, name],
  )
  return rows[0]
}

/**
 * `changes` holds the new total, not the difference: a second re-entry is `{ reentries: 2 }`.
 * `gained` is the difference in chips, negative when something is given back.
 */
const buy = (
  id: string,
  entry: { id: string } | undefined,
  changes: object,
  gained: number,
  is_undo = false,
) =>
  database.as(owner, 'select change_entries($1, $2)', [
    id,
    [{ id: entry?.id, seen: {}, changes, gained, is_undo }],
  ])

async function moneyOf(id: string) {
  const sums =
    'select entry_money, reentry_money, addon_money, rps_pool from tournament_counts where tournament_id = $1'
  const [row] = await database.as<Record<string, string>>(owner, sums, [id])
  // The order of the columns in the select makes the order of the numbers: entries, re-entries,
  // add-ons, pool.
  return Object.values(row ?? {}).map(Number)
}

it('leaves what was sold its price when that changes or nothing is sold any more, whatever is undone', async () => {
  const id = await save({ status: 'registration' })
  await database.as(owner, 'select start_tournament($1)', [id])
  const [anna, boris] = await enter(id, ['Анна', 'Борис'])
  await buy(id, anna, { reentries: 1 }, 5000)
  await buy(id, boris, { additional_sets: 1 }, 8000)
  // Two entries, one re-entry and one add-on make 3200, and a tenth of that is 320.
  expect(await moneyOf(id)).toEqual([2000, 700, 500, 320])

  await save({ participation_fee: 1500, reentry_fee: 900 }, id)
  await enter(id, ['Вера'])
  await buy(id, anna, { reentries: 2 }, 5000)
  // The third player pays 1500 on top of 2000, and the second re-entry costs 900 on top of 700.
  // Had the new prices reached back, entries would be 4500 and re-entries 1800.
  expect(await moneyOf(id)).toEqual([3500, 1600, 500, 560])

  await save({ tournament_format: 'freezeout', ...NO_REENTRY, ...NO_ADDON }, id)
  expect(await moneyOf(id)).toEqual([3500, 1600, 500, 560])

  // The last one that was bought goes back first, and comes back for what it had cost.
  await buy(id, anna, { reentries: 1 }, -5000)
  // The re-entry bought for 900 leaves and the one for 700 stays: 4700 in all, so the pool is 470.
  expect(await moneyOf(id)).toEqual([3500, 700, 500, 470])
  // The current re-entry price is 0 by now, so the 900 has to come from what was kept of the sale.
  await buy(id, anna, { reentries: 2 }, 5000, true)
  expect(await moneyOf(id)).toEqual([3500, 1600, 500, 560])

  // The fee changes while this entry is deleted. Returned, it must count with the 1000 once paid,
  // not with 2000.
  await database.as(owner, 'delete from tournament_registrations where id = $1', [anna?.id])
  await save({ participation_fee: 2000 }, id)
  await database.as(owner, 'select return_entries($1, $2)', [id, `{${anna?.id}}`])
  expect(await moneyOf(id)).toEqual([3500, 1600, 500, 560])
})

it('corrects what was sold by a slip, chips in play with it', async () => {
  const id = await save({ status: 'registration', participation_fee: 100, starting_chips: 1000 })
  await database.as(owner, 'select start_tournament($1)', [id])
  const [anna, boris] = await enter(id, ['Анна', 'Борис', 'Вера'])
  await buy(id, anna, { reentries: 1 }, 5000)
  await database.as(
    owner,
    'select eliminate_player($1, player_id) from tournament_registrations where id = $2',
    [id, boris?.id],
  )
  await save({ participation_fee: 1000, starting_chips: 10_000 }, id, ['participation_fee', 'starting_chips'])
  // Three entries at the corrected 1000 make 3000 instead of 300. The re-entry was not corrected
  // and stays at 700.
  expect(await moneyOf(id)).toEqual([3000, 700, 0, 370])
  const { rows } = await database.run(
    `select sum(chips)::int as chips, sum(sold_chips)::int as sold, count(earlier_terms)::int as listed
     from tournament_registrations where tournament_id = $1`,
    [id],
  )
  // Three stacks of 10,000 and a re-entry of 5000 make 35,000, though one player is already out.
  // `count` skips nulls, so 0 means that no entry has earlier terms stored.
  expect(rows).toEqual([{ chips: 35_000, sold: 35_000, listed: 0 }])
})

it('takes a correction back: everybody has paid again what he had, also who had paid as much before', async () => {
  // A fee of 1000 gives a stack of 10,000 and a bounty of 100. The keys serve below as the list of
  // corrected fields.
  const prices = (fee: number) => ({
    participation_fee: fee,
    starting_chips: 10 * fee,
    knockout_bounty: fee / 10,
  })
  const id = await save({ status: 'registration', tournament_format: 'knockout', ...prices(1000) })
  await database.as(owner, 'select start_tournament($1)', [id])
  // Money, stacks and bounties are read together, in a fixed order of rows, so that the states
  // before and after can be compared whole.
  const state = async () => {
    const { rows } = await database.run(
      `select chips::int, sold_chips::int, (select sum(bounty_rps)::int from knockouts where tournament_id = $1) as bounties
       from tournament_registrations where tournament_id = $1 order by created_at, id`,
      [id],
    )
    return [await moneyOf(id), rows]
  }
  await enter(id, ['Анна'])
  await save(prices(1500), id)
  const [boris] = await enter(id, ['Борис'])
  await database.as(
    owner,
    'select eliminate_player($1, player_id) from tournament_registrations where id = $2',
    [id, boris?.id],
  )
  // The three have now paid 1000, 1500 and 1000. The correction lifts all to 1500, and undoing it
  // must bring back two of them while the second keeps the 1500 paid before.
  await save(prices(1000), id)
  await enter(id, ['Вера'])
  const before = await state()
  const corrected = Object.keys(prices(0))
  await save(prices(1500), id, corrected)
  expect((await moneyOf(id))[0]).toBe(4500)
  await save(prices(1000), id, corrected, undefined, { seen: prices(1500), isUndo: true })
  expect(await state()).toEqual(before)
})

it('changes no setting that others have changed since it was shown', async () => {
  const id = await save({ status: 'registration' })
  const move = (hour: string, seen: string) =>
    save({ start_time: `2026-05-01T${hour}:00+03` }, id, [], undefined, {
      seen: { start_time: `2026-05-01T${seen}:00+03` },
    })
  await move('16:00', '00:00')
  // By now 16:00 is stored, which is neither what this save has seen nor what it asks for, so it
  // is refused.
  await expect(move('15:00', '00:00')).rejects.toMatchObject({ code: 'PT409' })
  // The first answer was lost, and he presses again.
  await move('16:00', '00:00')
  await save({ max_players: 40 }, id, [], undefined, { seen: { max_players: 0 } })
})

it('leaves a price that was asked on purpose when the next one was a slip, also to what a device tells late', async () => {
  const id = await save({ status: 'registration', participation_fee: 800 })
  await database.as(owner, 'select start_tournament($1)', [id])
  const [anna] = await enter(id, ['Анна'])
  // Both times are taken between the saves because they decide the price of a late sale: the
  // re-entry stands at 700 here, and at the mistaken 90 when `slip_at` is taken.
  const sold_at = new Date()
  await save({ participation_fee: 100, reentry_fee: 90 }, id)
  const slip_at = new Date()
  await enter(id, ['Борис'])
  await save({ participation_fee: 1000, reentry_fee: 900 }, id, ['participation_fee', 'reentry_fee'])
  // The first player keeps the 800 asked on purpose, and the second one's 100 is corrected to
  // 1000.
  expect(await moneyOf(id)).toEqual([1800, 0, 0, 180])
  // The later sale is sent first, so the price has to follow `made_at` and not the order of
  // arrival. The sale at `slip_at` costs the corrected 900, the one at `sold_at` still 700.
  for (const [index, made_at] of [slip_at, sold_at].entries())
    await database.as(owner, 'select change_entries($1, $2)', [
      id,
      [{ id: anna?.id, seen: {}, changes: { reentries: index + 1 }, gained: 5000, made_at }],
    ])
  expect(await moneyOf(id)).toEqual([1800, 900 + 700, 0, 340])
})

it('tells whoever has asked for an add-on that there is none any more', async () => {
  const id = await save({ status: 'registration' })
  await database.as(owner, 'select start_tournament($1)', [id])
  const [anna] = await enter(id, ['Анна'])
  await database.run(
    `update tournament_registrations set pending_reentry = true, pending_reentry_at = now(), pending_addon = true where id = $1`,
    [anna?.id],
  )
  const asked = `select pending_reentry, pending_addon, reentry_granted, addon_granted from tournament_registrations where id = $1`
  await save(NO_ADDON, id)
  // False in a granted column is a refusal, while null leaves the request for a re-entry waiting.
  // It is refused in turn once the format allows none.
  expect(Object.values((await database.as(owner, asked, [anna?.id]))[0] ?? {})).toEqual([
    true,
    false,
    null,
    false,
  ])
  await save({ tournament_format: 'freezeout', ...NO_REENTRY }, id)
  expect(Object.values((await database.as(owner, asked, [anna?.id]))[0] ?? {})).toEqual([
    false,
    false,
    false,
    false,
  ])
})

it('gives a new starting stack to whoever is still expected', async () => {
  const id = await save({ status: 'registration' })
  await enter(id, ['Анна', 'Борис'], false)
  await database.run('update tournament_registrations set chips = 7000 where id = $1', [
    (await entryOf(id, 'Борис'))?.id,
  ])
  await enter(id, ['Вера'])
  await save({ starting_chips: 20_000 }, id)
  const stacks = await Promise.all(['Анна', 'Борис', 'Вера'].map((name) => entryOf(id, name)))
  // The untouched stack follows the setting, the one set to 7000 stays, and whoever already plays
  // keeps the 10,000 received.
  expect(stacks.map((entry) => entry?.chips)).toEqual([20_000, 7000, 10_000])
})

/**
 * `was` is the number a level had before an edit, and it survives when `level` is numbered anew. A
 * big blind of 0 makes a break, here level 7.
 */
const STRUCTURE = [100, 200, 400, 600, 800, 1000, 0, 2000, 3000].map((big_blind, index) => ({
  level: index + 1,
  was: index + 1,
  small_blind: big_blind / 2,
  big_blind,
  duration: 1200,
  is_break: !big_blind,
}))
type Row = Partial<(typeof STRUCTURE)[number]>
const without = (...gone: number[]) => STRUCTURE.filter(({ level }) => !gone.includes(level))
/**
 * Without `was` a row counts as new, with no earlier level behind it.
 */
const EXTRA: Row = { big_blind: 500, duration: 600 }
/**
 * No row has `was`, so no number ties this structure to the old one. Its breaks are levels 3 and
 * 8.
 */
const TEMPLATE: Row[] = [50, 100, 0, 300, 500, 700, 950, 0, 1500, 2500, 4000].map((big_blind) => ({
  big_blind,
  duration: 900,
  is_break: !big_blind,
}))

it.each<
  [name: string, levels: Row[], reentryEnd: number, addonStart: number, addonEnd: number, current: number]
>([
  ['one more before', [...STRUCTURE.slice(0, 2), EXTRA, ...STRUCTURE.slice(2)], 7, 8, 8, 6],
  ['two fewer, and another edited', without(1, 3).map((row) => ({ ...row, duration: 900 })), 4, 5, 5, 3],
  ['the last one with re-entries is gone', without(6), 5, 6, 6, 5],
  ['the break comes earlier', [...STRUCTURE.slice(0, 5), STRUCTURE[6], STRUCTURE[5]] as Row[], 7, 6, 6, 5],
  ['the break is gone', without(7), 6, 7, 7, 5],
  ['another structure', TEMPLATE, 7, 8, 8, 6],
])('sells until the level that was said: %s', async (_, levels, ...expected) => {
  const id = await save({ status: 'registration' }, null, [], STRUCTURE)
  await database.as(owner, 'select start_tournament($1)', [id])
  await database.run('update tournaments set current_level = 5 where id = $1', [id])
  // Levels are numbered by position while `was` stays. With levels 1 and 3 gone, old level 6 is
  // sent as 4 and old level 7 as 5, so re-entries end at 4 and the add-on moves to 5.
  const sent = levels.map((row, index) => ({ ...row, level: index + 1 }))
  await database.as(owner, 'select replace_blind_levels($1, $2)', [id, sent])
  const [row] = await database.as(
    owner,
    `select reentry_end_level, additional_start_level, additional_level, current_level, registration_open
     from tournaments where id = $1`,
    [id],
  )
  // The last value is `registration_open`: in each case the current level is not past the last one
  // with re-entries.
  expect(Object.values(row ?? {})).toEqual([...expected, true])
})

it('opens registration again with a later last level, unless the director has closed it', async () => {
  const id = await save({ status: 'registration' }, null, [], STRUCTURE)
  await database.as(owner, 'select start_tournament($1)', [id])
  // Each change builds on the ones before, so the order of the checks below matters.
  const isOpenAfter = async (change: string) => {
    await database.run(`update tournaments set ${change} where id = $1`, [id])
    const [row] = await database.as(
      owner,
      'select registration_open as is_open from tournaments where id = $1',
      [id],
    )
    return row?.is_open
  }
  expect(await isOpenAfter('current_level = 7')).toBe(false)
  expect(await isOpenAfter('reentry_end_level = 8')).toBe(true)
  expect(await isOpenAfter('registration_open = false')).toBe(false)
  expect(await isOpenAfter('current_level = 9')).toBe(false)
  // Level 8 is again within the limit of 8, but registration was closed by hand and must stay so
  // until it is opened by hand.
  expect(await isOpenAfter('current_level = 8')).toBe(false)
  expect(await isOpenAfter('registration_open = true')).toBe(true)
})

it('copies how the pool is shared, and leaves past evenings the rate that they were counted with', async () => {
  const id = await save({ status: 'registration' })
  const table = [70, 30].map((percentage, index) => ({ place: index + 1, percentage }))
  const share = (tournament: string, places: object[]) =>
    database.as(owner, 'select replace_tournament_payouts($1, $2)', [tournament, places])
  await share(id, table)
  const copy = 'select save_tournament($1, p_copied_tournament_id => $2) as id'
  const settings = { ...SETTINGS, name: 'Копия', start_time: '2026-05-08', clan_id: club }
  const [copied] = await database.as<{ id: string }>(owner, copy, [settings, id])
  const shares =
    'select array_agg(percentage::int order by place) as shares from tournament_payouts where tournament_id = $1'
  expect(await database.as(owner, shares, [copied?.id])).toEqual([{ shares: [70, 30] }])

  await database.as(owner, 'select start_tournament($1)', [id])
  await enter(id, ['Анна', 'Борис'])
  await database.as(owner, 'select complete_tournament($1)', [id])
  // The version is computed from the tournament in the same statement that stores the results, so
  // it matches the state being counted.
  const count = () =>
    database.run(
      `select store_tournament_results(jsonb_build_array(jsonb_build_object('id', id, 'rated_version', md5(app.rated_tournament(tournaments)::text),
         'results', '[]'::jsonb))) from tournaments where id = $1`,
      [id],
    )
  // The rate is stored for the whole database, not for one evening. A test placed after this one
  // would no longer find a pool of a tenth.
  const setRate = (pool_coefficient: number) =>
    database.run(
      `insert into cms_settings (setting_key, category, setting_value) values ('rating_system_config', 'rating_system', $1)
       on conflict (setting_key) do update set setting_value = excluded.setting_value`,
      [JSON.stringify({ pool_coefficient })],
    )
  const poolOf = async () => (await moneyOf(id))[3]
  await count()
  await setRate(0.5)
  // Two entries make 2000, and the counted evening keeps its tenth although the rate is now 0.5.
  expect(await poolOf()).toBe(200)
  await share(id, [...table].reverse())
  const isDue = 'select is_recount_due from tournaments where id = $1'
  expect(await database.as(owner, isDue, [id])).toEqual([{ is_recount_due: true }])
  await count()
  expect(await database.as(owner, isDue, [id])).toEqual([{ is_recount_due: false }])
  // The second count takes the rate of that moment: half of 2000.
  expect(await poolOf()).toBe(1000)
})
