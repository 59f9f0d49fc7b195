/*
 * Checks when records that several clubs have noted under one name are taken for one person, and
 * that this person then appears once, with the same figures, in rankings, on pages and in the
 * administrators' list. Four clubs are founded once, the last of them hidden, and stay for all
 * tests. Records also stay in the database, so the tests keep apart by using a different name
 * each.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
const clubs: string[] = []
/**
 * Positions in the list of clubs, which beforeAll fills in this same order.
 */
const [FIRST, SECOND, THIRD, HIDDEN] = [0, 1, 2, 3]

beforeAll(async () => {
  kit = await startTestBackend()
  for (const name of ['Первый', 'Второй', 'Третий', 'Скрытый']) clubs.push(await kit.database.foundClub(name))
  await kit.database.run('update clans set is_public = id <> $1', [clubs[HIDDEN]])
})
afterAll(() => kit.close())

interface Noted {
  club: number
  phone?: string
  hasAccount?: boolean
}

/**
 * Writes the player and his membership, so that the record belongs to the club as a real one
 * would. Without an account the user id must be null and not false, hence the fallback.
 */
async function note(name: string, { club, phone, hasAccount }: Noted) {
  const { insert, run } = kit.database
  const account = hasAccount && (await insert('insert into auth.users (email) values ($1)', [`${name}@x.ru`]))
  const id = await insert('insert into players (name, phone, user_id, clan_id) values ($1, $2, $3, $4)', [
    name,
    phone,
    account || null,
    clubs[club],
  ])
  await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [clubs[club], id])
  return id
}

/** Whom clubs have noted by one name, in this order, and who of them is the same person: equal letters. */
const NAMES: [about: string, people: string, ...noted: Noted[]][] = [
  [
    'records of several clubs',
    'aaa',
    { club: FIRST },
    { club: SECOND },
    { club: THIRD, phone: '79160000001' },
  ],
  [
    'all but an account',
    'abaa',
    { club: FIRST },
    { club: FIRST, hasAccount: true },
    { club: SECOND },
    { club: THIRD },
  ],
  ['all but two of one club', 'aabc', { club: FIRST }, { club: SECOND }, { club: THIRD }, { club: THIRD }],
  [
    'two of one club by their numbers',
    'abba',
    { club: FIRST, phone: '79160000001' },
    { club: FIRST, phone: '79160000002' },
    { club: SECOND, phone: '8 916 000-00-02' },
    { club: THIRD },
  ],
  ['nobody of a hidden club', 'aba', { club: FIRST }, { club: HIDDEN }, { club: SECOND }],
]

// The case's description serves as the players' name, so records of different cases cannot be
// mixed up, even where phone numbers repeat.
it.each(NAMES)('takes for one person: %s', async (about, people, ...noted) => {
  const ids: string[] = []
  for (const one of noted) ids.push(await note(about, one))
  const found = ids.map(async (id) => {
    const { rows } = await kit.database.run('select app.records_of_person($1) as id', [id])
    // Stands for a group by the letter of its earliest record. In abba the third record finds the
    // second and itself, whose least index is 1, hence b. A record that is not of this case has
    // index -1 and gives no letter, which makes the comparison fail.
    return people[Math.min(...rows.map((row) => ids.indexOf(String(row.id))))]
  })
  expect((await Promise.all(found)).join('')).toBe(people)
})

// A name noted by sixty clubs says too little, so that record finds itself alone. The rare name is
// noted by two clubs and forty times by a third: the two still belong together, and the forty
// neither join them nor make the name count as common.
it('leaves a name to itself that dozens of clubs have noted, but not since one club has noted it dozens of times', async () => {
  const several = await kit.database.run<{ id: string }>(
    `insert into clans (name, is_public) select 'Клуб ' || nth, true from generate_series(1, 60) as nth returning id`,
  )
  // Makes one record for every entry of the list, so the same club given forty times gets forty.
  const noteAll = (name: string, places: (string | undefined)[]) =>
    kit.database.run<{ id: string }>(
      'insert into players (name, clan_id) select $1, club from unnest($2::uuid[]) as club returning id',
      [name, places],
    )
  const countRecords = async (id?: string) =>
    (await kit.database.run('select app.records_of_person($1)', [id])).rows.length
  const common = await noteAll(
    'Александр',
    several.rows.map(({ id }) => id),
  )
  const known = await noteAll('Редкое имя', [clubs[FIRST], clubs[SECOND]])
  await noteAll('Редкое имя', Array(40).fill(clubs[THIRD]))
  expect([await countRecords(common.rows[0]?.id), await countRecords(known.rows[0]?.id)]).toEqual([1, 2])
})

