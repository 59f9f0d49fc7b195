/*
 * Lets a tournament's director post its registrations. The id is read before the rights are
 * checked, because they depend on the tournament.
 */
import { serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { postRegistrations } from './shared/telegram/registrations-post.ts'

/** Posts who is registered for a tournament in the channel of its club. */
async function postTournamentRegistrations(request: Request): Promise<Response> {
  const tournamentId = text((await readJson(request)).tournament_id)
  if (!tournamentId) return refuse(400, 'Не указан турнир')
  const caller = await needDirector(request, tournamentId)
  if (caller instanceof Response) return caller
  const posted = await postRegistrations(serviceClient(), tournamentId)
  // A string is the reason why nothing was posted and a number is the count, so 0 still answers as
  // success.
  return typeof posted === 'string' ? refuse(400, posted) : reply({ success: true, registered_count: posted })
}

export default once(postTournamentRegistrations)
