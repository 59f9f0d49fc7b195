/*
 * Keeps one table's seats, stacks and roles in memory and changes them hand by hand, without
 * asking a backend. A hand is running while current_hand_id is set: openHand sets it, closeHand
 * writes the results and clears it, and a leave in between waits for that. The calls that answer
 * with a table give copies, while `table` itself is the live object that they change.
 */
import { randomUUID } from 'node:crypto'
import type { HandRecord, Person, TableRecord } from './records.ts'
import type { TableRecords } from './table/means.ts'

interface MemoryRecords extends TableRecords {
  table: TableRecord
  /** The hands that were played, newest last; kept only where somebody wants to look at them. */
  hands: HandRecord[]
}

interface Options {
  /** With how many chips somebody sits down. */
  chips: number
  personOf(playerId: string): Person
  keepsHands?: boolean
}

/** A table that lives in this process alone, with chips that are worth nothing. */
export function createMemoryRecords(
  table: TableRecord,
  { chips, personOf, keepsHands = false }: Options,
): MemoryRecords {
  const leaving = new Set<string>()
  const farewells = new Map<string, string>()
  const hands: HandRecord[] = []
  const copy = () => structuredClone(table)
  const seatOf = (playerId: string | undefined) => table.seats.find((seat) => seat.playerId === playerId)

  // The filter makes a new array, so the seats have to be read through `table` each time and not
  // held on to.
  function settle() {
    table.current_hand_id = null
    table.seats = table.seats.filter(({ playerId }) => !leaving.has(playerId))
    leaving.clear()
  }

  return {
    table,
    hands,
    read: async () => copy(),
    async seat(_, playerId, seat) {
      // The null that stands for a seat already paid for finds nothing here, as no payment is
      // kept.
      if (seat === null) return 'Место не оплачено, алмазы в вашем кошельке'
      if (seatOf(playerId)) return 'Вы уже сидите за этим столом'
      if (table.seats.some((one) => one.seat === seat)) return 'Это место уже занято'
      if (seat >= table.max_players) return 'Такого места нет'
      table.seats.push({
        ...personOf(playerId),
        seat,
        stack: chips,
        isOut: false,
        notes: {},
        rebuyUntil: null,
      })
      table.seats.sort((one, other) => one.seat - other.seat)
      return null
    },
    // During a hand he is only marked, because closeHand needs his seat to write the result;
    // between hands he goes at once.
    async leave(_, playerId) {
      leaving.add(playerId)
      const is_waiting = table.current_hand_id !== null
      if (!is_waiting) settle()
      return { error: null, paid: null, is_waiting }
    },
    async noteFarewell(_, playerId, text) {
      farewells.set(playerId, text)
    },
    async takeFarewell(_, playerId) {
      const text = farewells.get(playerId) ?? null
      farewells.delete(playerId)
      return text
    },
    async openHand() {
      settle()
      // Of three seats with two out only one counts, so no hand begins and the id stays null.
      const isEnough = table.seats.filter(({ isOut }) => !isOut).length > 1
      table.current_hand_id = isEnough ? randomUUID() : null
      return copy()
    },
    async closeHand(id, hand) {
      // A player without a seat makes the hand void: the stacks stay as they were before it.
      if (!hand.players.every(({ player_id }) => seatOf(player_id))) {
        settle()
        return null
      }
      for (const { player_id, stack_end } of hand.players) {
        const seat = seatOf(player_id)
        // Whoever has lost everything goes on with as much as before.
        if (seat) Object.assign(seat, { stack: stack_end || chips })
      }
      // For somebody without a seat the update lands in an object that nobody keeps.
      for (const { player_id, status, notes } of hand.seats)
        Object.assign(seatOf(player_id) ?? {}, { isOut: status !== 'active', notes })
      // A bomb pot leaves the roles of the last ordinary hand in place.
      if (!hand.setup.bombPot)
        table.last = {
          button: hand.dealer_seat ?? 0,
          smallBlind: hand.small_blind_seat ?? 0,
          bigBlind: hand.big_blind_seat ?? 0,
        }
      if (keepsHands) hands.push({ id, ...hand })
      settle()
      return copy()
    },
    async noteSeats(_, seats) {
      for (const { player_id, status, notes } of seats)
        Object.assign(seatOf(player_id) ?? {}, { isOut: status !== 'active', notes })
    },
    findSeat: async () => ({ table_id: null, seat_number: null, finish_position: null }),
    async change(_, changes) {
      Object.assign(table, changes)
    },
  }
}
