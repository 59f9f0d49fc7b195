import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { unwrap } from '../writing/write.ts'
import { type AdminPushMessage, buildAdminPushMessage, findHeadPage } from './admin-push-texts.ts'
import { sendPush } from './send-push.ts'

const log = createLogger('AdminPush')

interface Target {
  clubId?: string | null
  /** Leads to its club when that isn't given. */
  tournamentId?: string | null
}

async function findClub({ clubId, tournamentId }: Target): Promise<string | null | undefined> {
  if (clubId || !tournamentId) return clubId
  const tournament = backendClient.from('tournaments').select('clan_id').eq('id', tournamentId)
  return (await unwrap(tournament.maybeSingle()))?.clan_id
}

/**
 * Tells the head of a club what has happened there, unless he has switched that off. Answers whether there is somebody
 * to tell; whoever caused the event neither waits for its delivery nor fails because of it.
 */
export async function sendAdminPush(target: Target, message: AdminPushMessage): Promise<boolean> {
  try {
    const clubId = await findClub(target)
    if (!clubId) {
      log.warn('No club found')
      return false
    }
    // A hidden club shows itself to its own people: whoever causes an event there is one of them.
    const club = await unwrap(
      backendClient.from('clans').select('don_player_id, name').eq('id', clubId).maybeSingle(),
    )
    if (!club?.don_player_id) {
      log.warn('The club has no head:', clubId)
      return false
    }
    const texts = buildAdminPushMessage({ ...message, clubName: club.name })
    log.debug('Sending push:', message.event, club.don_player_id, texts.title)
    const data = {
      event: message.event,
      tournamentId: message.tournamentId,
      url: findHeadPage(clubId, message),
    }
    sendPush({ clubId, ...texts, playerIds: [club.don_player_id], data }, log)
    return true
  } catch (error) {
    log.error('Error:', error)
    return false
  }
}
