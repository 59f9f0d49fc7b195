import { nameKey } from '@/core/same-name.ts'
import { findDoubt, whoIsMeant } from '@/core/who-is-meant.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import type { Aside, TypedPerson } from './typed-people.ts'

/** Marks addresses that nobody can receive mail at: the director knew only the player's name. */
const PLACEHOLDER_EMAIL_DOMAIN = 'players.tavrello.invalid'

export const makePlaceholderEmail = (name: string) =>
  `${name.trim().toLowerCase().replace(/\s+/g, '.')}@${PLACEHOLDER_EMAIL_DOMAIN}`

export type NameOutcome =
  | 'known player'
  | 'new player'
  | 'repeated'
  | 'already registered'
  /** Several have that name, or one may be meant. */
  | 'asked'
  /** The database has not yet said whose name it is. */
  | 'sought'
  /** A number stands alone, and nobody has it. */
  | 'nameless'
  | Aside

/** Somebody to enter, as he was typed. */
export interface NamedPerson extends TypedPerson {
  /** Names him among those who were typed with him. */
  key?: string
  /** Somebody of this name stands before him. */
  repeats?: boolean
  /** Who was chosen for him, be it the id of somebody new. */
  player_id?: string
}

export interface NamedEntry extends NamedPerson {
  outcome: NameOutcome
  /** Who it may be. */
  found: readonly KnownPlayer[]
  /** Whom he is taken for; null for somebody new, undefined while that isn't known. */
  player: KnownPlayer | null | undefined
}

/** Where and how somebody comes in. */
export interface Place {
  chips?: number
  seat_number?: number | null
  /** He comes while the others play, and sits down by lot where no seat is named. */
  is_playing?: boolean
}

/** Somebody who was entered by name and isn't in yet: the director has to say who he is, or to try again. */
export interface OpenName {
  id: string
  line: NamedEntry
  place: Place
  /** Why he has to try again. */
  reason?: string
}

interface Field {
  /** Who each of them may be. Undefined until they are looked up. */
  found: readonly (readonly KnownPlayer[])[] | undefined
  registeredIds: Iterable<string>
}

/** The same number in any form. */
const phoneKey = (phone = '') => phone.replace(/\D/g, '').slice(-10)

/** What becomes of each: a person is entered once. */
export function planNamedEntries(people: readonly NamedPerson[], field: Field): NamedEntry[] {
  const registered = new Set(field.registeredIds)
  const seen = new Set<string>()
  /** The numbers of those who are new, by their names. */
  const numbers = new Map<string, string[]>()
  function isRepeated({ name, phone, player_id }: NamedPerson, player: KnownPlayer | null | undefined) {
    const id = player?.id ?? player_id
    if (id) return seen.size === seen.add(id).size
    const same = numbers.get(nameKey(name)) ?? []
    const number = phoneKey(phone)
    numbers.set(nameKey(name), [...same, number])
    // Two of one name with numbers of their own are two people.
    return same.some((other) => !other || !number || other === number)
  }
  function decide(person: NamedPerson, player: KnownPlayer | null | undefined): NameOutcome {
    if (!person.name && !player) return player === null ? 'nameless' : 'sought'
    if (isRepeated(person, player)) return 'repeated'
    if (player && registered.has(player.id)) return 'already registered'
    return player ? 'known player' : player === null ? 'new player' : 'sought'
  }
  const sought = people.map((person, index) => {
    const found = field.found?.[index]?.map((player) =>
      registered.has(player.id) ? { ...player, note: 'уже зарегистрирован' } : player,
    )
    const player = found && whoIsMeant({ found, chosen: person.player_id })
    return { ...person, found, player }
  })
  const meant = new Set(sought.map(({ player }) => player?.id))
  return sought.map(({ found, player, ...person }) => {
    // «Пятница» may be a member's name after all.
    const isAside = person.aside && !(person.aside === 'nobody' && !person.remark && player?.is_member)
    const isAsked = found && (player === undefined || findDoubt({ found, chosen: person.player_id }, meant))
    const outcome = (isAside && person.aside) || (isAsked ? 'asked' : decide(person, player))
    return { ...person, found: found ?? [], player: isAsked ? undefined : player, outcome }
  })
}
