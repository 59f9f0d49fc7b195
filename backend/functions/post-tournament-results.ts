import { serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { postResults } from './shared/telegram/results-post.ts'

/**
 * Posts the results of a tournament in the channel of its club, or in `channel_id`. What the director can mend is
 * an answer with its reason, not a failure.
 */
async function postTournamentResults(request: Request): Promise<Response> {
  const body = await readJson(request)
  const tournamentId = text(body.tournament_id)
  if (!tournamentId) return refuse(400, 'Не указан турнир')
  const caller = await needDirector(request, tournamentId)
  if (caller instanceof Response) return caller
  const channel = text(body.channel_id)
  const error = await postResults(serviceClient(), tournamentId, channel)
  // They needn't be posted by themselves any more.
  if (!error && !channel)
    await serviceClient()
      .from('tournament_news')
      .delete()
      .match({ tournament_id: tournamentId, kind: 'ended' })
      .throwOnError()
  return reply(error ? { success: false, error } : { success: true })
}

export default once(postTournamentResults)
