import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { createLogger } from '@/core/logger.ts'
import { askAhead } from '@/core/reading/ask-ahead.ts'
import { keepCopy } from '@/core/reading/kept-copy.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useOwnClubs } from '@/core/session/own-clubs.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'

const log = createLogger('Tournaments')

const CACHE_TTL_MS = 60_000

/** What a player needs to choose a tournament, and nothing of its clock. */
const COLUMNS = `id, clan_id, name, status, start_time, tournament_format, background_image_url,
  is_published, is_archived, registration_open, max_players, current_level, starting_chips,
  participation_fee, buy_in, reentry_fee, rebuy_cost, additional_fee, addon_cost, reentry_end_level,
  rebuy_end_level, additional_start_level, additional_level, addon_level, additional_x2_enabled,
  club:clans(id, name, logo_url, primary_color, has_played, club_content(content_value)),
  tournament_counts(entries, rps_pool), tournament_offers(offered)` as const

interface Choice {
  clubId?: string
  /** Of all clubs, those that this list shows. */
  list?: 'is_on_portal' | 'is_listed'
  ids?: string[]
  /** The one to which there is a link. */
  id?: string
}

interface Dated {
  id: string
  start_time: string
}

export const byStart = (one: Dated, other: Dated) =>
  Date.parse(one.start_time) - Date.parse(other.start_time) || (one.id < other.id ? -1 : 1)

async function readTournaments({ clubId, list, ids, id }: Choice) {
  let published = backendClient
    .from('tournaments')
    .select(COLUMNS)
    .eq(clubId || list ? 'is_current' : 'is_open_to_me', true)
    .eq('club.club_content.content_type', 'contact')
    .eq('club.club_content.content_key', 'address')
    // One answer has an end, and anybody can announce more than it holds.
    .order('club(has_played)', { ascending: false })
    .order('start_time')
    .order('id')
  if (clubId) published = published.eq('clan_id', clubId)
  if (list) published = published.is(list, true)
  if (ids) published = published.in('id', ids)
  if (id) published = published.eq('id', id)
  const rows = (await unwrap(published)).sort(byStart)
  return rows.map(({ tournament_counts: [counts], tournament_offers: [offers], club, ...tournament }) => ({
    ...tournament,
    club: club && withAddress(club),
    counts: {
      entries: counts?.entries ?? 0,
      offered: offers?.offered ?? 0,
      rps_pool: counts?.rps_pool ?? 0,
    },
  }))
}

function withAddress<Club extends { club_content: { content_value: string | null }[] }>(club: Club) {
  const { club_content, ...rest } = club
  return { ...rest, address: club_content[0]?.content_value ?? undefined }
}

/** A tournament as everybody sees it, with its club and how many are in it. */
export type ListedTournament = Awaited<ReturnType<typeof readTournaments>>[number]

/** The list of a start page is there at once after a reload. */
const copyFor = (place: string) =>
  keepCopy<ListedTournament[]>(`tournaments_data_cache_${place}`, {
    maxAgeMs: CACHE_TTL_MS,
    log,
    title: 'tournaments',
  })

export const PUBLISHED_KEY = ['published-tournaments']

async function readList(place: string, choice: Choice) {
  const list = await readTournaments(choice)
  copyFor(place).write(list)
  return list
}

export const askForTournaments = (clubId: string) =>
  askAhead([...PUBLISHED_KEY, clubId], () => readList(clubId, { clubId }))

/**
 * Every published tournament that is ahead or being played, the next first: of one club, or of all. The portal
 * shows public clubs only, other lists also the reader's own.
 */
export function useTournaments(clubId?: string) {
  const { mode } = useSite()
  const copy = copyFor(clubId ?? mode)
  const choice: Choice = clubId ? { clubId } : { list: mode === 'aggregator' ? 'is_on_portal' : 'is_listed' }
  // Of a hidden club's tournaments only its own people hear.
  const { data: ownClubs = [] } = useOwnClubs(choice.list === 'is_listed')
  return useLiveQuery({
    queryKey: [...PUBLISHED_KEY, clubId ?? mode],
    queryFn: () => readList(clubId ?? mode, choice),
    readRows: (ids) => readTournaments({ ...choice, ids }),
    newRows: byStart,
    initialData: () => copy.read()?.data,
    // Shown until the list is read, which happens at once: places may have gone since.
    initialDataUpdatedAt: 0,
    staleTime: CACHE_TTL_MS,
    follows: clubId
      ? `club:${clubId}:tournaments`
      : ['tournaments:published', ...ownClubs.map(({ id }) => `club:${id}:tournaments` as const)],
    gatherMs: 2000,
  })
}

/**
 * Those in which the reader has entered and which a list leaves out, such as a hidden club's on the portal. Undefined until
 * they are read.
 */
export function useUnlisted(ids: readonly string[]) {
  const { data } = useLiveQuery({
    queryKey: [...PUBLISHED_KEY, 'unlisted', ...ids],
    queryFn: () => readTournaments({ ids: [...ids] }),
    enabled: ids.length > 0,
    follows: ids.map((id) => `tournament:${id}:record` as const),
    gatherMs: 2000,
  })
  return ids.length ? data : NONE
}

const NONE: ListedTournament[] = []

/** The one that a link names, also where no list holds it; null once it is no longer to be played. */
export function useLinkedTournament(id: string) {
  const queries = useQueryClient()
  /** A list of the page may have it already. */
  const findListed = () =>
    queries
      .getQueriesData<ListedTournament | ListedTournament[]>({ queryKey: PUBLISHED_KEY })
      .flatMap(([, listed]) => listed ?? [])
      .find((tournament) => tournament.id === id)
  return useLiveQuery<ListedTournament | null>({
    queryKey: [...PUBLISHED_KEY, 'linked', id],
    queryFn: async () => (isUuid(id) ? ((await readTournaments({ id }))[0] ?? null) : null),
    initialData: findListed,
    // Such a list may date from the last visit.
    staleTime: 0,
    follows: [`tournament:${id}:record`, `tournament:${id}:entries`],
    gatherMs: 2000,
  })
}

/** What is left to say of one that is no longer to be played; null where the reader may not see it. */
export const usePastTournament = (id: string) =>
  useLiveQuery({
    queryKey: [...PUBLISHED_KEY, 'past', id],
    queryFn: async () =>
      isUuid(id)
        ? unwrap(
            backendClient
              .from('tournaments')
              .select('id, name, status, start_time, tournament_format')
              .eq('id', id)
              .eq('is_published', true)
              .maybeSingle(),
          )
        : null,
    follows: `tournament:${id}:record`,
  })

/** What the club writes of a tournament may be long: a list doesn't carry it. */
export const useDescription = (id: string) =>
  useLiveQuery({
    queryKey: ['tournament-description', id],
    async queryFn() {
      const found = await unwrap(
        backendClient.from('tournaments').select('description').eq('id', id).maybeSingle(),
      )
      return found?.description ?? ''
    },
    follows: `tournament:${id}:record`,
  })

export const queuePlacesKey = (playerId: string) => ['queue-places', playerId]

/** The queues in which a player waits for a place, and when he was offered one. */
export const useQueuePlaces = (playerId: string) =>
  useLiveQuery({
    queryKey: queuePlacesKey(playerId),
    queryFn: () =>
      unwrap(
        backendClient
          .from('queue_places')
          .select('tournament_id, place, notified_at')
          .eq('player_id', playerId),
      ),
    enabled: Boolean(playerId),
    follows: `player:${playerId}:queue`,
  })
