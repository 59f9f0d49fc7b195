/*
 * Makes up, mostly by chance, the arguments that procedures are called with and the values that go
 * into table columns. `takeArguments` sends ids through `kindOf` to learn which table they name,
 * builds JSON from SHAPES and leaves plain types to `plain`. `makeValue` does the same for a
 * column, and `rowOf` uses it to fill JSON with columns of a table. Ids and words come from the
 * Material that the caller hands in, so that ids of one call can belong together. An id or a type
 * that no rule covers throws instead of being passed over.
 */
import { randomUUID } from 'node:crypto'
import type { Chance } from './chance.ts'
import type { Argument, Column, Offers, Procedure } from './offers.ts'

/**
 * The cast widens the narrower pattern type that Node declares for UUIDs to a plain string.
 */
export const newId = () => randomUUID() as string

/** Ids that stand in one row, and so belong together, by the tables whose rows they name. */
export type Thing = Record<string, string>

export type Row = Record<string, unknown>

/** What calls are made of. */
export interface Material {
  chance: Chance
  /** One that is there or was, as it was read. */
  row(table: string): Row | undefined
  /** An id for each kind that a call needs; a call asks for several of one. */
  id(kind: string): string
  /** Names, contacts and whatever else people type. */
  words: readonly string[]
}

/**
 * The offers are handed on because `rowOf` looks up columns there and the shape for waiting
 * changes looks up procedures; the others ignore them.
 */
type Shape = (material: Material, offers: Offers) => unknown

/**
 * Zero and negative amounts stand beside ordinary ones. The last is the largest value of a
 * PostgreSQL integer, so adding even 1 to it in that type overflows.
 */
const NUMBERS = [0, 1, 2, 3, 5, 9, 10, 100, 1000, 5000, -1, -1000, 2_000_000_000, 2_147_483_647]

/** What the ids are called that procedures take. */
const KINDS: [name: RegExp, kind: string][] = [
  [/^accept_from_queue\.p_entry_id$/, 'tournament_queue'],
  [/^open_club\.p_id$|^get_user_clan_id\.p_wanted$|\.\w*(clan|club)\w*$/, 'clans'],
  [/^save_testimonial\.p_id$|_key$|_code$|p_import$|p_proof$/, 'keys'],
  [/^get_poker_hands\.p_before$|hand_id$/, 'poker_hands'],
  [/p_table_id$/, 'poker_tables'],
  [/\.(p_user_id|user_uuid)$/, 'accounts'],
  [/p_registration_id$|p_entry_ids$/, 'tournament_registrations'],
  [/p_result_id$/, 'game_results'],
  [/p_ticket_id$/, 'tournament_tickets'],
  [/\.\w*player_ids?\w*$|p_(knocker|opponent|owner)_id$|p_met_by$|p_without$/, 'players'],
  [/\.\w*tournament_ids?\w*$|p_copied_from$/, 'tournaments'],
]
/**
 * Tested against the procedure's name alone and not anchored, so a match anywhere in it counts.
 */
const ONLINE =
  /online|_poker_|rebuy|late_register|tournament_tables|offline_tickets|test_players|player_tournament_table/

/**
 * The first pattern in KINDS that fits wins, so a new one must stand before any broader one that
 * would also match. Patterns that begin with a dot look only at the argument: `clan` in a
 * procedure's name doesn't make its ids clubs. A `p_tournament_id` gives 'tournaments' for
 * `store_clock`, but 'online_poker_tournaments' for a procedure with `rebuy` in its name.
 */
export function kindOf(procedure: string, { name }: Argument): string {
  const full = `${procedure}.${name}`
  const kind = KINDS.find(([pattern]) => pattern.test(full))?.[1]
  if (!kind) throw new Error(`${full}: say in KINDS of intruders/values.ts which table's rows this id names`)
  return kind === 'tournaments' && ONLINE.test(procedure) ? 'online_poker_tournaments' : kind
}

/** Words that procedures know, by the argument. */
const WORDS: Record<string, string[]> = {
  p_role: ['member', 'owner', 'admin'],
  p_type: ['admin_add', 'admin_remove', 'bonus'],
  p_key: ['rating_system_config', 'poker_table_calibration'],
  p_before: ['/hall.jpg'],
  p_kind: ['clan_invitation', 'invitation_accepted', 'online', 'cash'],
  p_operation: ['add', 'remove', 'set'],
  p_corrected: ['participation_fee', 'starting_chips', 'reentry_fee', 'reentry_chips', 'additional_chips'],
  p_action: ['pause', 'resume', 'end', 'hand_for_hand', 'hands_apart', 'deal'],
}

