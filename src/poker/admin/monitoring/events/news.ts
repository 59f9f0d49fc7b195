/*
 * Turns changed rows and readings of all-ins into short messages for the event feed.
 * `createReporter` holds the memory of what was told, fixed to one starting moment, and `addNews`
 * puts its results on top of a list that the caller keeps. A reporter belongs to one stretch of
 * watching: a new one starts with an empty memory and its own moment.
 */
import { randomId } from '@/core/random-id.ts'
import type { Change } from '@/core/reading/live-channel.ts'
import { CHIPS, counted } from '@/ui/text/format.ts'

export type NewsType =
  | 'hand_start'
  | 'hand_end'
  | 'big_pot'
  | 'player_join'
  | 'player_leave'
  | 'all_in'
  | 'tournament_start'
  | 'tournament_end'

interface News {
  type: NewsType
  message: string
}

export interface FeedEvent extends News {
  id: string
  at: number
}

export interface AllIn {
  id: string
  amount: number | null
  created_at: string
}

/**
 * The pot has to exceed this: 1000 is an ordinary end, 1001 a big pot.
 */
const BIG_POT = 1000
const MOST_EVENTS = 100

/** The latest on top. */
export const addNews = (events: FeedEvent[], news: News[], at: number) =>
  [...news.map((one) => ({ ...one, id: randomId(), at })).reverse(), ...events].slice(0, MOST_EVENTS)

/**
 * Finds what is new in the rows that change from some moment on. A change comes without the row as it was before, so
 * what could come again is remembered.
 */
export function createReporter(since: number) {
  const told = new Set<string>()
  // Replaced on every reading by the ids it brought, so it does not grow as `told` does.
  let toldAllIns = new Set<string>()
  // Null is not a string, and an unreadable date parses to NaN, which fails the comparison; both
  // count as not recent.
  const isRecent = (moment: unknown) => typeof moment === 'string' && Date.parse(moment) >= since

  // Asking also marks the event as told, so it belongs last in a condition, after the checks that
  // may still reject the row.
  const isFirst = (event: string) => {
    const isKnown = told.has(event)
    told.add(event)
    return !isKnown
  }

  function readHand(isStart: boolean, row: Change['new']): News[] {
    const { id, hand_number: number, completed_at } = row
    if (isStart) return [{ type: 'hand_start', message: `Новая раздача #${number}` }]
    // While its end is shown, and when its table is deleted, a hand changes once more.
    if (!isRecent(completed_at) || !isFirst(`${id} end`)) return []
    if (row.is_void) return [{ type: 'hand_end', message: `Раздача #${number} отменена` }]
    const pot = Number(row.pot ?? 0)
    const end: News = { type: 'hand_end', message: `Раздача #${number} завершена (пот: ${pot})` }
    // Oldest first, since `addNews` reverses the list: the end of the hand lands above its big
    // pot.
    return pot > BIG_POT ? [{ type: 'big_pot', message: `Большой пот: ${counted(pot, CHIPS)}` }, end] : [end]
  }

  // The start moment is checked as well as the status, because a tournament begun long ago also
  // comes as 'running' whenever its level changes.
  function readTournament({ id, name, status, started_at, finished_at }: Change['new']): News[] {
    if (status === 'running' && isRecent(started_at) && isFirst(`${id} start`))
      return [{ type: 'tournament_start', message: `🏆 Турнир "${name}" начался!` }]
    if (status === 'completed' && isRecent(finished_at) && isFirst(`${id} end`))
      return [{ type: 'tournament_end', message: `Турнир "${name}" завершён` }]
    return []
  }

  return {
    readChange({ table, eventType, new: row }: Change): News[] {
      if (table === 'poker_hands') return readHand(eventType === 'INSERT', row)
      if (table === 'online_poker_tournaments') return readTournament(row)
      // Whatever is not a hand or a tournament is taken for a seat, and anything but an insert for
      // a departure, which fits the tables and events `feedsSince` subscribes to. Seats count from
      // 0 in the row and from 1 in the message.
      return eventType === 'INSERT'
        ? [{ type: 'player_join', message: `Игрок занял место ${Number(row.seat_number) + 1}` }]
        : [{ type: 'player_leave', message: 'Игрок покинул стол' }]
    },
    /** Each reading brings those of the last minute. */
    readAllIns(all: AllIn[]): News[] {
      const fresh = all.filter(({ id, created_at }) => isRecent(created_at) && !toldAllIns.has(id))
      toldAllIns = new Set(all.map(({ id }) => id))
      return fresh.map(({ amount }) => ({
        type: 'all_in',
        message: amount ? `All-in! ${counted(amount, CHIPS)}` : 'All-in!',
      }))
    },
  }
}
