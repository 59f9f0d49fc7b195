/*
 * Reads tables, hands and tournaments side by side and reduces them to one object with totals,
 * all-ins and lists ready to show. `usePlay` repeats this on a timer and appends one sample per
 * successful reading to those kept in the query's own cache entry. The row types are derived from
 * what `readPlay` returns, so a change to its result shows up in the components that use them.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { sum } from '@/core/sum.ts'
import { unwrap } from '@/core/writing/write.ts'
import { formatTime } from '@/ui/text/format.ts'
import { LISTED_STATUSES } from '../../../tournaments/online-entry.ts'

const REFRESH_MS = 10_000
const MINUTE = 60_000
const MOST_TABLES = 20
const MOST_TOURNAMENTS = 10
/**
 * At one reading every ten seconds, 31 samples span 30 gaps, or five minutes; extra refreshes
 * shorten that span.
 */
const MOST_SAMPLES = 31

/**
 * The filter on `players.status` narrows the embedded count, not the tables, so a table with
 * nobody active still comes back. `id` settles the order between equal creation times.
 */
const readTables = () =>
  readAllRows(() =>
    backendClient
      .from('poker_tables')
      .select(
        `id, name, status, small_blind, big_blind, max_players, current_hand_id,
         tournament:online_poker_tournaments(name), players:poker_table_players(count)`,
      )
      .eq('players.status', 'active')
      .is('closed_at', null)
      .order('created_at', { ascending: false })
      .order('id'),
  )

/** Hands in play, and hands of the last minute with their all-ins, which are stored when a hand ends. */
const readHands = (minuteAgo: string) =>
  readAllRows(() =>
    backendClient
      .from('poker_hands')
      .select(
        'id, phase, pot, created_at, completed_at, is_void, all_ins:poker_actions(id, amount, created_at)',
      )
      .eq('all_ins.action_type', 'all-in')
      .or(`completed_at.is.null,completed_at.gte.${minuteAgo}`)
      .order('id'),
  )

/**
 * Participants are embedded twice under two aliases because each count needs a filter of its own:
 * everyone not cancelled, and those eliminated.
 */
const readTournaments = () =>
  unwrap(
    backendClient
      .from('online_poker_tournaments')
      .select(
        `id, name, status, current_level, prize_pool, guaranteed_prize_pool, tickets_for_top,
         entered:online_poker_tournament_participants(count),
         eliminated:online_poker_tournament_participants(count)`,
      )
      .neq('entered.status', 'cancelled')
      .eq('eliminated.status', 'eliminated')
      .in('status', LISTED_STATUSES)
      .order('created_at', { ascending: false })
      .limit(MOST_TOURNAMENTS),
  )

/**
 * An embedded count arrives as a list with one row; an empty list counts as 0.
 */
const countOf = ([row]: { count: number }[]) => row?.count ?? 0

async function readPlay() {
  // One moment serves the query's limit, the count of new hands and the time of the sample, so
  // they agree with each other.
  const now = backendNow()
  const minuteAgo = new Date(now - MINUTE).toISOString()
  const [tables, hands, tournaments] = await Promise.all([
    readTables(),
    readHands(minuteAgo),
    readTournaments(),
  ])
  // The reading also holds hands that ended within the last minute; they matter for the rate and
  // the all-ins but must not add to the pots in play.
  const open = hands.filter(({ completed_at }) => !completed_at)
  const totalPot = sum(open.map(({ pot }) => pot))
  // Totals are taken before the list of tables is cut to MOST_TABLES, so they cover tables that
  // are not listed. The rate counts hands by their start: one begun 70 seconds ago and still open
  // is active but not in it. Open pots of 300 and 500 give a total of 800 and an average of 400;
  // with no open hand the average is 0 instead of a division by zero.
  return {
    at: now,
    activePlayers: sum(tables.map(({ players }) => countOf(players))),
    activeTables: tables.filter(({ status }) => status === 'playing').length,
    activeHands: open.length,
    totalPot,
    handsPerMinute: hands.filter(({ created_at }) => Date.parse(created_at) >= now - MINUTE).length,
    avgPotSize: open.length ? totalPot / open.length : 0,
    allIns: hands.flatMap(({ all_ins }) => all_ins),
    tables: tables
      .filter(({ status }) => status === 'waiting' || status === 'playing')
      .slice(0, MOST_TABLES)
      .map(({ players, current_hand_id, ...table }) => ({
        ...table,
        players: countOf(players),
        hand: open.find(({ id }) => id === current_hand_id),
      })),
    tournaments: tournaments.map(({ entered, eliminated, ...tournament }) => ({
      ...tournament,
      players: countOf(entered),
      remaining: countOf(entered) - countOf(eliminated),
    })),
  }
}

/**
 * The index signature lets samples pass as chart data, which is typed as records; `time`,
 * `players` and `pot` are the keys LiveCharts refers to by name.
 */
export interface Sample extends Record<string, string | number> {
  time: string
  players: number
  pot: number
}

type Play = Awaited<ReturnType<typeof readPlay>>
export type LiveTable = Play['tables'][number]
export type LiveTournament = Play['tournaments'][number]

const KEY = ['live poker']

/** One reading for the whole view; each adds a sample to the charts, which last as long as the view is open. */
export function usePlay(isLive: boolean) {
  const queries = useQueryClient()
  // With `gcTime: 0` the entry goes as soon as nothing uses it, and the samples with it, so
  // reopening the view starts the charts afresh. A pause sets the three refetch options to false,
  // while `refetch` still works by hand.
  return useQuery({
    queryKey: KEY,
    queryFn: async () => {
      const play = await readPlay()
      // Looked up after the reading is done. If the reading fails, the code never gets here, and
      // the earlier samples stay without a gap being recorded.
      const before = queries.getQueryData<{ samples: Sample[] }>(KEY)?.samples ?? []
      const sample = { time: formatTime(play.at), players: play.activePlayers, pot: play.totalPot }
      return { ...play, samples: [...before, sample].slice(-MOST_SAMPLES) }
    },
    refetchInterval: isLive && REFRESH_MS,
    refetchOnWindowFocus: isLive,
    refetchOnReconnect: isLive,
    gcTime: 0,
    meta: { isMomentary: true },
  })
}
