import { openEntries } from '../record/entry-windows.ts'
import { formatCode } from '../record/formats.ts'
import { isLive } from '../record/statuses.ts'
import { DEFAULT_PLAYERS_PER_TABLE, getSeatAtTable, getTableNumber } from '../seating/seats/seats.ts'
import type { PlayerEntry } from './player-entries.ts'

export const isSeated = ({ status }: { status: string }) => status === 'playing' || status === 'active'

export const isOut = ({ status }: { status: string }) => status === 'eliminated'

/** The player sits at a table, or has sat at one: only then is there a lobby to open. */
export const isPlaying = (entry: PlayerEntry) =>
  (isSeated(entry) || isOut(entry)) && isLive(entry.tournament.status)

/** Where he plays right now: a table that he sits at comes before one that he has left. */
export function findPlaying(entries: readonly PlayerEntry[]): PlayerEntry | undefined {
  const played = entries.filter(isPlaying)
  return played.find(isSeated) ?? played[0]
}

/** Where he plays right now, then the others in the order in which they are played. */
export function putPlayingFirst(entries: readonly PlayerEntry[]) {
  const playing = findPlaying(entries)
  return playing ? [playing, ...entries.filter((one) => one !== playing)] : entries
}

/** Once play has begun and the director has seated him, only the director takes him out. */
export const canCancel = ({ status, seat_number, tournament }: PlayerEntry) =>
  (status === 'registered' || status === 'confirmed') && !(seat_number && isLive(tournament.status))

/** The entry of such a ticket is gone once its owner leaves the tournament. */
export const hasRunOut = (ticket: PlayerEntry['ticket'], now: number) =>
  Boolean(ticket?.expires_at) && Date.parse(ticket?.expires_at ?? '') <= now

export function getSeatText(entry: PlayerEntry): string | null {
  const { seat_number, final_position, tournament } = entry
  if (isOut(entry)) {
    // Others come back as long as he can, and his place moves.
    const canReturn = openEntries(tournament, 'player').reentry
    return ['Вы выбыли', canReturn ? 'можно вернуться' : final_position && `${final_position} место`]
      .filter(Boolean)
      .join(' · ')
  }
  const perTable = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
  return seat_number
    ? `Стол ${getTableNumber(seat_number, perTable)} · Место ${getSeatAtTable(seat_number, perTable)}`
    : null
}

export const getFormatText = (format: string | null) => format && formatCode(format)
