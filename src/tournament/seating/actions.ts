import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { type RefObject, useMemo, useRef } from 'react'
import { backendClient } from '@/core/backend-client.ts'
import type { Json, Tables } from '@/core/database.types.ts'
import { invokeEdgeFunctionWithRetry } from '@/core/functions.ts'
import type { Texts } from '@/core/use-action.ts'
import { answerOf, Refused } from '@/core/write.ts'
import { toast } from '@/ui/toast.ts'
import { changeEntry, confirmEntry, type EntryChange, type EntryOperation, RESTORED } from './entries.ts'
import type { EntryTexts } from './entry-texts.ts'
import { createEntryWriter } from './entry-writer.ts'
import { eliminate, recomputePlaces, withEntryChanges } from './places.ts'
import { type Registration, registrationsKey } from './queries.ts'
import { type SeatChange, withSeatChanges } from './seating.ts'
import { findPlace } from './seats.ts'

/** How a panel differs from the others that do the same work. */
export interface EntryRules {
  texts: EntryTexts
  /** Chips that a granted request brings in a tournament that doesn't say. */
  grantedWhenUnset?: number
  /** Several who are confirmed together get the starting stack, whatever they had. */
  manyStartAfresh?: boolean
}

interface Desk extends EntryRules {
  tournament: Tables<'tournaments'>
}

/** Somebody to enter: a known player by id, anybody else by name. */
export interface NewEntry {
  player_id?: string
  name?: string
  email?: string
  phone?: string | null
  telegram?: string | null
  chips?: number
  seat_number?: number | null
}

export interface EntryOutcome {
  player_id: string | null
  /** Why he was not entered; null when he was. */
  error: string | null
}

/** A change as it was decided on what the screen shows. */
interface Step {
  entry: Registration
  change: EntryChange
  /** Columns that must still be as shown. */
  seen: readonly (keyof Registration)[]
  /** The stack grew by so many chips; without it, `change.chips` is a counted stack. */
  gained?: number
  knockerId?: string | null
}

const ENTRIES_SEEN = ['status', 'reentries', 'additional_sets'] as const
const REQUESTS_SEEN = [
  ...ENTRIES_SEEN,
  'pending_reentry',
  'pending_reentry_at',
  'pending_addon',
  'pending_addon_at',
] as const

function toWire({ entry, change: { chips, ...changes }, seen, gained, knockerId }: Step) {
  return {
    id: entry.id,
    seen: Object.fromEntries(seen.map((column) => [column, entry[column]])),
    changes: gained === undefined && chips !== undefined ? { ...changes, chips } : changes,
    gained,
    knocker_id: knockerId,
  }
}

function applySteps(entries: Registration[], steps: Step[]): Registration[] {
  const after = withEntryChanges(entries, new Map(steps.map(({ entry, change }) => [entry.id, change])))
  return steps.some(({ change }) => change.status) ? withEntryChanges(after, recomputePlaces(after)) : after
}

/** The registering procedure speaks to programs. */
const REFUSALS: Record<string, string> = {
  'Already registered': 'Игрок уже зарегистрирован',
  'Tournament is full': 'Достигнуто максимальное количество игроков',
}

const nameOf = (entry: Registration | undefined) => entry?.player?.name ?? 'Игрок'

