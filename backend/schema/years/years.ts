/*
 * Fills a test database with the traces of years by playing one scenario from start to end. Five
 * clubs are founded and each plays an evening, whose results are calculated in TypeScript and
 * handed back to the database; the later steps correct, join, remove and hide what the earlier
 * ones wrote. The helpers find their players by querying the club's rows, so a step depends on the
 * rows that stand there when its turn comes. They share no variables but the builder and the ids
 * in each club, and every step is awaited before the next.
 */
import { type RatedTournament, rateTournament } from '../../../src/tournament/results/points.ts'
import { accounts, type TestDatabase } from '../../server/testing-database.ts'
import { type Builder, createBuilder } from '../intruders/builder.ts'
import { announce } from '../intruders/evenings.ts'
import { buildWorld } from '../intruders/world.ts'
import { type Club, foundClub, notePeople } from './clubs.ts'
import { playOnlineEvening } from './online-evening.ts'
import { leaveTraces } from './traces.ts'

/** The first and the fourth hide later, the last one closes. */
const CLUBS = ['Тайник', 'Бастион', 'Гавань', 'Погреб', 'Закрытый клуб']

/** What years leave in a database, a few of everything, through the procedures and as the accounts that leave it there. */
export async function liveYears(database: TestDatabase) {
  await buildWorld(database)
  const builder = createBuilder(database)
  const clubs: Club[] = []
  // One at a time, so that the clubs are founded in the order of their names; they are told apart
  // by position below.
  for (const name of CLUBS) clubs.push(await foundClub(builder, name))
  await notePeople(builder, clubs)
  for (const club of clubs) await playPastEvening(builder, club)
  // By position in the list of names: hidden is the first, cellar the fourth, closed the fifth.
  // The cast tells the compiler that there are five, which an array type doesn't; whoever changes
  // the list must change this line too.
  const [hidden, first, second, cellar, closed] = clubs as [Club, Club, Club, Club, Club]
  // Deleted after its evening has been played and stored, so that the database also holds what a
  // closed club leaves. No later step may be given this club. The club's own id goes in as $1, and
  // a call names just the values from $2 on.
  await closed.direct('delete from clans where id = $1')
  for (const club of [first, second, hidden]) await correct(builder, club)
  await signUpLate(builder, first)
  await meet(builder, [first, second])
  for (const club of [first, second, hidden, cellar]) await playNow(builder, club)
  await playOnlineEvening(builder)
  await builder.serve('select find_former_files()')
  await leaveTraces(builder, [first, second, hidden])
  await builder.serve('select settle_rankings()')
  await builder.run('select get_cross_rating_overview()')
  // Nothing but is_public changes, after both clubs have played all their evenings, so their
  // earlier rows stay behind a club that is now hidden.
  for (const { direct } of [hidden, cellar]) await direct('update clans set is_public = false where id = $1')
}

/** Everybody whom the club knows sits down. */
async function sitDown({ run, as }: Builder, head: string, evening: string, club: string) {
  // False sorts before true, so players without an account come first and those with one after
  // them, by name within each group. Callers hand out parts by position in this order.
  const { rows } = await run<{ player_id: string }>(
    `select player_id from clan_members join players on players.id = player_id
     where clan_members.clan_id = $1 order by user_id is not null, name`,
    [club],
  )
  await as(head, 'select register_players($1, $2)', [
    evening,
    rows.map((one) => ({ ...one, is_playing: true })),
  ])
  // The numbers run on through the whole list and aren't split by table: the twelfth player gets
  // seat_number 12.
  const seats = rows.map((one, at) => ({ ...one, seat_number: at + 1 }))
  await as(head, 'select assign_tournament_seats($1, $2, 9)', [evening, seats])
  await as(head, 'select start_tournament($1)', [evening])
  return rows.map(({ player_id }) => player_id)
}

/**
 * Plays an evening to its end and has it rated. The first player of the list knocks out the others
 * in turn: of A, B and C, A puts out B, then C, and is left over.
 */
async function playPastEvening(builder: Builder, { id, head: { account } }: Club) {
  const { as, serve } = builder
  const evening = await announce(builder, account, { clan_id: id, name: 'Прошлый вечер', max_players: 30 })
  const [winner, ...others] = await sitDown(builder, account, evening, id)
  // One after another, because the order of these calls is the order in which the players leave.
  for (const player of others)
    await as(account, 'select eliminate_player($1, $2, $3)', [evening, player, winner])
  const ended = await as<{ rated: RatedTournament }>(
    account,
    'select id, rated_version, rated from read_rated_tournaments(array[$1::uuid])',
    [evening],
  )
  // Only the raw data is replaced by the results counted from it; id and rated_version go back as
  // they were read, so each result still belongs to its tournament.
  const counted = ended.map(({ rated, ...one }) => ({ ...one, results: rateTournament(rated) }))
  await serve('select store_tournament_results($1, true, true)', JSON.stringify(counted))
}

