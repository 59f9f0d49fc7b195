import type { Tables } from '@/core/backend/database.types.ts'
import { sum } from '@/core/sum.ts'
import {
  addonChips,
  addonCount,
  reentryChips,
  reentryCount,
  type SoldEntry,
  termsOf,
} from '../../record/fields.ts'
import { isLive } from '../../record/statuses.ts'

/** Confirmed and not out yet. Only «playing» is written today. */
export const isInPlay = ({ status }: { status: string }) => ['playing', 'active', 'winner'].includes(status)

/** What a player asks for and the director decides. */
export interface PendingRequests {
  pending_reentry: boolean | null
  pending_reentry_at: string | null
  pending_addon: boolean | null
  pending_addon_at: string | null
}

export interface PlayedEntry extends PendingRequests, SoldEntry {
  status: string
  chips: number | null
}

/** Two add-on sets asked for at once: the time of a re-entry that nobody asked for marks them. */
export const isDoubleAddonRequest = (entry: PendingRequests) =>
  Boolean(entry.pending_addon && !entry.pending_reentry && entry.pending_reentry_at)

/** Add-on sets that the player asks for. */
export const requestedSets = (entry: PendingRequests) =>
  isDoubleAddonRequest(entry) ? 2 : entry.pending_addon ? 1 : 0

type LateEntry = Pick<Tables<'tournament_registrations'>, 'status' | 'is_own' | 'created_at' | 'answered_at'>
type StartedTournament = Pick<Tables<'tournaments'>, 'status' | 'started_at'>

/** Has entered himself while the others play, and has no seat yet. */
const isLatecomer = ({ status, is_own, created_at }: LateEntry, tournament: StartedTournament) =>
  status === 'registered' &&
  is_own &&
  isLive(tournament.status) &&
  Date.parse(created_at) > Date.parse(tournament.started_at ?? '')

/** He waits for a seat until the director answers. */
export const asksForSeat = (entry: LateEntry, tournament: StartedTournament) =>
  isLatecomer(entry, tournament) && !entry.answered_at

/** The director has answered that he sits down when he comes. */
export const isSeatedLater = (entry: LateEntry, tournament: StartedTournament) =>
  isLatecomer(entry, tournament) && Boolean(entry.answered_at)

/** Whether the player asks the director for anything. */
export const hasRequest = (entry: PendingRequests & LateEntry, tournament: StartedTournament) =>
  Boolean(entry.pending_reentry || entry.pending_addon) || asksForSeat(entry, tournament)

/** Nothing but a re-entry is sold to somebody who is out: without a seat he has no use for chips. */
export const needsReentry = ({ status }: { status: string }) => status === 'eliminated'

/** Stands where others have to pay. */
export const WITH_TICKET = '🎟️ Вход по билету'

/** Stands in the address while the list of requests is open. */
export const OPEN_REQUESTS = 'requests'

/** What a player's own screen writes to ask for an entry. */
export const ENTRY_REQUESTS = {
  reentry: (at: string) => ({ pending_reentry: true, pending_reentry_at: at }),
  addon: (at: string) => ({ pending_reentry_at: null, pending_addon: true, pending_addon_at: at }),
  reentryAndAddon: (at: string) => ({
    pending_reentry: true,
    pending_reentry_at: at,
    pending_addon: true,
    pending_addon_at: at,
  }),
  doubleAddon: (at: string) => ({
    pending_reentry: false,
    pending_reentry_at: at,
    pending_addon: true,
    pending_addon_at: at,
  }),
} satisfies Record<string, (at: string) => Partial<PendingRequests>>

type Request = 'reentry' | 'addon'

/** An answered request leaves no trace, and the other one stays as it was asked. */
function clearRequests(entry: PendingRequests, answered: Request[]): Partial<PendingRequests> {
  const leavesReentry = entry.pending_reentry && !answered.includes('reentry')
  return {
    ...(answered.includes('addon') && { pending_addon: false, pending_addon_at: null }),
    ...(answered.includes('reentry') && { pending_reentry: false }),
    ...(answered.length && !leavesReentry && { pending_reentry_at: null }),
  }
}

interface Step {
  reentries?: number
  sets?: number
  answers?: Request[]
}

/** What the director sells by himself also answers whoever asks for it, or he would be sold it again. */
const answersAsked = (entry: PendingRequests, sold: Request[]): Request[] =>
  sold.filter((request) => entry[`pending_${request}`])

