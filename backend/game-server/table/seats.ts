import { CLOSED_FOR_GOOD, SERVER_RESTARTS } from '../../../src/poker/protocol.ts'
import type { SeatRecord, TableRecord } from '../records.ts'
import { isGone, isReady } from './dealing.ts'
import type { Client, Floor } from './floor.ts'
import { updateOf } from './hand-record.ts'
import type { Means } from './means.ts'
import type { createTournamentNews } from './tournament-news.ts'

const ABSENT = 'Вас долго не было: место отдано другим. Фишки вернулись в кошелёк'
const BROKE = 'Фишки закончились, и место отдано другим. Чтобы играть дальше, сядьте снова'
const DELETED = 'Администратор закрыл стол. Фишки вернулись в кошелёк'

export type Seats = ReturnType<typeof createSeats>

/** Who has a seat, as the database says, and who loses it. */
export function createSeats(
  floor: Floor,
  { records, clock }: Pick<Means, 'records' | 'clock'>,
  news: ReturnType<typeof createTournamentNews>,
) {
  const { scene, clients, away, leaving, enqueue, seatOf, changeSeat, tellAll, notify } = floor
  const { id } = scene.record
  /** To somebody whose seat was taken from him, by whomever. */
  async function tellFarewell(client: Client) {
    const text = client.playerId && (await records.takeFarewell(id, client.playerId))
    if (text) notify(client, text)
  }

  /** The table as the database has it by now; whoever is missing has left. */
  function take(record: TableRecord) {
    const before = scene.record
    const gone = before.seats.filter(
      ({ playerId }) => !record.seats.some((seat) => seat.playerId === playerId),
    )
    floor.take(record)
    for (const { playerId } of gone) {
      leaving.delete(playerId)
      away.delete(playerId)
      tellAll((state) => ({ type: 'player_left', playerId, state }))
      enqueue(() => news.tellWhereTo(playerId))
      for (const client of clients) if (client.playerId === playerId) enqueue(() => tellFarewell(client))
    }
    news.offerRebuys(before)
    news.tellNewStacks(before)
  }

  /** What is remembered of the seats counts, not what was stored before this hand. */
  async function readAgain() {
    const record = await records.read(id)
    if (!record) return end()
    const seats = record.seats.map((seat) => {
      const { isOut, notes } = seatOf(seat.playerId) ?? seat
      return { ...seat, isOut, notes }
    })
    take({ ...record, seats })
  }

  /** The table is deleted, or another server's: then its clients come back and are brought there. */
  async function end() {
    const isDeleted = !(await records.read(id))
    floor.planNothing()
    floor.clear()
    for (const client of clients) {
      if (isDeleted && seatOf(client.playerId)) notify(client, DELETED)
      client.close(isDeleted ? CLOSED_FOR_GOOD : SERVER_RESTARTS, 'Стол закрыт')
    }
    floor.stop()
  }

  const store = (seat: SeatRecord) => records.noteSeats(id, [updateOf(seat)])

  return {
    leaving,
    tellFarewell,
    take,
    readAgain,
    end,
    store,
    sitOut(seat: SeatRecord) {
      changeSeat(seat, { isOut: true, notes: { awaySince: clock.now(), ...seat.notes } })
      tellAll((state) => ({ type: 'player_sitting_out', data: { playerId: seat.playerId }, state }))
      return store(seat)
    },
    /** Whoever has stopped playing gives his seat to others, and gets his chips back. */
    async sendOffAbsent(now: number) {
      if (scene.record.table_type !== 'cash') return
      const absent = scene.record.seats.filter(
        (seat) => !isReady(seat, scene.record) || away.has(seat.playerId),
      )
      for (const seat of absent) changeSeat(seat, { notes: { awaySince: now, ...seat.notes } })
      const gone = absent.filter((seat) => isGone(seat, now) && !leaving.has(seat.playerId))
      for (const { playerId, stack } of gone) {
        leaving.add(playerId)
        await records.noteFarewell(id, playerId, stack ? ABSENT : BROKE)
        await records.leave(id, playerId)
      }
      if (gone.length && !scene.hand) await readAgain()
    },
  }
}
