/*
 * Founds clubs and lets them get to know the same people in different ways, so that one person may
 * be met by several clubs through a name, an existing record, an invitation or an evening. Each
 * club carries a function that runs SQL as its head. The table of people gives every club a place
 * by its position, and the walk through it hands each entry to the matching way. Clubs are taken
 * in order, because some ways need a record that an earlier club has made.
 */
import type { Builder, Person } from '../intruders/builder.ts'
import { announce } from '../intruders/evenings.ts'

export interface Club {
  id: string
  head: Person
  /** On behalf of its head; the club is the first value. */
  direct(sql: string, ...values: unknown[]): Promise<{ id: string }[]>
}

export async function foundClub({ as, signUp }: Builder, name: string): Promise<Club> {
  // The random address keeps the heads of several clubs from sharing one account.
  const head = await signUp(`Глава «${name}»`, `${crypto.randomUUID()}@mail.ru`)
  const [made] = await as<{ id: string }>(head.account, 'select create_club($1) as id', [name])
  const id = String(made?.id)
  // The club's id is put in front, so a caller's own values start at $2.
  const direct: Club['direct'] = (sql, ...values) => as(head.account, sql, [id, ...values])
  await direct('update clans set is_public = true where id = $1')
  return { id, head, direct }
}

interface Meeting {
  club: Club
  name: string
  /** The player whom another club has noted under this name. */
  player_id: string
  /**
   * Further fields for the club's record, such as a phone or a rating. The ways that don't take
   * them drop them.
   */
  more: object
  builder: Builder
}

/** Answers the player, who is the club's own. */
async function add({ direct }: Club, person: object): Promise<string> {
  const [added] = await direct(`select add_club_player($1, $2) ->> 'player_id' as id`, person)
  return String(added?.id)
}

/** How a club comes to know somebody. */
const WAYS = {
  // Passes only the name, so the database isn't told of a record that another club has already
  // made.
  typed: ({ club, name, more }: Meeting) => add(club, { name, ...more }),
  // Passes the id of an existing record instead of a name.
  chosen: ({ club, player_id, more }: Meeting) => add(club, { player_id, ...more }),
  imported: ({ club, name, more }: Meeting) =>
    club.direct('select import_club_players($1, $2, gen_random_uuid())', [{ name, ...more }]),
  // The club first adds the person by name, then invites the player whom that call answered, not
  // the one in player_id.
  invited: async ({ club, name }: Meeting) =>
    club.direct(
      'insert into clan_invitations (clan_id, player_id) values ($1, $2)',
      await add(club, { name }),
    ),
  offeredRole: async ({ club, name }: Meeting) =>
    club.direct(
      `insert into club_staff (clan_id, player_id, role) values ($1, $2, 'vovivudu')`,
      await add(club, { name }),
    ),
  // The club never adds the person itself: its head registers an existing player for an evening.
  async entered({ club: { id, head }, player_id, builder }: Meeting) {
    const evening = await announce(builder, head.account, { clan_id: id, name: 'Открытый вечер' })
    await builder.as(head.account, 'select register_players($1, $2)', [evening, [{ player_id }]])
  },
}

/**
 * The way and its further fields, or null where the club at this position doesn't know the person.
 */
type Known = [keyof typeof WAYS, object?] | null

/** People without an account, and how each club has come to know them. */
const NOTED: [name: string, ...inClubs: Known[]][] = [
  ['Арсений', null, ['typed'], ['typed']],
  ['Богдан', null, ['typed'], ['chosen']],
  ['Варвара', null, ['typed', { phone: '+7 916 100-00-01' }], ['chosen', { email: 'varvara@mail.ru' }]],
  ['Глафира', null, ['typed'], ['chosen', { telegram: '@glafira' }]],
  ['Демьян', null, ['imported', { rating: 700, games: 12, wins: 2 }], ['imported', { rating: 300 }]],
  ['Ефросинья', null, ['typed', { phone: '+7 916 100-00-02' }], ['invited']],
  ['Захар', null, ['typed'], ['entered']],
  ['Игнат', null, ['typed', { email: 'ignat@mail.ru' }], ['offeredRole']],
  ['Капитолина', ['typed', { phone: '+7 916 100-00-03' }], ['chosen'], ['chosen', { telegram: '@kapa' }]],
  ['Лукьян', ['typed'], null, null, ['typed']],
  ['Макар', ['typed', { phone: '+7 916 100-00-04' }], null, null, ['chosen']],
  ['Наум', ['typed'], null, ['typed']],
  ['Олимпиада', ['typed'], ['typed'], ['typed'], ['typed'], ['typed']],
  ['Прохор', null, ['typed']],
]

/**
 * Needs a club for every position used in the table, which is five for the longest row.
 */
export async function notePeople(builder: Builder, clubs: Club[]) {
  for (const [name, ...inClubs] of NOTED)
    for (const [nth, known] of inClubs.entries()) {
      if (!known) continue
      const [way, more = {}] = known
      // Asked anew for each club, since the record may have come from the club before. For
      // «Богдан» the club at position 1 types the name, and the one at position 2 then chooses the
      // record found here. The first club to know somebody finds none, which does no harm, as its
      // way goes by the name.
      const { rows } = await builder.run<{ id: string }>(
        'select id from players where name = $1 order by created_at limit 1',
        [name],
      )
      const club = clubs[nth] as Club
      await WAYS[way]({ club, name, player_id: String(rows[0]?.id), more, builder })
    }
}
