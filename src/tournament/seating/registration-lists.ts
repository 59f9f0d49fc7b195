/** Marks addresses that nobody can receive mail at: the director knew only the player's name. */
export const PLACEHOLDER_EMAIL_DOMAIN = 'players.tavrello.invalid'

export const makePlaceholderEmail = (name: string) =>
  `${name.trim().toLowerCase().replace(/\s+/g, '.')}@${PLACEHOLDER_EMAIL_DOMAIN}`

/** One name a line; empty lines are none. */
export const parseNameList = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean)

interface NameRule {
  /** «иван петров» is «Иван Петров». */
  ignoresCase: boolean
}

const toKey = (name: string, { ignoresCase }: NameRule) => (ignoresCase ? name.toLocaleLowerCase('ru') : name)

/** The one player of that name. Several are nobody in particular, so the name then stands for a new player. */
function findPlayerByName<T extends { name: string }>(
  name: string,
  players: T[],
  rule: NameRule,
): T | undefined {
  const namesakes = players.filter((player) => toKey(player.name, rule) === toKey(name, rule))
  return namesakes.length === 1 ? namesakes[0] : undefined
}

export type NameOutcome =
  | { kind: 'known player'; playerId: string }
  | { kind: 'new player' }
  | { kind: 'repeated' }
  | { kind: 'already registered' }
  | { kind: 'tournament full' }

export interface NamedEntry {
  name: string
  outcome: NameOutcome
}

interface Field extends NameRule {
  /** Players who have one of the names. */
  players: { id: string; name: string }[]
  registeredIds: Iterable<string>
  freePlaces: number
}

/** What becomes of each name: a person is entered once, and nobody after the last free place. */
export function planNamedEntries(names: string[], field: Field): NamedEntry[] {
  const registered = new Set(field.registeredIds)
  const seen = new Set<string>()
  let free = field.freePlaces
  const decide = (name: string): NameOutcome => {
    if (free <= 0) return { kind: 'tournament full' }
    const key = toKey(name, field)
    if (seen.has(key)) return { kind: 'repeated' }
    seen.add(key)
    const player = findPlayerByName(name, field.players, field)
    if (player && registered.has(player.id)) return { kind: 'already registered' }
    free--
    return player ? { kind: 'known player', playerId: player.id } : { kind: 'new player' }
  }
  return names.map((name) => ({ name, outcome: decide(name) }))
}