const STEPS = {
  addReentry: (entry) => ({ reentries: 1, answers: answersAsked(entry, ['reentry']) }),
  undoReentry: () => ({ reentries: -1 }),
  addAddon: (entry) => ({ sets: 1, answers: answersAsked(entry, ['addon']) }),
  undoAddon: () => ({ sets: -1 }),
  addDoubleAddon: (entry) => ({ sets: 2, answers: answersAsked(entry, ['addon']) }),
  addReentryAndAddon: (entry) => ({
    reentries: 1,
    sets: 1,
    answers: answersAsked(entry, ['reentry', 'addon']),
  }),
  cancelAddons: (entry) => ({ sets: -addonCount(entry) }),
  confirmReentryRequest: () => ({ reentries: 1, answers: ['reentry'] }),
  confirmAddonRequest: (entry) => ({ sets: requestedSets(entry), answers: ['addon'] }),
  /** Everything that the player asks for. */
  confirmRequests: (entry) => ({
    reentries: entry.pending_reentry ? 1 : 0,
    sets: requestedSets(entry),
    answers: ['reentry', 'addon'],
  }),
  /** Who stays out needs no add-on either. */
  rejectReentryRequest: (entry) => ({
    answers: needsReentry(entry) ? answersAsked(entry, ['reentry', 'addon']) : ['reentry'],
  }),
  rejectAddonRequest: () => ({ answers: ['addon'] }),
  rejectRequests: () => ({ answers: ['reentry', 'addon'] }),
} satisfies Record<string, (entry: PlayedEntry) => Step>

export type EntryOperation = keyof typeof STEPS

/** Grants all that one player asks for, by the name of just that. */
export const getGrant = (entry: PendingRequests): EntryOperation => {
  if (entry.pending_reentry && entry.pending_addon) return 'confirmRequests'
  return entry.pending_reentry ? 'confirmReentryRequest' : 'confirmAddonRequest'
}

/** The columns of an entry that an operation writes. */
export interface EntryChange extends Partial<PendingRequests> {
  status?: 'registered' | 'playing' | 'eliminated'
  chips?: number
  counted_chips?: number | null
  reentries?: number
  additional_sets?: number
  seat_number?: number | null
  final_position?: number | null
  eliminated_at?: string | null
  answered_at?: string | null
}

type EntryChips = Parameters<typeof reentryChips>[0] & Parameters<typeof addonChips>[0]

/** Back among the players; his old place and seat may be someone else's by now. */
export const RESTORED = {
  status: 'playing',
  final_position: null,
  eliminated_at: null,
  seat_number: null,
} satisfies EntryChange

/** How many entries and sets somebody has after an operation, and the chips that it brings him or takes from him. */
function sell(entry: PlayedEntry, tournament: EntryChips, step: Step, chipsWhenUnset: number) {
  const taken = { reentries: reentryCount(entry), sets: addonCount(entry) }
  const reentries = Math.max(0, taken.reentries + (step.reentries ?? 0))
  const sets = Math.max(0, taken.sets + (step.sets ?? 0))
  /** Whoever gives something back gives the chips that he got for it. */
  const chipsFor = (reentries: number, sets: number) =>
    sum(termsOf(entry, 'reentry_chips', reentries, reentryChips(tournament) || chipsWhenUnset)) +
    sum(termsOf(entry, 'additional_chips', sets, addonChips(tournament) || chipsWhenUnset))
  const chips = chipsFor(reentries, sets) - chipsFor(taken.reentries, taken.sets)
  return { reentries, sets, chips, isReentry: reentries > taken.reentries }
}

/** Chips that an operation brings. What a smaller stack can't give back comes from the others. */
export const chipsOf = (
  entry: PlayedEntry,
  tournament: EntryChips,
  operation: EntryOperation,
  chipsWhenUnset = 0,
) => sell(entry, tournament, STEPS[operation](entry), chipsWhenUnset).chips

/**
 * What to write for a re-entry, an add-on or the answer to a request. The older counters follow in
 * the database. `chipsWhenUnset` is what an entry brings in a tournament that doesn't say.
 */
export function changeEntry(
  entry: PlayedEntry,
  tournament: EntryChips,
  operation: EntryOperation,
  chipsWhenUnset = 0,
): EntryChange {
  const step: Step = STEPS[operation](entry)
  const { reentries, sets, chips, isReentry } = sell(entry, tournament, step, chipsWhenUnset)
  return {
    ...(step.reentries && { reentries }),
    ...(step.sets && { additional_sets: sets }),
    ...((step.reentries || step.sets) && { chips: Math.max(0, (entry.chips ?? 0) + chips) }),
    ...clearRequests(entry, step.answers ?? []),
    ...(entry.status === 'eliminated' && isReentry && RESTORED),
  }
}

export const answersRequest = (entry: PlayedEntry, operation: EntryOperation) =>
  Boolean((STEPS[operation](entry) as Step).answers?.length)

/** Whether an operation lets the player buy back in, so that somebody has just knocked him out. */
export const addsReentry = (entry: PlayedEntry, operation: EntryOperation) =>
  (STEPS[operation](entry) as Step).reentries === 1

/** The player has come. His stack stays unless he has none, or all start afresh. */
export const confirmEntry = (
  entry: { chips: number | null },
  tournament: { starting_chips: number },
  startsAfresh = false,
): EntryChange => ({
  status: 'playing',
  ...((startsAfresh || !entry.chips) && { chips: tournament.starting_chips }),
})
