import { formatCode } from '@/tournament/record/formats.ts'
import { DEFAULT_PLAYERS_PER_TABLE, getSeatAtTable, getTableNumber } from '@/tournament/seating/seats.ts'
import type { PlayerRegistration } from './player-registrations.ts'

const isSeated = ({ status }: { status: string }) => status === 'playing' || status === 'active'

export const isOut = ({ status }: { status: string }) => status === 'eliminated'

/** Only then is there a lobby to open: he sits at a table, or may buy his way back to one. */
export const isPlaying = (registration: PlayerRegistration) =>
  (isSeated(registration) || isOut(registration)) && registration.tournament.status === 'running'

/** Where he plays right now: a table that he sits at comes before one that he could buy his way back to. */
export function findPlaying(registrations: readonly PlayerRegistration[]): PlayerRegistration | undefined {
  const played = registrations.filter(isPlaying)
  return played.find(isSeated) ?? played[0]
}

/** Whoever has played has chips or a place; only the director takes him out. */
export const canCancel = ({ status, tournament }: PlayerRegistration) =>
  (status === 'registered' || status === 'confirmed') && tournament.status !== 'running'

export function getSeatText(registration: PlayerRegistration): string | null {
  if (isOut(registration)) return 'Вы выбыли · можно вернуться'
  const { seat_number, tournament } = registration
  const perTable = tournament.players_per_table ?? DEFAULT_PLAYERS_PER_TABLE
  return seat_number
    ? `Стол ${getTableNumber(seat_number, perTable)} · Место ${getSeatAtTable(seat_number, perTable)}`
    : null
}

export const getFormatText = (format: string | null) => format && formatCode(format)
