/*
 * Checks that records stored as one JSON text survive several people changing them at once. Each
 * entry of `RECORDS` names a database function, the account that may call it, the place where the
 * text lies, and the changes with the outcome expected. One test runs through the entries, and a
 * second looks at how defaults fill up the rating settings. They share a database, so the second
 * has to delete the record that the first leaves.
 */
import { afterAll, expect, it } from 'vitest'
import { accounts, openCopy } from '../../server/testing-database.ts'

const database = await openCopy()
const club = await database.foundClub()
afterAll(() => database.close())
const { owner, admin, player: stranger } = accounts

/** Each change comes from somebody who hasn't seen the others. */
const RECORDS = {
  'rating settings': {
    call: `change_shared_setting('rating_system_config', $1)`,
    who: admin,
    place: { table: 'cms_settings', column: 'setting_value', where: `setting_key = 'rating_system_config'` },
    from: { min_rating: 100, max_rating: 5000 },
    changes: [{ min_rating: 200 }, { max_rating: 9000 }, { base_points: 5 }],
    to: { min_rating: 200, max_rating: 9000, base_points: 5 },
  },
  'seats of the drawn table': {
    call: `change_shared_setting('poker_table_calibration', $1)`,
    who: admin,
    place: {
      table: 'cms_settings',
      column: 'setting_value',
      where: `setting_key = 'poker_table_calibration'`,
    },
    from: { positions: { desktop: { 2: [{ x: 1 }], 3: [{ x: 1 }], 4: [{ x: 1 }] }, telegram: {} } },
    changes: [
      { positions: { desktop: { 2: [{ x: 2 }] } } },
      { positions: { desktop: { 3: null }, telegram: { 2: [{ x: 3 }] } } },
      { betOffsets: { desktop: {} } },
    ],
    to: {
      positions: { desktop: { 2: [{ x: 2 }], 4: [{ x: 1 }] }, telegram: { 2: [{ x: 3 }] } },
      betOffsets: { desktop: {} },
    },
  },
  'sections of a club’s site': {
    call: `change_club_look('${club}', jsonb_build_object('desktop_nav_labels', $1::jsonb, 'desktop_hero_title', '{'))`,
    who: owner,
    place: { table: 'club_content', column: 'content_value', where: `content_key = 'desktop_nav_labels'` },
    from: { home: 'Дом' },
    changes: [{ home: 'Клуб' }, { rating: 'Лига' }, { profile: '' }],
    to: { home: 'Клуб', rating: 'Лига', profile: '' },
  },
}

// Changes are merged by key at each depth. In the drawn table, seats for 2 are replaced, those for
// 3 go because null removes a key, and those for 4 stay. Lists are replaced whole, and an empty
// text is a value like others, as `profile` shows.
it.each(Object.entries(RECORDS))('%s keep what several people change at once', async (_, record) => {
  const { call, who, place, from, changes, to } = record
  const { table, column, where } = place
  const change = (account: string, sent: object) =>
    database.as(account, `select ${call}`, [JSON.stringify(sent)])
  const read = async () => {
    const { rows } = await database.run<{ stored: string }>(
      `select ${column} as stored from ${table} where ${where}`,
    )
    // A missing row gives an empty text, which `JSON.parse` refuses, so the test fails instead of
    // comparing nothing.
    return JSON.parse(rows[0]?.stored ?? '')
  }
  await change(who, from)
  // The changes are sent without waiting for one another. They touch different keys, so the
  // outcome is the same in whatever order they arrive.
  await Promise.all(changes.map((sent) => change(who, sent)))
  expect(await read()).toEqual(to)
  await expect(change(stranger, from)).rejects.toMatchObject({ code: '42501' })

  // Typed by hand, it may be no record at all.
  await database.run(`update ${table} set ${column} = '{' where ${where}`)
  await change(who, from)
  // A text that can't be read is replaced by the change alone; nothing of the earlier merge
  // returns.
  expect(await read()).toEqual(from)
})

it('stores the settings whole, though only one was changed', async () => {
  // The third argument holds the defaults, which fill in what neither the stored record nor the
  // change has.
  const save = (changes: object) =>
    database.as(admin, `select change_shared_setting('rating_system_config', $1, $2)`, [
      JSON.stringify(changes),
      JSON.stringify({ base_points: 0, min_rating: 100, weights: { first: 1, second: 1 } }),
    ])
  const read = async () => {
    const { rows } = await database.run<{ setting_value: string }>(
      `select setting_value from cms_settings where setting_key = 'rating_system_config'`,
    )
    return JSON.parse(rows[0]?.setting_value ?? '')
  }
  await database.run(`delete from cms_settings where setting_key = 'rating_system_config'`)
  await save({ base_points: 5 })
  expect(await read()).toEqual({ base_points: 5, min_rating: 100, weights: { first: 1, second: 1 } })

  // Whatever somebody else has stored is kept as it is.
  await database.run(
    `update cms_settings set setting_value = '{"weights": {"first": 2}, "own": "text"}' where setting_key = 'rating_system_config'`,
  )
  await save({ base_points: 7 })
  // Defaults work on the outermost keys only: `min_rating` is added, but `weights` exists already
  // and does not get `second`.
  expect(await read()).toEqual({ base_points: 7, min_rating: 100, weights: { first: 2 }, own: 'text' })
})
