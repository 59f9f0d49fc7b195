/*
 * Takes the waiting news about tournaments, bundles openings and moves by kind and club, and tells
 * the bundles side by side. Starts and ratings go to phones by way of `push`, while beginnings and
 * ends become posts in the club's channel. The rows of a bundle are deleted only after its telling
 * has ended without an exception, so throwing is what keeps news for another try, and returning
 * normally is what finishes it.
 */
import { readAllRows } from '../../../src/core/backend/all-rows.ts'
import { groupBy } from '../../../src/core/group-by.ts'
import { sum } from '../../../src/core/sum.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { counted, TOURNAMENTS } from '../../../src/ui/text/format.ts'
import { startOf } from '../../../src/ui/text/place-time.ts'
import { serviceClient } from './client.ts'
import { isWantedBy, mayPush, readMembers, toHead, toPlayers } from './club-pushes.ts'
import { type Parcel, pushPeople } from './push-people.ts'
import { postRegistrations } from './telegram/registrations-post.ts'
import { postResults } from './telegram/results-post.ts'

const takeNews = () =>
  unwrap(
    serviceClient()
      .rpc('take_tournament_news')
      .select(
        `id, kind, player_ids, tries, tournament:tournaments!inner(id, name, start_time, started_at, time_zone,
           club:clans!inner(id, don_player_id, chosen:club_pushes(*)))`,
      ),
  )

type News = Awaited<ReturnType<typeof takeNews>>[number]

const HOUR = 3600
const DAY = 24 * HOUR

const MOVED = { tournament_new_title: '📅 Турнир перенесён', tournament_new_body: '«{name}» — {date}' }

/**
 * Players and the head of the club hear that they can enter, and players when it begins at another time than they have read. However
 * many tournaments a club opens together, phones ring once, and not that of whoever has done it.
 */
async function tellStarts(news: News[]) {
  // The earliest tournament gives the push its name and date, and the latest decides how long the
  // push stays worth delivering.
  const byStart = news
    .map(({ tournament }) => tournament)
    .sort((a, b) => a.start_time.localeCompare(b.start_time))
  const [first, last] = [byStart[0], byStart.at(-1)]
  if (!first || !last) return
  const { club } = first
  const isMoved = news[0]?.kind === 'moved'
  const about = { tournamentId: first.id, tournamentName: first.name }
  const start = { startTime: startOf(first), timeZone: first.time_zone }
  // A move is still sent as `tournament_new`, with MOVED laid over the club's own wording. `push`
  // gets the club untouched, so its choice about that event holds for moves as well.
  const words = isMoved ? { ...club, chosen: { ...club.chosen, ...MOVED } } : club
  // Whoever looks at his phone later reads of it as long as he can come.
  const left = Math.round((Date.parse(last.start_time) - Date.now()) / 1000)
  // The time until the last start is kept between an hour and a day: 10 minutes become 3600
  // seconds, 5 hours stay 18000, and 3 days become 86400.
  const parcels: Parcel[] = [
    ...(isMoved ? [] : [toHead(club, { event: 'tournament_published', ...about })]),
    {
      ...toPlayers(words, await readMembers(club.id), { event: 'tournament_new', ...start, ...about }),
      club: { id: club.id, client: serviceClient() },
      seconds: Math.min(DAY, Math.max(HOUR, left)),
    },
  ]
  // Only someone listed in all the news of the bundle is left out. Whoever is listed in two of
  // three still has one to hear about.
  const knows = (player: string) => news.every(({ player_ids }) => player_ids.includes(player))
  const others = news.length > 1 ? `\nИ ещё ${counted(news.length - 1, TOURNAMENTS)}` : ''
  await push(
    club,
    parcels.map((parcel) => ({
      ...parcel,
      players: parcel.players.filter((player) => !knows(player)),
      message: { ...parcel.message, body: parcel.message.body + others },
    })),
  )
}

