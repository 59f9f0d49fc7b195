import { formatCode } from '../record/formats.ts'
import { isLive } from '../record/statuses.ts'
import { DEFAULT_PLAYERS_PER_TABLE, getSeatAtTable, getTableNumber } from '../seating/seats/seats.ts'
import type { PlayerRegistration } from './player-registrations.ts'

const isSeated = ({ status }: { status: string }) => status === 'playing' || status === 'active'

export const isOut = ({ status }: { status: string }) => status === 'eliminated'

/** Only then is there a lobby to open: he sits at a table, or may buy his way back to one. */
export const isPlaying = (registration: PlayerRegistration) =>
  (isSeated(registration) || isOut(registration)) && isLive(registration.tournament.status)

/** Where he plays right now: a table that he sits at comes before one that he could buy his way back to. */
export function findPlaying(registrations: readonly PlayerRegistration[]): PlayerRegistration | undefined {
  const played = registrations.filter(isPlaying)
  return played.find(isSeated) ?? played[0]
}

/** Where he plays right now, then the others in the order in which they are played. */
export function putPlayingFirst(registrations: readonly PlayerRegistration[]) {
  const playing = findPlaying(registrations)
  return playing ? [playing, ...registrations.filter((one) => one !== playing)] : registrations
}

/** Once play has begun and the director has seated him, only the director takes him out. */
export const canCancel = ({ status, seat_number, tournament }: PlayerRegistration) =>
  (status === 'registered' || status === 'confirmed') && !(seat_number && isLive(tournament.status))

export function getSeatText(registration: PlayerRegistration): string | null {
  if (isOut(registration)) return 'Вы выбыли · можно вернуться'
  const { seat_number, tournament } = registration
  const perTable = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
  return seat_number
    ? `Стол ${getTableNumber(seat_number, perTable)} · Место ${getSeatAtTable(seat_number, perTable)}`
    : null
}

export const getFormatText = (format: string | null) => format && formatCode(format)