const number = ({ chance }: Material) => chance.of(NUMBERS)
const word = ({ chance, words }: Material) => chance.of(words)
/**
 * The shape is called anew for each element, so entries of one list get their own ids and words.
 */
const some =
  (shape: Shape, most = 3): Shape =>
  (material, offers) =>
    Array.from({ length: material.chance.below(most + 1) }, () => shape(material, offers))
/**
 * `id` is taken off the material and called on its own, so an implementation mustn't rely on
 * `this`.
 */
const idOf =
  (kind: string): Shape =>
  ({ id }) =>
    id(kind)

/** An object with some of these members. */
const partly =
  (members: Record<string, Shape>, percent = 50): Shape =>
  (material, offers) =>
    Object.fromEntries(
      Object.entries(members).flatMap(([name, shape]) =>
        material.chance.is(percent) ? [[name, shape(material, offers)]] : [],
      ),
    )

/** Some columns of a table, whether accounts may write them or not. */
const rowOf =
  (name: string): Shape =>
  (material, offers) => {
    // An unknown table name gives an empty object and no error, so a misspelt one goes unnoticed.
    const columns = offers.tables.find((table) => table.name === name)?.columns ?? []
    return Object.fromEntries(
      material.chance.some(columns, 6).map((column) => [column.name, makeValue(column, material)]),
    )
  }

const PERSON: Record<string, Shape> = {
  player_id: idOf('players'),
  name: word,
  phone: word,
  email: word,
  telegram: word,
  telegram_username: word,
  rating: number,
  games: number,
  wins: number,
  top3: number,
  updates: ({ chance }) => chance.is(50),
}
/**
 * Levels count up from 1 without gaps and the blinds grow with them: the third has 300 and 600.
 */
const LEVELS: Shape = ({ chance }) =>
  Array.from({ length: 1 + chance.below(4) }, (_, index) => ({
    level: index + 1,
    small_blind: 100 * (index + 1),
    big_blind: 200 * (index + 1),
    duration: chance.of([60, 600, 1200]),
  }))
const TEXTS: Shape = (material) => ({ title: word(material), text: word(material) })

/**
 * Mostly a single counter changes, as in { reentries: 2 }; otherwise it is a random handful of the
 * table's columns. `seen` stays empty, so it claims nothing about what the entry held before.
 */
const ENTRY_CHANGES = some((material, offers) => ({
  id: material.id('tournament_registrations'),
  seen: {},
  changes: material.chance.is(70)
    ? { [material.chance.is(50) ? 'reentries' : 'additional_sets']: material.chance.below(3) }
    : rowOf('tournament_registrations')(material, offers),
  gained: material.chance.is(50) ? number(material) : 0,
  knocker_id: material.chance.is(50) ? material.id('players') : null,
  is_undo: material.chance.is(30),
}))

/** What the lists and records hold that procedures take as JSON. */
const SHAPES: Record<string, Shape> = {
  'add_club_player.p_person': partly(PERSON),
  'assign_tournament_seats.p_seats': some(
    partly({ player_id: idOf('players'), seat_number: number, from_seat: number }, 80),
  ),
  'assign_tournament_seats.p_emptied': some(number),
  'change_blog_post.p_changes': TEXTS,
  'change_blog_post.p_older': () => [],
  'change_club_look.p_changes': TEXTS,
  'change_entries.p_changes': ENTRY_CHANGES,
  'change_shared_setting.p_changes': TEXTS,
  'change_shared_setting.p_defaults': TEXTS,
  'create_online_tournament.p_tournament': (material) => ({ name: word(material), buy_in: 100 }),
  'create_online_tournament.p_levels': LEVELS,
  'find_players.p_people': some(partly(PERSON)),
  'import_club_players.p_people': some(partly(PERSON)),
  'import_ratings.p_rows': some(partly(PERSON, 70)),
  'prepare_end.p_changes': ENTRY_CHANGES,
  'register_players.p_people': some(
    partly({ ...PERSON, chips: number, seat_number: number, is_playing: ({ chance }) => chance.is(70) }),
  ),
  'replace_blind_levels.p_expected': LEVELS,
  'replace_blind_levels.p_levels': LEVELS,
  'replace_tournament_payouts.p_expected': () => null,
  'replace_tournament_payouts.p_payouts': some((material) => ({
    place: 1 + material.chance.below(3),
    percentage: number(material),
    rps_points: number(material),
  })),
  'save_page_content.p_items': some((material) => ({ content_key: 'title', content_value: word(material) })),
  'save_testimonial.p_changes': TEXTS,
  'save_tournament.p_levels': LEVELS,
  'save_tournament.p_settings': (material, offers) => ({
    name: word(material),
    start_time: new Date().toISOString(),
    clan_id: material.id('clans'),
    ...(rowOf('tournaments')(material, offers) as object),
  }),
  'send_waiting_changes.p_changes': some((material, offers) => {
    // A waiting change wraps a call of another procedure, and only those that take a `p_key` are
    // candidates.
    const keyed = offers.procedures.filter(({ takes }) => takes.some(({ name }) => name === 'p_key'))
    const procedure = material.chance.of(keyed)
    // This goes back into `takeArguments`, so the payload follows the same rules as a direct call.
    const payload = procedure && takeArguments(procedure, material, offers)
    // The payload's own `p_key` is drawn separately and needn't equal `id`. Without a procedure
    // the payload is empty.
    return { id: material.id('keys'), action: procedure?.name, payload: Object.fromEntries(payload ?? []) }
  }),
  'store_clock.p_change': partly({
    status: ({ chance }) => chance.of(['running', 'paused', 'finished', 'cancelled', 'registration']),
    // Drawn like the length of LEVELS, so it can be a level that was made there.
    current_level: ({ chance }) => 1 + chance.below(4),
    timer_duration: number,
    timer_remaining: number,
  }),
  'store_clock.p_seen': () => ({}),
}