/** Each player hears his place, and his rating if it has moved. */
async function tellResults({ player_ids, tournament: { id, name, club } }: News) {
  const service = serviceClient()
  const results = await readAllRows(() =>
    service
      .from('game_results')
      .select('player_id, position, elo_before, elo_after, elo_change')
      .eq('tournament_id', id)
      .order('id'),
  )
  // Someone who has left the club since is not told, unless he is its head. `player_ids` names
  // whom to tell here, whereas tellStarts leaves those people out.
  const reached = new Set([...(await readMembers(club.id)), club.don_player_id])
  const told = results.filter(({ player_id }) => player_ids.includes(player_id) && reached.has(player_id))
  const about = { tournamentId: id, tournamentName: name }
  const parcels = told.flatMap(({ player_id, position, elo_before, elo_after, elo_change }) => {
    // The total counts all the results, not just the players who are told, so a place reads
    // correctly against the whole field.
    const place = { position: position ?? undefined, totalPlayers: results.length }
    const ratings = { ratingBefore: elo_before ?? undefined, ratingAfter: elo_after ?? undefined }
    return [
      toPlayers(club, [player_id], { event: 'tournament_results', ...place, ...about }),
      ...(elo_change ? [toPlayers(club, [player_id], { event: 'rating_change', ...ratings, ...about })] : []),
    ]
  })
  await push(club, parcels)
}

/**
 * Parcels the club doesn't want are dropped first, so they don't count towards what it may send. A
 * player who gets both his place and his rating counts twice. A refusal is only logged, so the
 * caller goes on to delete the news instead of trying again.
 */
async function push({ id, chosen }: News['tournament']['club'], parcels: Parcel[]) {
  const wanted = parcels.filter(({ message }) => isWantedBy(chosen, message.data.event))
  const people = sum(wanted.map(({ players }) => players.length))
  if (!people) return
  const messages = wanted.map(({ players, message }) => ({ players, message }))
  if (await mayPush({ accountId: id }, people, messages)) await pushPeople(wanted)
  else console.warn(`[tournament-news] club ${id} has had too many pushes sent today`)
}

/** What an earlier try may have posted is the club's to look at: `club_failed_posts` says so. */
async function mayBePosted({ tries, tournament }: News, kind: 'registrations' | 'results') {
  // True means that a post may be out already and the caller must not post again. The first try
  // has nothing before it, so it skips the query.
  if (tries < 2) return false
  const noted = serviceClient().from('club_failed_posts').select('kind')
  return (await unwrap(noted.match({ tournament_id: tournament.id, kind }))).length > 0
}

/**
 * A reason returned by a post is no exception, so that news counts as told. So does a kind that
 * has no entry here.
 */
const TELL: Record<string, (news: News) => Promise<unknown>> = {
  rated: tellResults,
  begun: async (news) =>
    (await mayBePosted(news, 'registrations')) || postRegistrations(serviceClient(), news.tournament.id),
  ended: async (news) =>
    (await mayBePosted(news, 'results')) || postResults(serviceClient(), news.tournament.id),
}
const tellsStart = ({ kind }: News) => kind === 'open' || kind === 'moved'

/** Tells what has happened to tournaments since this was last called. What fails is told anew after some minutes. */
export async function tellTournamentNews() {
  // Two openings in one club share a key and become one push; an opening and a move there stay
  // apart. Other news is keyed by its own id and stays single.
  const bundles = groupBy(await takeNews(), (news) =>
    tellsStart(news) ? `${news.kind} ${news.tournament.club.id}` : news.id,
  )
  await Promise.all(
    [...bundles.values()].map(async (news) => {
      const [one] = news as [News]
      // Caught for each bundle, so one club's failure doesn't stop the others. The deletion is
      // inside as well: if it fails, the rows stay although people have been told.
      try {
        await (tellsStart(one) ? tellStarts(news) : TELL[one.kind]?.(one))
        const ids = news.map(({ id }) => id)
        await serviceClient().from('tournament_news').delete().in('id', ids).throwOnError()
      } catch (error) {
        console.warn(`[tournament-news] ${one.kind} not told:`, error)
      }
    }),
  )
}