/** Of three whom it has noted one gets a rating, one another place, and one is taken out of the club. */
async function correct({ run, as }: Builder, { id, direct, head }: Club) {
  // The last place comes first, so these are the three worst placed among players without an
  // account. If they hold places 12, 11 and 10, the twelfth is rated, the eleventh corrected and
  // the tenth removed.
  const { rows } = await run<{ id: string; player_id: string }>(
    `select result.id, player_id from game_results as result join players on players.id = player_id
     where result.clan_id = $1 and user_id is null order by position desc`,
    [id],
  )
  const [rated, placed, removed] = rows
  await direct(`select set_club_rating($1, $2, 900, 7, 2, 3, 'Играл до нас')`, rated?.player_id)
  // The select feeds the stored row into the procedure: the place goes in as it stands and 50 is
  // added to the stored change, so 12 becomes 62.
  await as(
    head.account,
    'select correct_game_result(id, position, elo_change + 50) from game_results where id = $1',
    [placed?.id],
  )
  await direct('select remove_club_player($1, $2)', removed?.player_id)
  await as(accounts.admin, `select update_player_rating_safe($1, 1500, 'Чемпион')`, [rated?.player_id])
  await as(accounts.admin, `select assign_player_rank_safe($1, 'legend')`, [placed?.player_id])
}

/** Whom clubs had noted has an account now; somebody else had two, which he joined; a third one's is gone. */
async function signUpLate({ run, as, add, signUp, transaction }: Builder, { id, direct }: Club) {
  await signUp('Игнат', 'ignat@mail.ru')

  const own = await signUp('Римма', 'rimma@mail.ru')
  const other = await signUp('Римма из Telegram', 'telegram_77@accounts.tavrello.invalid')
  await as(other.account, 'select join_club($1)', [id])
  await direct('select add_club_player($1, $2)', { player_id: other.player, email: 'rimma@mail.ru' })
  // The claims name a session beside the account, so its row has to be inserted first. Each call
  // makes a session of its own.
  async function ask(sub: string, sql: string, values: unknown[] = []) {
    const session_id = await add('auth.sessions', { user_id: sub })
    const caller = { role: 'authenticated', claims: { sub, session_id } } as const
    return (await transaction((call) => call<{ code: string }>(sql, values), caller)).rows
  }
  // The code comes out of the first account's call and is handed in by the second, so the two
  // can't change places.
  const [begun] = await ask(own.account, 'select begin_joining() as code')
  await ask(other.account, 'select join_accounts($1)', [begun?.code])

  const left = await signUp('Степан', 'stepan@mail.ru')
  // Joining comes before the deletion, so that the account which disappears is that of a club's
  // member.
  await as(left.account, 'select join_club($1)', [id])
  await run('delete from auth.users where id = $1', [left.account])
}

/** Clubs' heads meet in a family whose head has no account, and in a cup of the platform's own. */
async function meet(builder: Builder, clubs: Club[]) {
  const { as, add } = builder
  // The head without an account must stand first: index 0 becomes the don below and the others
  // soldiers, which for two clubs makes one don and two soldiers.
  const people = [await add('players', { name: 'Яков' }), ...clubs.map(({ head }) => head.player)]
  const clan_id = await add('clans', { name: 'Семья без клуба', don_player_id: people[0] })
  for (const [nth, player_id] of people.entries())
    await add('clan_members', { clan_id, player_id, hierarchy_role: nth ? 'soldier' : 'don' })
  const cup = await announce(builder, accounts.admin, { name: 'Кубок города' })
  const entered = people.map((player_id) => ({ player_id, is_playing: true }))
  await as(accounts.admin, 'select register_players($1, $2)', [cup, entered])
  // Started without assigned seats, unlike the clubs' evenings, and left running.
  await as(accounts.admin, 'select start_tournament($1)', [cup])
}

/** Somebody is out, somebody is hunted, somebody was removed, whoever comes now pays more, and somebody waits for a place next time. */
async function playNow(builder: Builder, { id, head }: Club) {
  const { as, add } = builder
  const evening = await announce(builder, head.account, { clan_id: id, name: 'Идёт сейчас', max_players: 30 })
  const [knocker, knocked, wanted, removed] = await sitDown(builder, head.account, evening, id)
  await as(head.account, 'select eliminate_player($1, $2, $3, p_key => gen_random_uuid())', [
    evening,
    knocked,
    knocker,
  ])
  await add('tournament_bounty_targets', { tournament_id: evening, player_id: wanted, bounty_rps: 40 })
  // Only the evening and the player are known here, so the statement looks up the id of the entry
  // itself.
  await as(
    head.account,
    'select remove_entries(tournament_id, array[id]) from tournament_registrations where (tournament_id, player_id) = ($1, $2)',
    [evening, removed],
  )
  // Changed after everybody has been registered, so those entries date from before the fee of
  // 1500.
  await as(head.account, 'select save_tournament($1, p_tournament_id => $2)', [
    { participation_fee: 1500 },
    evening,
  ])
  // There is one place: the first player takes it, and the other is put into the queue by a direct
  // insert.
  const next = await announce(builder, head.account, { clan_id: id, name: 'Мест нет', max_players: 1 })
  await as(head.account, 'select register_players($1, $2)', [next, [{ player_id: knocker }]])
  await add('tournament_queue', { tournament_id: next, player_id: wanted })
}
