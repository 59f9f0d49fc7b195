import { readAllRows } from '../../../src/core/backend/all-rows.ts'
import {
  type AdminPushMessage,
  buildAdminPushMessage,
  findHeadPage,
} from '../../../src/core/notifications/admin-push-texts.ts'
import {
  type ClubPushEvent,
  type ClubWords,
  DEFAULT_PUSH_TEMPLATES,
  fillTemplate,
  findPushPage,
  templateOf,
} from '../../../src/core/notifications/club-push-texts.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'
import { type Parcel, readWords } from './push-people.ts'
import { hasLeft } from './quotas.ts'
import { hasPushKeys } from './web-push.ts'

/**
 * How often somebody, or a club, may have others' phones ring in a day, where a hundred people count as one: each elimination of
 * a festival tells its head, and each of its tournaments thousands of members.
 */
const PUSHES = { most: 10_000 }
/** Without keys to sign them, messages are kept here, and count as any text that somebody stores. */
const TEXT = { most: 20_000_000, together: 10 }

export const mayPush = async (whose: Parameters<typeof hasLeft>[0], people: number, messages: object) =>
  (await hasLeft(whose, 'pushes', PUSHES, Math.ceil(people / 100))) &&
  (hasPushKeys() || (await hasLeft(whose, 'text', TEXT, Buffer.byteLength(JSON.stringify(messages)))))

/** Whether a club wants something told, by the name of the event. What has no switch, such as its own words, always is. */
export const isWantedBy = (switches: Record<string, unknown> | null, event = '') => {
  const all = Object.hasOwn(DEFAULT_PUSH_TEMPLATES, event) ? 'tells_players' : 'tells_head'
  return !switches || !Object.hasOwn(switches, event) || Boolean(switches[all] && switches[event])
}

export async function readSwitches(clubId: string | undefined): Promise<(event?: string) => boolean> {
  const stored = clubId
    ? await unwrap(serviceClient().from('club_pushes').select().eq('clan_id', clubId).maybeSingle())
    : null
  return (event) => isWantedBy(stored, event)
}

interface TellingClub {
  id: string
  don_player_id: string | null
  /** Its switches and words, as far as they are needed. */
  chosen: (Record<string, unknown> & ClubWords) | null
}

/** Who has joined a club, and so hears of it. */
export async function readMembers(clubId: string): Promise<string[]> {
  const members = await readAllRows(() =>
    serviceClient()
      .from('clan_members')
      .select('player_id')
      .eq('clan_id', clubId)
      .eq('status', 'active')
      .eq('shares_contacts', true)
      .order('id'),
  )
  return members.map(({ player_id }) => player_id)
}

/** What the head of a club is told. */
export const toHead = (
  { id, don_player_id }: TellingClub,
  message: AdminPushMessage & { tournamentId: string },
): Parcel => ({
  players: don_player_id ? [don_player_id] : [],
  message: {
    ...buildAdminPushMessage(message),
    data: { event: message.event, tournamentId: message.tournamentId, url: findHeadPage(id, message) },
  },
})

/** What players are told, in the words of their club. */
export const toPlayers = (
  { id, chosen }: TellingClub,
  players: string[],
  event: ClubPushEvent & { tournamentId: string },
): Parcel => ({
  players,
  message: {
    ...readWords({ ...fillTemplate(templateOf(event.event, chosen), event) }),
    data: { event: event.event, tournamentId: event.tournamentId, url: findPushPage(id, event) },
  },
})