function momentOf({ chance }: Material) {
  const day = 86_400_000
  // The offset is in days: -1 gives this time yesterday, -400 more than a year ago. If nothing is
  // drawn, it is now.
  return new Date(Date.now() + (chance.of([-400, -30, -1, 0, 1, 30]) ?? 0) * day).toISOString()
}

/** A value of a type that says nothing about whose it is. */
function plain(type: string, name: string, material: Material): unknown {
  const { chance } = material
  // Matching the beginning lets int4, int8 and float8 share one rule.
  if (/^(int|float|numeric)/.test(type)) return number(material)
  if (type === 'bool') return chance.is(50)
  if (/^(timestamp|date)/.test(type)) return momentOf(material)
  // This must come before the rule for text, which would give an ordinary word. The new id makes
  // each endpoint a different one.
  if (name === 'endpoint') return `https://push/${newId()}`
  // Words listed for the argument's name win over the general ones, whichever procedure takes it.
  if (type === 'text') return chance.of(WORDS[name] ?? material.words)
  throw new Error(`${name}: say in plain() of intruders/values.ts what somebody would write into a ${type}`)
}

/**
 * The order matters: a uuid that names a row has a kind and gets an id of that kind, and only one
 * without a kind gets a key. Types that start with an underscore are PostgreSQL's arrays and stay
 * null.
 */
export function makeValue(column: Column, material: Material): unknown {
  if (column.kind) return material.id(column.kind)
  if (column.type === 'uuid') return material.id('keys')
  if (column.type === 'jsonb') return {}
  if (column.type.startsWith('_')) return null
  return column.words ? material.chance.of(column.words) : plain(column.type, column.name, material)
}

/**
 * Gives pairs of name and value in the order in which the procedure takes them. An optional
 * argument that isn't drawn is left out altogether instead of being sent as null.
 */
export function takeArguments(procedure: Procedure, material: Material, offers: Offers): [string, unknown][] {
  const take = (argument: Argument): unknown => {
    if (argument.type === 'uuid') return material.id(kindOf(procedure.name, argument))
    const shape = SHAPES[`${procedure.name}.${argument.name}`]
    // What somebody has decided by: with nothing to compare, he gets further.
    if (argument.name === 'p_seen' && !shape) return null
    // A shape counts only for jsonb; for any other type an entry in SHAPES is ignored.
    if (argument.type !== 'jsonb') return plain(argument.type, argument.name, material)
    if (!shape)
      throw new Error(
        `${procedure.name}.${argument.name}: say in SHAPES of intruders/values.ts what this JSON holds, so that it can be called`,
      )
    return shape(material, offers)
  }
  // Lists get at least one element, and `take` runs for each, so a list of ids can name several
  // rows of one kind.
  return procedure.takes
    .filter(({ isOptional }) => !isOptional || material.chance.is(60))
    .map((argument) => [
      argument.name,
      argument.isList
        ? Array.from({ length: 1 + material.chance.below(3) }, () => take(argument))
        : take(argument),
    ])
}
