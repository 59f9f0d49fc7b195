import type { Clock } from '../clock.ts'
import type { Records, TableRecord } from '../records.ts'
import type { Floor } from './floor.ts'

/** What a tournament does to its tables from outside: moves, places, rebuys and breaks. */
export function createTournamentNews(floor: Floor, records: Pick<Records, 'findSeat'>, clock: Clock) {
  const { scene, tellAll } = floor
  let isResting = false

  function tellBreak(event: 'break_starting' | 'break_started' | 'break_ended', until: number) {
    const { tournament } = scene.record
    if (!tournament) return
    const { id: tournamentId, name: tournamentName } = tournament
    const durationSeconds = Math.max(0, Math.round((until - clock.now()) / 1000))
    const durationMinutes = Math.round(durationSeconds / 60)
    const times = { durationMinutes, durationSeconds }
    tellAll(() => ({ type: 'tournament_break', event, tournamentId, tournamentName, ...times }))
  }

  return {
    /** Whoever is no longer at this table sits at another one, is out, or has won. */
    async tellWhereTo(playerId: string) {
      const tournamentId = scene.record.tournament?.id
      if (!tournamentId) return
      const {
        table_id: newTableId,
        seat_number: newSeat,
        finish_position,
      } = await records.findSeat(tournamentId, playerId)
      if (finish_position === 1) return
      tellAll(() =>
        newTableId && newSeat !== null
          ? { type: 'player_moved', playerId, newTableId, newSeat, tournamentId }
          : { type: 'player_eliminated', playerId, data: { playerId } },
      )
    },
    /** To those who have just lost everything. */
    offerRebuys(before: TableRecord) {
      const { tournament, seats } = scene.record
      for (const { playerId, stack, rebuyUntil } of tournament ? seats : []) {
        const timeoutSeconds = Math.round(((rebuyUntil ?? 0) - clock.now()) / 1000)
        const isKnown = before.seats.some(
          (seat) => seat.playerId === playerId && seat.rebuyUntil === rebuyUntil,
        )
        const tournamentId = tournament?.id ?? ''
        if (!stack && !isKnown && timeoutSeconds > 0)
          tellAll(() => ({ type: 'rebuy_available', playerId, tournamentId, timeoutSeconds }))
      }
    },
    /** Breaks begin for all tables together, after the hands that are being played. */
    announceBreak(until: number) {
      if (!isResting) tellBreak('break_starting', until)
    },
    beginBreak(until: number) {
      if (!isResting) tellBreak('break_started', until)
      isResting = true
    },
    endBreak() {
      if (isResting) tellBreak('break_ended', 0)
      isResting = false
    },
  }
}
