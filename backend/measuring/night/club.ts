import type { Ask } from './asking.ts'
import { openDesk, SALES } from './desk.ts'
import type { Hall } from './hall.ts'
import { sitDown } from './online-table.ts'
import { openPhone, type Person } from './phone.ts'
import { openScreen } from './screen.ts'

const PHONES = 250
const DIRECTORS = 4
const TOURNAMENTS = 3
const ENTRIES = 250
const ENTERED_AT_ONCE = 50
const WALLS_EACH = 2
const TABLES = 4
const SEATS = 6
/** Of a tournament's phones, those whose owners come only for the breaks. */
const LATE = 10

export const EVENING = {
  ...SALES,
  status: 'registration',
  is_published: true,
  tournament_format: 'reentry-additional',
  participation_fee: 1000,
  reentry_fee: 1000,
  reentry_end_level: 20,
  additional_fee: 500,
  additional_level: 20,
  starting_chips: 10_000,
  max_players: 0,
}

export const times = <T>(count: number, make: (at: number) => T) =>
  Array.from({ length: count }, (_, at) => make(at))
export const LEVELS = times(20, (at) => ({ level: at + 1, big_blind: 200 * (at + 1), duration: 1200 }))

export async function signUp(hall: Hall, name: string): Promise<Person> {
  const { rows } = await hall.database.run<Omit<Person, 'token'>>(
    `with own as (insert into auth.users (email, email_confirmed_at) values ($1, now()) returning id),
       made as (insert into players (name, user_id) select $2, id from own returning id)
     select own.id as account, made.id as player from own, made`,
    [`${name.replace(' ', '.')}@night.local`, name],
  )
  const [person] = rows as [Omit<Person, 'token'>]
  return { ...person, token: await hall.sign(person.account) }
}

export const appoint = ({ database }: Hall, club: string, directors: Person[]) =>
  database.run(
    `insert into club_staff (clan_id, player_id, role, accepted_at)
     select $1, player, 'vovivudu', now() from unnest($2::uuid[]) as player`,
    [club, directors.map(({ player }) => player)],
  )

async function foundClub(hall: Hall, [head, ...directors]: Person[]) {
  const club = String(await hall.askAs(head?.token)('rpc/create_club', { p_name: 'Полночь' }))
  await hall.database.run('update clans set is_public = true')
  await appoint(hall, club, directors)
  return club
}

/** Some of the players have their phones out, the others are only entered by name. */
export async function holdTournament(ask: Ask, club: string, name: string, people: Person[], size = ENTRIES) {
  const settings = { ...EVENING, clan_id: club, name, start_time: new Date().toISOString() }
  const id = String(await ask('rpc/save_tournament', { p_settings: settings, p_levels: LEVELS }))
  const seated = people.slice(LATE).map(({ player }) => ({ player_id: player }))
  const entrants = [...seated, ...times(size - seated.length, (at) => ({ name: `Гость ${at}, ${name}` }))]
  for (let at = 0; at < size; at += ENTERED_AT_ONCE) {
    const p_people = entrants.slice(at, at + ENTERED_AT_ONCE).map((one) => ({ ...one, is_playing: true }))
    await ask('rpc/register_players', { p_tournament_id: id, p_people })
  }
  return id
}

export type Evening = Awaited<ReturnType<typeof openClub>>['evenings'][number]

/** A club whose tournaments have just begun, with all the screens that follow them. */
export async function openClub(hall: Hall) {
  const directors = await Promise.all(times(DIRECTORS, (at) => signUp(hall, `Директор ${at}`)))
  const people = await Promise.all(times(PHONES, (at) => signUp(hall, `Игрок ${at}`)))
  const club = await foundClub(hall, directors)
  const evenings = []
  for (let nth = 0; nth < TOURNAMENTS; nth++) {
    const isOwn = (_: Person, at: number) => at % TOURNAMENTS === nth
    const own = people.filter(isOwn)
    const staff = directors.filter(isOwn)
    const id = await holdTournament(hall.askAs(directors[0]?.token), club, `Турнир ${nth + 1}`, own)
    const phones = own.map((person) => openPhone(hall, person, club, id))
    const desks = staff.map(({ token }, at) => openDesk(hall, token, id, { nth: at, of: staff.length }))
    evenings.push({
      desks,
      late: phones.slice(0, LATE),
      seated: phones.slice(LATE),
      walls: times(WALLS_EACH, () => openScreen(hall, { tournament: id })),
    })
  }
  return { evenings, people }
}

/** Some of them also play online. The result lets them go. */
export async function openTables(hall: Hall, people: Person[]) {
  const { rows: tables } = await hall.database.run<{ id: string }>(
    `insert into poker_tables (name) select 'Стол ' || number from generate_series(1, $1::integer) as number returning id`,
    [TABLES],
  )
  const players = people.slice(0, TABLES * SEATS)
  await hall.database.run(
    `insert into diamond_transactions (player_id, amount, transaction_type)
     select player, 100000, 'bonus' from unnest($1::uuid[]) as player`,
    [players.map(({ player }) => player)],
  )
  const leave = await Promise.all(
    players.map((person, at) =>
      sitDown(hall, person, String(tables[at % TABLES]?.id), Math.floor(at / TABLES)),
    ),
  )
  return () => {
    for (const go of leave) go()
  }
}
