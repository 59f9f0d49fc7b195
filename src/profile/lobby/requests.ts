import { openEntries } from '@/tournament/record/entry-windows.ts'
import {
  addonChips,
  addonCount,
  addonFee,
  type EntryCounters,
  type FeeColumns,
  reentryChips,
  reentryCount,
  reentryFee,
} from '@/tournament/record/fields.ts'
import { isLive, isOver } from '@/tournament/record/statuses.ts'
import { formatStack } from '@/tournament/schedule/facts.ts'
import {
  type ENTRY_REQUESTS,
  isDoubleAddonRequest,
  isInPlay,
  type PendingRequests,
} from '@/tournament/seating/entries/entries.ts'
import { formatRubles } from '@/ui/text/format.ts'

/** What a player can ask the director for. */
export type EntryRequest = keyof typeof ENTRY_REQUESTS

type Tournament = Parameters<typeof openEntries>[0] &
  Parameters<typeof reentryChips>[0] &
  Parameters<typeof addonChips>[0] &
  FeeColumns & { status: string }

interface OwnEntry extends PendingRequests, EntryCounters {
  status: string
  seat_number: number | null
  reentry_granted: boolean | null
  addon_granted: boolean | null
}

/** The others play, and he has no seat yet: he has come late or bought a re-entry. Some clubs play without drawn seats. */
export const awaitsSeat = (
  { status }: { status: string },
  entry: Pick<OwnEntry, 'status' | 'seat_number'> & EntryCounters,
  areOthersSeated: boolean,
) =>
  isLive(status) &&
  !entry.seat_number &&
  entry.status !== 'eliminated' &&
  (areOthersSeated || !isInPlay(entry) || reentryCount(entry) > 0)

interface OfferedRequest {
  request: EntryRequest
  label: string
  /** What it costs and brings. */
  note: string
  /** It waits for the director. */
  isPending: boolean
  isEnabled: boolean
}

const priceOf = (fee: number, chips: number, otherwise: string) =>
  fee ? `${formatRubles(fee)} • +${formatStack(chips)}` : otherwise

/**
 * What the player is offered. A request that waits stays in sight when its window has closed. A double add-on
 * is told by the time of a re-entry that nobody asked for, so nothing else can be asked for beside it.
 */
export function listRequests(
  tournament: Tournament,
  entry: OwnEntry,
  areOthersSeated: boolean,
): OfferedRequest[] {
  const open = openEntries(tournament, 'player')
  const plays = isInPlay(entry)
  const isOut = entry.status === 'eliminated'
  const reentry = open.reentry && (plays || isOut) && !awaitsSeat(tournament, entry, areOthersSeated)
  // Chips without a seat are of no use: who is out needs a re-entry first.
  const addon = open.addon && plays
  const doubleAddon = open.doubleAddon && plays
  const both = reentry && open.addon
  const asksReentry = Boolean(entry.pending_reentry)
  const asksAddon = Boolean(entry.pending_addon)
  const asksDouble = isDoubleAddonRequest(entry)
  const asksNothing = !asksReentry && !asksAddon
  const mayTakeAddon = addonCount(entry) === 0
  const [fee, chips] = [addonFee(tournament), addonChips(tournament)]

  const requests: (OfferedRequest & { isShown: boolean })[] = [
    {
      request: 'reentry',
      label: 'Re-entry',
      note: priceOf(reentryFee(tournament), reentryChips(tournament), ''),
      isShown: reentry || asksReentry,
      isPending: asksReentry,
      isEnabled: reentry && !asksReentry && !asksDouble,
    },
    {
      request: 'addon',
      label: 'Доп. Набор',
      note: priceOf(fee, chips, ''),
      isShown: mayTakeAddon && (addon || asksAddon),
      isPending: asksAddon,
      isEnabled: addon && !asksAddon,
    },
    {
      request: 'reentryAndAddon',
      label: 'RE + Доп.',
      note: 'Одним запросом',
      isShown: mayTakeAddon && (both || (asksReentry && asksAddon)),
      isPending: asksReentry && asksAddon,
      isEnabled: both && asksNothing,
    },
    {
      request: 'doubleAddon',
      label: 'x2 Доп. Набор',
      note: priceOf(2 * fee, 2 * chips, 'Двойной аддон'),
      isShown: mayTakeAddon && (doubleAddon || asksDouble),
      isPending: asksDouble,
      isEnabled: doubleAddon && asksNothing,
    },
  ]
  return requests.filter(({ isShown }) => isShown).map(({ isShown: _, ...request }) => request)
}

/** What waits for the director, empty when nothing does. */
export function describePending(entry: PendingRequests): string {
  if (entry.pending_reentry && entry.pending_addon) return 'Re-entry + Доп. набор на рассмотрении'
  if (isDoubleAddonRequest(entry)) return 'x2 Доп. набор на рассмотрении'
  if (entry.pending_reentry) return 'Re-entry на рассмотрении'
  return entry.pending_addon ? 'Доп. набор на рассмотрении' : ''
}

interface Answer {
  label: string
  isGranted: boolean
}

/**
 * What became of the last request; nothing once the tournament is over. What was granted to somebody who is out
 * he has played since.
 */
export function listAnswers({ status }: { status: string }, entry: OwnEntry): Answer[] {
  if (isOver(status)) return []
  const isOut = entry.status === 'eliminated'
  return [
    { label: 'Re-entry', isGranted: entry.reentry_granted },
    { label: 'Доп. набор', isGranted: entry.addon_granted },
  ].filter((answer): answer is Answer => answer.isGranted !== null && !(answer.isGranted && isOut))
}