function createEntryActions(queries: QueryClient, desk: RefObject<Desk>) {
  const tournamentId = () => desk.current.tournament.id
  const write = createEntryWriter(queries, tournamentId)
  const placeOf = (seat: number | null | undefined) =>
    findPlace(seat, desk.current.tournament.players_per_table ?? undefined)

  async function sendPeople(people: NewEntry[], ignoresCase = false): Promise<EntryOutcome[]> {
    const outcomes = await answerOf(
      backendClient.rpc('register_players', {
        p_tournament_id: tournamentId(),
        p_people: people as Json[],
        p_ignores_case: ignoresCase,
      }),
    )
    return outcomes.map(({ player_id, error }) => ({ player_id, error: error && (REFUSALS[error] ?? error) }))
  }

  /** Gives the number of entries that were changed. */
  async function change(deed: keyof EntryTexts, steps: Step[]): Promise<number | undefined> {
    const { done, failed } = desk.current.texts[deed]
    return write({
      deed: `${deed} ${steps.map(({ entry }) => entry.id)}`,
      expected: (entries) => applySteps(entries, steps),
      async send() {
        const p_changes = steps.map(toWire) as Json
        const changes = { p_tournament_id: tournamentId(), p_changes }
        return (await answerOf(backendClient.rpc('change_entries', changes))).length
      },
      done(count) {
        const missed = steps.length - count
        if (missed)
          toast.warning(`Другой директор успел раньше: ${missed}`, 'Эти записи остались без изменений')
        const [first] = steps
        const to = placeOf(first?.change.seat_number)
        return done({ name: nameOf(first?.entry), chips: first?.gained ?? 0, count, to })
      },
      failed,
    })
  }

  function operate(operation: EntryOperation, entries: Registration[], knockerId?: string | null) {
    const { tournament, grantedWhenUnset } = desk.current
    const isAnswer = /^(grant|refuse)/.test(operation)
    const steps = entries.map((entry): Step => {
      const written = changeEntry(entry, tournament, operation, isAnswer ? grantedWhenUnset : 0)
      const gained = (written.chips ?? entry.chips) - entry.chips
      return { entry, change: written, seen: isAnswer ? REQUESTS_SEEN : ENTRIES_SEEN, gained, knockerId }
    })
    return change(operation, steps)
  }

  return {
    /** A re-entry, an add-on or the answer to a request; with the knocker where a bounty hangs on it. */
    change: (entry: Registration, operation: EntryOperation, knockerId?: string | null) =>
      operate(operation, [entry], knockerId),

    /** Answers several requests at once. */
    changeMany: (entries: Registration[], operation: EntryOperation) => operate(operation, entries),

    /** They have come and are in play. */
    confirm(entries: Registration[]) {
      const { tournament, manyStartAfresh } = desk.current
      const isMany = entries.length > 1
      const steps = entries.map((entry): Step => {
        const confirmed = confirmEntry(entry, tournament, isMany && manyStartAfresh)
        return { entry, change: confirmed, seen: ['status'] }
      })
      return change(isMany ? 'confirmMany' : 'confirm', steps)
    },

    /** The stack as the director counted it. */
    setChips: (entry: Registration, chips: number) =>
      change('setChips', [{ entry, change: { chips }, seen: ['status'] }]),

    /** Back among the players, on a seat if there is one for him. */
    restore: (entry: Registration, seat: number | null = null) =>
      change('restore', [{ entry, change: { ...RESTORED, seat_number: seat }, seen: ['status'] }]),

    /** Gives the place. */
    eliminate(entry: Registration, knockerId?: string | null) {
      const { done, failed } = desk.current.texts.eliminate
      return write({
        deed: `eliminate ${entry.id}`,
        expected: (entries) => eliminate(entries, entry.id, new Date().toISOString()),
        send: () =>
          answerOf(
            backendClient.rpc('eliminate_player', {
              p_tournament_id: tournamentId(),
              p_player_id: entry.player_id,
              p_knocker_id: knockerId,
            }),
          ),
        done: () => done({ name: nameOf(entry), chips: 0, count: 1 }),
        failed,
      })
    },

    /** Entries of people who didn't come. Gives the waiting players who are offered their places. */
    remove(entries: Registration[]) {
      const { done, failed } = desk.current.texts.remove
      const ids = entries.map((entry) => entry.id)
      return write({
        deed: `remove ${ids}`,
        expected: (shown) => shown.filter((entry) => !ids.includes(entry.id)),
        async send() {
          const offered: string[] = []
          for (const id of ids) {
            const removal = backendClient.rpc('remove_tournament_registration', { p_registration_id: id })
            offered.push(...((await answerOf(removal)).offered_to ?? []))
          }
          return offered
        },
        done: () => done({ name: nameOf(entries[0]), chips: 0, count: ids.length }),
        failed,
      })
    },

    /** Enters people in their order and gives the outcome of each. */
    register: (people: NewEntry[], texts: Texts<EntryOutcome[]>, ignoresCase?: boolean) =>
      write({ ...texts, deed: 'register', send: () => sendPeople(people, ignoresCase) }),

    /** Enters one person, or says why not. */
    registerOne: (person: NewEntry, texts: Texts<EntryOutcome>, ignoresCase?: boolean) =>
      write({
        ...texts,
        deed: `register ${person.player_id ?? person.name}`,
        async send() {
          const [outcome] = await sendPeople([person], ignoresCase)
          if (!outcome || outcome.error) throw new Refused(outcome?.error ?? undefined)
          return outcome
        },
      }),

    /** Seats many at once, all or nobody; nobody either when one of them sits elsewhere than the screen shows. */
    assignSeats(changes: SeatChange[], texts: Texts<true>, playersPerTable?: number) {
      const shown = queries.getQueryData<Registration[]>(registrationsKey(tournamentId())) ?? []
      const seats = new Map(shown.map((entry) => [entry.player_id, entry.seat_number ?? 0]))
      const p_seats = changes.map((change) => ({ ...change, from_seat: seats.get(change.player_id) }))
      return write({
        ...texts,
        deed: 'seats',
        expected: (entries) => withSeatChanges(entries, changes),
        async send() {
          await answerOf(
            backendClient.rpc('assign_tournament_seats', {
              p_tournament_id: tournamentId(),
              p_seats: p_seats as Json,
              p_players_per_table: playersPerTable,
            }),
          )
          return true as const
        },
      })
    },

    /** Moves a player from where the screen shows him. */
    move(entry: Registration, seat: number) {
      const { done, failed } = desk.current.texts.move
      const [from, to] = [placeOf(entry.seat_number), placeOf(seat)]
      return write({
        deed: `seat ${entry.id}`,
        done: () => done({ name: nameOf(entry), chips: 0, count: 1, from, to }),
        failed,
        expected: (entries) => withSeatChanges(entries, [{ player_id: entry.player_id, seat_number: seat }]),
        async send() {
          await answerOf(
            backendClient.rpc('move_player_seat', {
              p_tournament_id: tournamentId(),
              p_player_id: entry.player_id,
              p_seat_number: seat,
              p_from_seat: entry.seat_number ?? 0,
            }),
          )
          return true as const
        },
      })
    },

    /** Gives those who are out their places anew, by the time at which they went. */
    rankPlayers: (texts: Texts<true>) =>
      write({
        ...texts,
        deed: 'places',
        async send() {
          await answerOf(
            backendClient.rpc('calculate_final_positions', { tournament_id_param: tournamentId() }),
          )
          return true as const
        },
      }),

    /** Ends the tournament: places, results and ratings are stored together. Doing it again changes nothing. */
    finish: () =>
      write({
        deed: 'finish',
        async send() {
          const request = { tournament_id: tournamentId(), finish: true }
          const { data, error } = await invokeEdgeFunctionWithRetry('calculate-elo', request)
          if (typeof data?.error === 'string') throw new Refused(data.error)
          if (error) throw error
          return true
        },
        done: ['Турнир завершен', 'Рейтинги обновлены'],
        failed: 'Не удалось завершить турнир',
      }),
  }
}

export type EntryActions = ReturnType<typeof createEntryActions>

/**
 * What directors do to a tournament's entries. Each deed shows at once, says how it ended, never throws and
 * gives undefined after a failure. The functions stay the same while the tournament changes, so that rows
 * needn't be drawn anew. A button that shows its waiting wraps one in `useAction`.
 */
export function useEntryActions(tournament: Tables<'tournaments'>, rules: EntryRules): EntryActions {
  const queries = useQueryClient()
  const desk = useRef<Desk>({ ...rules, tournament })
  desk.current = { ...rules, tournament }
  return useMemo(() => createEntryActions(queries, desk), [queries])
}
