import { randomUUID } from 'node:crypto'
import { matchRoster, readRoster, toSought, toStored } from '../../../src/club-admin/players/roster-import.ts'
import { buildAdminPushMessage, findHeadPage } from '../../../src/core/notifications/admin-push-texts.ts'
import type { KnownPlayer } from '../../../src/player/search/recognition.ts'
import { accounts, players } from '../../server/testing-database.ts'
import type { Ask } from '../night/asking.ts'
import { appoint, EVENING, LEVELS, signUp, times } from '../night/club.ts'
import type { Hall } from '../night/hall.ts'
import type { Deeds } from './deeds.ts'

export const SUBDOMAIN = 'festival-na-neve'
export const BOT_TOKEN = '7000000001:festival'
const DIRECTORS = 3
const SOUGHT_AT_ONCE = 1000
const STORED_AT_ONCE = 100
const READ_AT_ONCE = 1000

export type Club = Awaited<ReturnType<typeof foundClub>>

/** A club as it is on its first day: hidden, with an address, a bot, and directors beside its owner. */
export async function foundClub(hall: Hall) {
  const owner = await hall.sign(accounts.owner)
  const ask = hall.askAs(owner)
  const id = String(await ask('rpc/create_club', { p_name: 'Фестиваль на Неве' }))
  await ask('rpc/set_club_address', { p_clan_id: id, p_subdomain: SUBDOMAIN })
  const bot = { telegram_bot_token: BOT_TOKEN, telegram_channel_id: '', mini_app_url: '' }
  await ask('/functions/v1/save-club-telegram', { clan_id: id, ...bot })
  const directors = await Promise.all(times(DIRECTORS, (at) => signUp(hall, `Директор ${at}`)))
  await appoint(hall, id, directors)
  return { id, ask, head: players.owner, staff: [owner, ...directors.map(({ token }) => token)] }
}

/** The lines of a spreadsheet. Two of three people have a phone number there, and some an address. */
const listPeople = (count: number) => [
  { line: 1, cells: ['Покерный ник', 'Телефон', 'Email', 'Турниры', 'Рейтинг'] },
  ...times(count, (at) => {
    const phone = at % 3 ? `+7916${String(1_000_000 + at)}` : ''
    const email = at % 4 ? '' : `member${at}@festival.example`
    return { line: at + 2, cells: [`Участник ${at + 1}`, phone, email, `${at % 50}`, `${100 + (at % 900)}`] }
  }),
]

/** Looks at a spreadsheet again and again before it is stored. The result is how many players it has brought. */
export async function importPlayers({ id, ask }: Club, { time }: Deeds, size: number, looks: number) {
  const roster = readRoster(listPeople(size))?.rows ?? []
  async function look() {
    const found: KnownPlayer[][] = []
    for (let at = 0; at < roster.length; at += SOUGHT_AT_ONCE) {
      const p_people = roster.slice(at, at + SOUGHT_AT_ONCE).map(toSought)
      found.push(...((await ask<KnownPlayer[][]>('rpc/find_players', { p_clan_id: id, p_people })) ?? []))
    }
    return matchRoster(roster, found)
  }
  let rows = roster
  for (let nth = 0; nth < looks; nth++) rows = await time('looks at the spreadsheet', look)
  const p_import = randomUUID()
  let imported = 0
  for (let at = 0; at < rows.length; at += STORED_AT_ONCE) {
    const p_people = rows.slice(at, at + STORED_AT_ONCE).map(toStored)
    const fates = await time('imports a hundred of it', () =>
      ask<{ outcome: string }[]>('rpc/import_club_players', { p_clan_id: id, p_people, p_import }),
    )
    imported += fates?.filter(({ outcome }) => outcome === 'imported').length ?? 0
  }
  return imported
}

/** Tells the head of a club, as the pages of his players and his panel do. */
export const tellHead = (
  ask: Ask,
  { id, head }: Pick<Club, 'id' | 'head'>,
  message: Parameters<typeof buildAdminPushMessage>[0],
) =>
  ask('/functions/v1/send-push-notification', {
    clubId: id,
    ...buildAdminPushMessage(message),
    playerIds: [head],
    data: { event: message.event, tournamentId: message.tournamentId, url: findHeadPage(id, message) },
  })

async function readMembers({ id, ask }: Club) {
  const members: string[] = []
  for (;;) {
    const asked = `clan_members?select=player_id&clan_id=eq.${id}&status=eq.active&shares_contacts=eq.true&order=player_id`
    const some = await ask<{ player_id: string }[]>(`${asked}&limit=${READ_AT_ONCE}&offset=${members.length}`)
    members.push(...(some ?? []).map(({ player_id }) => player_id))
    if (!some || some.length < READ_AT_ONCE) return members
  }
}

export interface Announced {
  id: string
  name: string
  /** How many were to be told of it: all but who has shown it. */
  told: number
}

/** Makes a tournament and shows it. The server tells all members by itself. */
export async function announce(club: Club, { time }: Deeds, name: string): Promise<Announced> {
  const { id: clubId, ask } = club
  const start = new Date(Date.now() + 3_600_000).toISOString()
  const settings = { ...EVENING, clan_id: clubId, name, start_time: start, is_published: false }
  const p_settings = { ...settings, status: 'scheduled' }
  const id = String(await ask('rpc/save_tournament', { p_settings, p_levels: LEVELS }))
  const members = await readMembers(club)
  return time('announces a tournament', async () => {
    await ask(`tournaments?id=eq.${id}`, { is_published: true, status: 'registration' }, 'PATCH')
    return { id, name, told: members.length - 1 }
  })
}
