import type { ClientMessage } from '../../protocol.ts'
import { firstOf, isSource, normalizeCardList, readNumber, readText, type Source } from './reading.ts'
import { mergeTableState, SHOWDOWN_HOLD_MS, type TablePlayer, type TableState } from './snapshot.ts'
import type { TableMemory, TableView } from './table-view.ts'

/** What this device tells itself for later; everything else comes from the server. */
export type OwnEvent =
  | { type: 'clear'; values: Partial<TableView> }
  | { type: 'clear_showdown'; showdown: number }
  | { type: 'turn_over'; key: string }
  /** With a turn: only if it still goes on. */
  | { type: 'ask'; message: ClientMessage; turn?: string }

export type TableEvent = OwnEvent | Source

export interface Later {
  afterMs: number
  event: OwnEvent
}

export interface Followed {
  view: TableMemory
  later: Later[]
  send: ClientMessage[]
}

export interface Step {
  view: TableMemory
  now: number
  later(afterMs: number, event: OwnEvent): void
  clear(afterMs: number, values: Partial<TableView>): void
}

export type Change = Partial<TableMemory>
export type Handler = (message: Source, step: Step) => Change | undefined

/** Some servers pack what they say. */
export const unpack = (message: Source) => (isSource(message.data) ? message.data : message)

export const ownId = (message: Source) =>
  firstOf(message, 'data.playerId data.player_id playerId player_id', readText)

export const onTable = (
  { view }: Step,
  change: (state: TableState) => Partial<TableState>,
): Change | undefined =>
  view.tableState ? { tableState: { ...view.tableState, ...change(view.tableState) } } : undefined

export const onPlayer = (step: Step, id: string | undefined, changes: Partial<TablePlayer>) =>
  onTable(step, ({ players }) => ({
    players: players.map((player) => (player.playerId === id ? { ...player, ...changes } : player)),
  }))

/** Own cards and seat lie beside the table, or at the own place there. */
export function takeOwn(snapshot: unknown, { view }: Step): Change {
  const players = isSource(snapshot) && Array.isArray(snapshot.players) ? snapshot.players : []
  const mine =
    view.playerId && players.find((entry) => firstOf(entry, 'playerId id', readText) === view.playerId)
  const named = isSource(snapshot) && snapshot.mySeat !== undefined
  const seat =
    firstOf(snapshot, 'mySeat', readNumber) ?? firstOf(mine, 'seatNumber seat_number seat', readNumber)
  const isDealt = isSource(snapshot) && Array.isArray(snapshot.myCards)
  const cards =
    firstOf(snapshot, 'myCards', normalizeCardList) ?? firstOf(mine, 'holeCards cards', normalizeCardList)
  return {
    ...((seat !== undefined || named) && { mySeat: seat ?? null }),
    ...((cards || isDealt) && { myCards: cards ?? [] }),
  }
}

export function takeSnapshot({ state }: Source, step: Step): Change | undefined {
  if (!isSource(state)) return undefined
  const { view, now } = step
  const tableState = mergeTableState(view.tableState, state, view.tableId, now, view)
  const heldMs = view.showdownAt + SHOWDOWN_HOLD_MS - now
  // The hand is over, but its result is still being looked at; afterwards nothing may come by itself.
  if (heldMs > 0 && tableState.phase === 'showdown' && !tableState.handId)
    step.later(heldMs, { type: 'ask', message: { type: 'get_state' } })
  return {
    tableState,
    ...takeOwn(state, step),
  }
}

/** A player before he has cards. */
export const FRESH: Partial<TablePlayer> = {
  holeCards: [],
  isWinner: false,
  handName: undefined,
  winningCardIndices: [],
  communityCardIndices: [],
}
