import type { ServerMessage } from '../../../src/poker/protocol.ts'
import { formatNumber } from '../../../src/ui/text/format.ts'
import type { Clock } from '../clock.ts'
import type { Records, TableRecord } from '../records.ts'
import type { Client, Floor } from './floor.ts'

type BreakEvent = Extract<ServerMessage, { type: 'tournament_break' }>['event']

/** What a tournament does to its tables from outside: moves, places, rebuys and breaks. */
export function createTournamentNews(floor: Floor, records: Pick<Records, 'findSeat'>, clock: Clock) {
  const { scene, clients, tellAll, notify } = floor
  /** The break that has been announced, and until when it lasts. */
  let told: { event: 'break_starting' | 'break_started'; until: number } | null = null

  function nameBreak(event: BreakEvent, until = 0): ServerMessage {
    const { id: tournamentId = '', name: tournamentName = '' } = scene.record.tournament ?? {}
    const durationSeconds = Math.max(0, Math.round((until - clock.now()) / 1000))
    const durationMinutes = Math.round(durationSeconds / 60)
    const times = { durationMinutes, durationSeconds }
    return { type: 'tournament_break', event, tournamentId, tournamentName, ...times }
  }

  return {
    /** Whoever is no longer at this table sits at another one, is out, or has won. All hear it, or one who comes later. */
    async tellWhereTo(playerId: string, late?: Client) {
      const tournamentId = scene.record.tournament?.id
      if (!tournamentId) return
      const {
        table_id: newTableId,
        seat_number: newSeat,
        finish_position,
      } = await records.findSeat(tournamentId, playerId)
      if (finish_position === 1) return
      const news: ServerMessage =
        newTableId && newSeat !== null
          ? { type: 'player_moved', playerId, newTableId, newSeat, tournamentId }
          : { type: 'player_eliminated', playerId, data: { playerId } }
      if (late) late.tell(news)
      else tellAll(() => news)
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
    /** Between two hands only an administrator changes the chips of somebody who has some. */
    tellNewStacks(before: TableRecord) {
      const { tournament, seats } = scene.record
      for (const { playerId, stack } of tournament ? seats : []) {
        const had = before.seats.find((seat) => seat.playerId === playerId)?.stack
        if (!had || !stack || had === stack) continue
        const text = `Администратор изменил ваш стек: было ${formatNumber(had)}, стало ${formatNumber(stack)}`
        for (const client of clients) if (client.playerId === playerId) notify(client, text)
      }
    },
    /** Breaks begin for all tables together, after the hands that are being played. It is said once, and when its end moves. */
    announceBreak(event: 'break_starting' | 'break_started', until: number) {
      if (told?.event === event && told.until === until) return
      told = { event, until }
      tellAll(() => nameBreak(event, until))
    },
    /** To somebody who comes later. */
    tellBreak({ tell }: Client) {
      if (told) tell(nameBreak(told.event, told.until))
    },
    endBreak() {
      if (told) tellAll(() => nameBreak('break_ended'))
      told = null
    },
  }
}