// The first record has won 100 in one club, the second 200 in another. Together that is 100 + 300
// = 400 after two games, and both pages must tell it.
it('shows him once in all rankings, with the figures of his page, whatever others note later', async () => {
  const { clients, database } = kit
  const name = 'Чемпион'
  const play = async (player: string, club: number, elo_change: number) => {
    await database.run(
      'insert into game_results (clan_id, player_id, position, elo_change) values ($1, $2, 1, $3)',
      [clubs[club], player, elo_change],
    )
    await database.run('select app.recount_everywhere($1, array[$2::uuid])', [clubs[club], player])
  }
  const records = [await note(name, { club: FIRST }), await note(name, { club: SECOND })]
  // The index serves as the club too, which works because the records were noted in the first and
  // the second club.
  for (const [index, id] of records.entries()) await play(id, index, 100 * (index + 1))

  // Reads three rankings by name and the page of each record, so that one comparison shows whether
  // they all agree.
  const read = async () => {
    const sought = { p_sought: name }
    const [form, earned, portal] = await Promise.all([
      clients.visitor.rpc('get_cross_rating', sought),
      clients.visitor.rpc('get_leaderboard', { ...sought, p_since: '2000-01-01' }),
      clients.visitor.rpc('get_leaderboard', { ...sought, p_public_only: true }),
    ])
    const pages = records.map(async (p_player_id) => {
      const asked = { p_player_id }
      const [person, summary, results, places, overall] = await Promise.all([
        clients.visitor.rpc('get_person', asked).single(),
        clients.visitor.rpc('get_player_summary', asked).single(),
        clients.visitor.rpc('get_player_results', asked),
        clients.visitor.rpc('get_person_clubs', asked),
        clients.visitor.rpc('get_cross_rating', asked).single(),
      ])
      return [
        person.data?.elo_rating,
        person.data?.games_played,
        summary.data?.total_change,
        results.data?.map(({ overall_after }) => overall_after),
        places.data?.length,
        overall.data?.rating,
      ]
    })
    return {
      form: form.data?.map(({ rating, clubs, games_played }) => [rating, (clubs as []).length, games_played]),
      earned: earned.data?.map(({ elo_rating, games_played, change }) => [elo_rating, games_played, change]),
      portal: portal.data?.map(({ elo_rating }) => elo_rating),
      pages: await Promise.all(pages),
    }
  }
  // The ranking since 2000 covers both games, hence a change of 300. A page lists results from the
  // newest, so the rating after them reads 400 and then 200.
  const champion = {
    form: [[400, 2, 2]],
    earned: [[400, 2, 300]],
    portal: [400],
    pages: Array(2).fill([400, 2, 300, [400, 200], 2, 400]),
  }
  expect(await read()).toEqual(champion)

  // Figures are shared between the records, but pictures are not: each page shows its own, and a
  // record without one does not borrow the other's.
  await database.run(`update players set avatar_url = name || clan_id where id = any ($1)`, [records])
  const pictureOf = async (id?: string) =>
    (await clients.visitor.rpc('get_person', { p_player_id: String(id) }).single()).data?.avatar_url
  expect([await pictureOf(records[0]), await pictureOf(records[1])]).toEqual([
    name + clubs[FIRST],
    name + clubs[SECOND],
  ])
  await database.run('update players set avatar_url = null where id = $1', [records[0]])
  expect(await pictureOf(records[0])).toBeNull()

  // Two of the same name in a third club cannot be told apart, so neither may change the
  // champion's pages. The rankings are compared again once both are deleted.
  const invented = [await note(name, { club: THIRD }), await note(name, { club: THIRD })]
  expect((await read()).pages).toEqual(champion.pages)
  await database.run('delete from players where id = any ($1)', [invented])
  expect(await read()).toEqual(champion)
  await database.run(`update players set name = 'Другой' where id = $1`, [records[1]])
  // Under another name the second record is somebody else, which leaves the first with 100 + 100
  // in one club.
  expect((await read()).form).toEqual([[200, 1, 1]])
})

// Setting a rating through one record sets it for the person. The first call goes from 100 to 900,
// a change of 800, and the same call for the second record finds 900 already there and changes 0.
// The next round goes down by 600 in the same way.
it('lists him once for the platform’s administrators, with the rating that his page tells', async () => {
  const { clients } = kit
  const name = 'Дважды записанный'
  const records = [await note(name, { club: FIRST }), await note(name, { club: SECOND })]
  for (const [p_new_rating, change] of [
    [900, 800],
    [300, -600],
  ] as const)
    for (const [nth, p_player_id] of records.entries()) {
      const { data } = await clients.admin.rpc('update_player_rating_safe', { p_player_id, p_new_rating })
      expect(data).toMatchObject({ change: nth ? 0 : change })
    }
  const ranked = { p_player_id: records[1] ?? '', p_rank: 'legend' }
  expect((await clients.admin.rpc('assign_player_rank_safe', ranked)).data).toMatchObject({
    player_name: name,
  })
  // The rank was given through the second record, yet the list has one row, under the id of the
  // first, carrying both rank and rating.
  const { data: listed } = await clients.admin.rpc('get_rated_people').eq('name', name)
  expect(listed).toMatchObject([{ id: records[0], elo_rating: 300, manual_rank: 'legend' }])
  const { data: page } = await clients.visitor.rpc('get_person', { p_player_id: records[1] ?? '' }).single()
  expect(page).toMatchObject({ elo_rating: 300 })
  // The owner of a club gets an empty list here.
  expect((await clients.owner.rpc('get_rated_people')).data).toEqual([])
})
