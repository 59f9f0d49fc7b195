import { readAllRows } from '../backend/all-rows.ts'
import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { unwrap } from '../writing/write.ts'
import {
  type ClubPushEvent,
  type ClubWords,
  fillTemplate,
  findPushPage,
  templateOf,
} from './club-push-texts.ts'
import { deliverPush, type PushOutcome, sendPush } from './send-push.ts'

const log = createLogger('PlayerPush')

/** How the club words what its players are told. Whether it wants to tell them, the sender sees to. */
const readWords = (clubId: string): Promise<ClubWords | null> =>
  unwrap(backendClient.from('club_pushes').select().eq('clan_id', clubId).maybeSingle())

/** Whom a club's pushes are for, however many they are: those who have joined it. */
export const readActiveMembers = (clubId: string) =>
  readAllRows(() =>
    backendClient
      .from('clan_members')
      .select('player_id')
      .eq('clan_id', clubId)
      .eq('status', 'active')
      .eq('shares_contacts', true)
      .order('player_id'),
  )

interface Recipients {
  /** Without them, all active members. */
  targetPlayerIds?: string[]
  excludePlayerIds?: string[]
}

const NOBODY: PushOutcome = { sent: 0, failed: 0 }

const composePush = (clubId: string, event: ClubPushEvent, playerIds: string[], words: ClubWords | null) => ({
  ...fillTemplate(templateOf(event.event, words), event),
  playerIds,
  data: { event: event.event, tournamentId: event.tournamentId, url: findPushPage(clubId, event) },
})

/** Tells a club's players what happened. Throws when the sender refuses it. */
export async function sendClubPush(
  clubId: string,
  event: ClubPushEvent,
  { targetPlayerIds = [], excludePlayerIds = [] }: Recipients = {},
): Promise<PushOutcome> {
  const chosen = targetPlayerIds.length
    ? targetPlayerIds
    : (await readActiveMembers(clubId)).map(({ player_id }) => player_id)
  const playerIds = chosen.filter((id) => !excludePlayerIds.includes(id))
  if (!playerIds.length) {
    log.debug('No target players')
    return NOBODY
  }
  log.debug(`Sending "${event.event}" to ${playerIds.length} players`)
  return deliverPush({ clubId, ...composePush(clubId, event, playerIds, await readWords(clubId)) })
}

/**
 * Tells each of many players something of his own. It is one request, so that whoever caused it may put his phone
 * away at once.
 */
export async function sendPersonalPushes(
  clubId: string,
  news: readonly { playerId: string; event: ClubPushEvent }[],
) {
  if (!news.length) return
  const words = await readWords(clubId)
  const messages = news.map(({ playerId, event }) => composePush(clubId, event, [playerId], words))
  await sendPush({ clubId, messages }, log)
}
