import { setTimeout } from 'node:timers/promises'
import { findPushPage } from '../../src/core/notifications/club-push-texts.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { pushPeople } from './shared/push-people.ts'
import { refuse, reply } from './shared/reply.ts'
import { isOwnCall } from './shared/rights.ts'
import { postRegistrations } from './shared/telegram/registrations-post.ts'
import { postResults } from './shared/telegram/results-post.ts'
import { tellHolders } from './shared/tell-holders.ts'
import { tellTournamentNews } from './shared/tournament-news.ts'

/** So long a place is kept for somebody, as `app.is_offered` has it. */
const OFFER_SECONDS = 180
/** Places, clocks and rankings don't wait for anybody outside. */
const LONGEST_WAIT_MS = 2000

const begin = (work: Promise<unknown>) => Promise.race([work, setTimeout(LONGEST_WAIT_MS)])

/** Lets places that nobody took in time go on to the next in the queue, and tells those who are offered one. */
async function offerPlaces() {
  const offers = await unwrap(
    serviceClient()
      .rpc('tend_queues')
      .select('player_id, told_at, tournament:tournaments(id, name, clan_id)'),
  )
  const [first] = offers
  if (!first) return
  const parcels = offers.map(({ player_id, tournament: { id, name, clan_id } }) => ({
    players: [player_id],
    seconds: OFFER_SECONDS,
    message: {
      title: '🎰 Место освободилось!',
      body: `Освободилось место в турнире «${name}». У вас 3 минуты — скорее зарегистрируйтесь!`,
      data: {
        event: 'queue_spot_available',
        tournamentId: id,
        // Where a club's site has nothing of the platform's own tournaments, the profile has them.
        url: clan_id ? findPushPage(clan_id, { tournamentId: id }) : '/profile?part=tournaments',
      },
    },
  }))
  // All were taken at the same moment.
  const noted = () =>
    unwrap(
      serviceClient()
        .from('tournament_queue')
        .update({ is_being_told: false })
        .eq('told_at', String(first.told_at)),
    )
  await begin(pushPeople(parcels).finally(noted))
}

const keepClocks = () => unwrap(serviceClient().rpc('keep_clocks'))

/** What its club never ended is past, and lists that are open hear of it. */
const forgetEvenings = () => unwrap(serviceClient().rpc('forget_evenings'))

const addUpClubs = () => unwrap(serviceClient().rpc('add_up_clubs'))

/** So that nobody who reads a ranking waits until thousands are counted. */
const settleRankings = () => unwrap(serviceClient().rpc('settle_rankings'))

const tellNews = () => begin(tellTournamentNews())

/** Posts in clubs' channels what Telegram couldn't take before. */
async function postAgain() {
  const service = serviceClient()
  const failed = await unwrap(service.rpc('take_failed_posts'))
  const posts = failed.map(({ kind, tournament_id: id }) =>
    kind === 'results' ? postResults(service, id) : postRegistrations(service, id),
  )
  const warn = (error: unknown) => console.warn('[tend-queues] not posted:', error)
  await begin(Promise.all(posts.map((post) => post.catch(warn))))
}

const tellOfNewWays = () => begin(tellHolders())

const forgetOld = () => unwrap(serviceClient().rpc('forget_old'))

/** Online tables' hands stay for good, unless the operator wants otherwise. */
async function forgetHands() {
  const set = process.env.HANDS_KEPT_DAYS
  if (!set) return
  const days = Number(set)
  if (!Number.isInteger(days) || days < 1)
    throw new Error(`HANDS_KEPT_DAYS has to be a number of days, not ${set}`)
  await unwrap(serviceClient().rpc('forget_hands', { p_days: days }))
}

/** The steps that failed when they were last taken. Only the first failure of each is logged, not one every few seconds. */
const failing = new Set<string>()

/** Called by the scheduler every few seconds. A step that fails doesn't keep the others from being done. */
export default async function tendQueues(request: Request): Promise<Response> {
  if (!(await isOwnCall(request))) return refuse(403, 'Это делает только сервер')
  for (const step of [
    offerPlaces,
    keepClocks,
    forgetEvenings,
    addUpClubs,
    settleRankings,
    tellNews,
    postAgain,
    tellOfNewWays,
    forgetOld,
    forgetHands,
  ])
    try {
      await step()
      failing.delete(step.name)
    } catch (error) {
      if (!failing.has(step.name)) console.error(`[tend-queues] ${step.name} failed:`, error)
      failing.add(step.name)
    }
  return failing.size ? refuse(500, `Failed: ${[...failing].join(', ')}`) : reply({ success: true })
}
