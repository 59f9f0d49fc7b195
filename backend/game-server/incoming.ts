/*
 * Turns the text a client sends into a typed message, or into null if anything about it doesn't
 * fit. A table gives each message type the readers for its members, and only these members are
 * carried over, whatever else was sent.
 */
import type { ActionType, ClientMessages } from '../../src/poker/protocol.ts'

/**
 * Undefined means unreadable and rejects the message; null means left out, and the member is
 * skipped.
 */
type Read = (value: unknown) => unknown

const ACTIONS: readonly ActionType[] = ['fold', 'check', 'call', 'bet', 'raise', 'allin']
const LONGEST_CHAT = 200

/**
 * Takes 0 and 5, but not -1, 2.5 or the text "5".
 */
const whole: Read = (value) => (Number.isSafeInteger(value) && Number(value) >= 0 ? value : undefined)
/**
 * Never rejects: anything but true, even a missing member, counts as false.
 */
const flag: Read = (value) => value === true
const words: Read = (value) =>
  typeof value === 'string' && value.trim() ? value.trim().slice(0, LONGEST_CHAT) : undefined
const action: Read = (value) => ACTIONS.find((one) => one === value)
const members: Read = (value) => (typeof value === 'object' && value !== null ? value : undefined)
const names: Read = (value) =>
  Array.isArray(value) && value.every((one) => typeof one === 'string') ? value : undefined
const optional =
  (read: Read): Read =>
  (value) =>
    value === undefined || value === null ? null : read(value)

/** How each member of a message is read. What can't be read makes the whole message unreadable. */
const MEMBERS = {
  ping: {},
  get_state: {},
  reconnect_request: {},
  join_table: { seatNumber: whole },
  leave_table: {},
  action: { actionType: action, amount: optional(whole), turn: optional(whole) },
  sit_out: {},
  sit_in: { postDead: flag, waitForBB: flag },
  add_chips: {},
  tournament_rebuy: {},
  set_auto_post_blinds: { enabled: flag },
  straddle_request: {},
  bomb_pot_vote: { accept: flag },
  run_it_twice_vote: { accept: flag },
  update_table_settings: { settings: members, changed: optional(names) },
  chat: { message: words },
  subscribe: {},
  sync_players: {},
  reload_players: {},
} satisfies { [Type in keyof ClientMessages]?: { [Member in keyof ClientMessages[Type]]: Read } }

export type Known = keyof typeof MEMBERS
export type Incoming<Type extends Known = Known> = {
  [One in Type]: { type: One } & ClientMessages[One]
}[Type]

/** A client's message with the members that belong to it and no others; null for anything else. */
export function readIncoming(text: string): Incoming | null {
  let sent: unknown
  try {
    sent = JSON.parse(text)
  } catch {
    return null
  }
  if (typeof sent !== 'object' || sent === null) return null
  const { type, data, ...members } = sent as Record<string, unknown>
  // Only the table's own keys count, so inherited names such as toString are no message types.
  if (typeof type !== 'string' || !Object.hasOwn(MEMBERS, type)) return null
  // Members may stand beside the type or inside data; where both have one, data wins. Spreading
  // null adds nothing.
  const given: Record<string, unknown> = { ...members, ...(typeof data === 'object' ? data : null) }
  const message: Record<string, unknown> = { type }
  for (const [name, read] of Object.entries<Read>(MEMBERS[type as Known])) {
    const value = read(given[name])
    if (value === undefined) return null
    if (value !== null) message[name] = value
  }
  return message as unknown as Incoming
}
