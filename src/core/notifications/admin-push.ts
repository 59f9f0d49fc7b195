import { restGet } from '../backend/rest.ts'
import { createLogger } from '../logger.ts'
import { type AdminPushMessage, buildAdminPushMessage } from './admin-push-texts.ts'
import { sendPush } from './send-push.ts'

const log = createLogger('AdminPush')

interface Target {
  clubId?: string | null
  /** Leads to its club when that isn't given. */
  tournamentId?: string | null
}

async function findClub({ clubId, tournamentId }: Target): Promise<string | null | undefined> {
  if (clubId || !tournamentId) return clubId
  const path = `tournaments?select=clan_id&id=eq.${tournamentId}&limit=1`
  return (await restGet<{ clan_id: string | null }[]>(path))[0]?.clan_id
}

/**
 * Tells the head of a club what has happened there, unless he has switched that off. Answers whether there is somebody
 * to tell; whoever caused the event neither waits for its delivery nor fails because of it.
 */
export async function sendAdminPush(target: Target, message: AdminPushMessage): Promise<boolean> {
  try {
    const clubId = await findClub(target)
    if (!clubId) {
      log.warn('No clan_id resolved')
      return false
    }
    // A hidden club shows itself to its own people: whoever causes an event there is one of them.
    const [club] = await restGet<{ don_player_id: string | null; name: string | null }[]>(
      `clans?select=don_player_id,name&id=eq.${clubId}&limit=1`,
    )
    if (!club?.don_player_id) {
      log.warn('Could not find don_player_id for clan:', clubId)
      return false
    }
    const texts = buildAdminPushMessage({ ...message, clanName: club.name || message.clanName })
    log.debug('Sending push:', message.event, club.don_player_id, texts.title)
    const data = { event: message.event, tournamentId: message.tournamentId, url: '/club-admin' }
    sendPush({ clubId, ...texts, playerIds: [club.don_player_id], data }, log)
    return true
  } catch (error) {
    log.error('Error:', error)
    return false
  }
}
