import dayjs from 'dayjs'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/** Many tables play at once: a screen reads again every two seconds at most. */
export const GATHER_MS = 2000

/** How many rows the console's lists have on a page. */
export const PAGE = 50

export const loadPokerTables = () =>
  unwrap(
    backendClient
      .from('poker_tables')
      .select(
        `*, seats:poker_table_players(id, player_id, seat_number, stack:shown_stack, status, joined_at,
           player:players!inner(name, avatar_url, bot_kind)),
         waiting:poker_seat_changes(player_id, kind),
         tournament:online_poker_tournaments(name, orders:online_seat_orders(player_id, kind))`,
      )
      // A cash table that was closed during a hand is there until its end.
      .or('closed_at.is.null,and(table_type.eq.cash,server_id.not.is.null)')
      .order('created_at', { ascending: false })
      .order('id')
      .order('seat_number', { referencedTable: 'seats' }),
  )

export type ConsoleTableRow = Awaited<ReturnType<typeof loadPokerTables>>[number]
export type ConsoleSeatRow = ConsoleTableRow['seats'][number]

/**
 * All online tables with whoever sits there, the newest first: one read for every view of them. A screen that isn't
 * live stays as it is until it reads again.
 */
export const useTables = (isLive = true) =>
  useLiveQuery({
    queryKey: ['poker tables'],
    queryFn: loadPokerTables,
    follows: isLive ? 'online:tables' : [],
    gatherMs: GATHER_MS,
  })

/** Whether somebody goes as soon as the hand is over. */
export const isLeaving = ({ waiting, tournament }: ConsoleTableRow, player: string) =>
  waiting.some(({ player_id, kind }) => player_id === player && kind === 'leave') ||
  Boolean(tournament?.orders.some(({ player_id, kind }) => player_id === player && kind === 'out'))

export const countActive = (seats: ConsoleSeatRow[]) =>
  seats.filter(({ status }) => status === 'active').length

/** A hand from before deleted tables were kept doesn't know any more where it was played. */
export const GONE_TABLE = 'Удалённый стол'

const LATEST = 20

/** As lists show them, with their table. */
export const selectHands = () =>
  backendClient.from('poker_hands').select(
    `id, hand_number, table_id, phase, pot, current_player_seat, created_at, started_at, completed_at, is_void,
       table:poker_tables(name, tournament:online_poker_tournaments(name))`,
  )

const loadRecentHands = () => unwrap(selectHands().order('created_at', { ascending: false }).limit(LATEST))

export type ConsoleHandRow = Awaited<ReturnType<typeof loadRecentHands>>[number]

/** The newest hands of all tables. */
export const useHands = () =>
  useLiveQuery({
    queryKey: ['poker hands'],
    queryFn: loadRecentHands,
    follows: 'online:hands',
    gatherMs: GATHER_MS,
  })

/** The day is that of the device. */
const sinceMidnight = () => ({ p_since: dayjs().startOf('day').toISOString() })

/** How much is played. A hand that begins or ends moves its table, too; what happens in between adds nothing. */
export const usePokerTotals = () =>
  useLiveQuery({
    queryKey: ['poker totals', 'play'],
    queryFn: () => unwrap(backendClient.rpc('get_poker_totals', sinceMidnight())),
    follows: 'online:tables',
    gatherMs: GATHER_MS,
  })

/** The sums of all credits and diamonds. */
export const useBalanceTotals = () =>
  useLiveQuery({
    queryKey: ['poker totals', 'balances'],
    queryFn: () => unwrap(backendClient.rpc('get_balance_totals', sinceMidnight())),
    follows: ['online:credits', 'online:wallets'],
    gatherMs: GATHER_MS,
  })
