import { plainText } from '@/ui/search.ts'

/** Marks addresses that nobody can receive mail at: the director knew only the player's name. */
export const PLACEHOLDER_EMAIL_DOMAIN = 'players.tavrello.invalid'

export const makePlaceholderEmail = (name: string) =>
  `${name.trim().toLowerCase().replace(/\s+/g, '.')}@${PLACEHOLDER_EMAIL_DOMAIN}`

/** «2. Анна», «2) Анна» or «• Анна»: how lists begin their lines. */
const LINE_START = /^\s*(\d+\s*[.)]|[-–—•·*])\s*/
/** «Анна,» or «Анна ✅»: what is left behind a name that was copied or ticked off. */
const LINE_END = /(?:[\s,;✓✔☑✅]|\uFE0F)+$/u

/** The name that was typed, without its list's signs; empty where a dash or a dot stands for nobody. */
export const readName = (typed: string) => {
  const name = typed.replace(LINE_START, '').replace(LINE_END, '').trim()
  return /[\p{L}\p{N}]/u.test(name) ? name : ''
}

/** One name a line; lines without one are left out. */
export function parseNameList(text: string): string[] {
  const lines = text.split(/\r?\n/).filter((line) => line.trim())
  // A spreadsheet's numbers have no dot behind them.
  const isCounted = lines.length > 1 && lines.every((line, index) => Number.parseInt(line, 10) === index + 1)
  return lines.map((line) => readName(isCounted ? line.replace(/^\s*\d+[.)]?/, '') : line)).filter(Boolean)
}

export type NameOutcome =
  | 'known player'
  | 'new player'
  | 'repeated'
  | 'already registered'
  | 'tournament full'
  /** The database has not yet said whose name it is. */
  | 'sought'

export interface NamedEntry {
  name: string
  outcome: NameOutcome
}

interface Field {
  /** The players whom the names mean, in their order; null for new ones. Undefined until they are looked up. */
  players: readonly (string | null)[] | undefined
  registeredIds: Iterable<string>
  freePlaces: number
}

/** What becomes of each name: a person is entered once, and nobody after the last free place. */
export function planNamedEntries(names: readonly string[], field: Field): NamedEntry[] {
  const registered = new Set(field.registeredIds)
  const seen = new Set<string>()
  let free = field.freePlaces
  const decide = (name: string, player: string | null | undefined): NameOutcome => {
    if (free <= 0) return 'tournament full'
    const person = player ?? plainText(name)
    if (seen.has(person)) return 'repeated'
    seen.add(person)
    if (player && registered.has(player)) return 'already registered'
    free--
    return player ? 'known player' : player === null ? 'new player' : 'sought'
  }
  return names.map((name, index) => ({ name, outcome: decide(name, field.players?.[index]) }))
}
