/*
 * Joins the common rating settings with one tournament's entries and payouts for the screen that
 * edits them. Edits lie over the stored values as `edited` and `draft`, and players, money, pool,
 * payout rows and scenarios are worked out anew on each render, so a change shows its effect
 * before it is saved. Saving takes a snapshot of both, asks about the shares, writes the settings
 * and then the payouts, and clears what it has stored.
 */
import { useState } from 'react'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { findField } from '../../record/attendance.ts'
import { calculateRpsPool, entryRevenue } from '../../record/money.ts'
import { usePayoutWriter } from '../../structures/actions.ts'
import { confirmShares } from '../../structures/prizes/confirm-shares.ts'
import type { RatingSystemSettings } from '../rating-settings.ts'
import { useRatingSystemConfig } from '../use-rating-settings.ts'
import {
  addPayoutPlace,
  buildRatingScenarios,
  PAYOUT_TEMPLATES,
  type PayoutDraftRow,
  removePayoutPlace,
  updatePayoutRow,
  withRoubles,
} from './tournament-rps.ts'
import { useRatingProfiles } from './use-rating-profiles.ts'

async function readTournamentRps(tournamentId: string) {
  // Entries and payouts are read together and fail together, so the figures don't mix a loaded
  // half with an absent one. The entries are ordered by id, which gives a read in several pages a
  // fixed order.
  const [entries, payouts] = await Promise.all([
    readAllRows(() =>
      backendClient
        .from('tournament_registrations')
        .select(
          'status, seat_number, final_position, reentries, additional_sets, rebuys, addons, ticket_id, earlier_terms',
        )
        .eq('tournament_id', tournamentId)
        .order('id'),
    ),
    unwrap(
      backendClient
        .from('tournament_payouts')
        .select('place, percentage, amount')
        .eq('tournament_id', tournamentId)
        .order('place'),
    ),
  ])
  return { entries, payouts }
}

/**
 * Shared by the query and the payout writer, so both mean the same cached data.
 */
const rpsKey = (tournamentId: string) => ['tournament', tournamentId, 'rps']

type Payouts = Awaited<ReturnType<typeof readTournamentRps>>['payouts']

/** Edits that are not stored yet, and the stored rows that they were made from. */
interface Draft {
  /**
   * Ties the edits to their tournament, so that they are neither shown nor stored for another one.
   */
  tournamentId: string
  rows: PayoutDraftRow[]
  /**
   * Handed to `replacePayouts` together with the new rows.
   */
  from: Payouts
}

/**
 * The rating settings of all tournaments and the payouts of one, edited together. Only what was edited is stored: a
 * tournament whose payouts nobody touched goes on following its field.
 */
export function useTournamentRps(tournament: Tables<'tournaments'> | undefined) {
  const settings = useRatingSystemConfig()
  const profiles = useRatingProfiles()
  const { activeProfile } = profiles
  const { isAdmin } = useAuth()
  const [edited, setEdited] = useLasting<Partial<RatingSystemSettings> | undefined>('rating', undefined)
  const [draft, setDraft] = useLasting<Draft | undefined>('payouts', undefined)

  const tournamentId = tournament?.id ?? ''
  const query = useLiveQuery({
    queryKey: rpsKey(tournamentId),
    queryFn: () => readTournamentRps(tournamentId),
    enabled: Boolean(tournament),
    follows: [`tournament:${tournamentId}:entries`, `tournament:${tournamentId}:payouts`],
  })
  const { entries = [], payouts = [] } = query.data ?? {}
  // Unsaved edits win over the stored settings, key by key.
  const config = { ...settings.config, ...edited }

  const fees = tournament ?? {}
  const players = findField(tournament?.status ?? '', entries).length
  const { total } = entryRevenue(fees, entries)
  // Uses the edited coefficient, so pool and scenarios react while somebody types.
  const pool = calculateRpsPool(fees, entries, config.pool_coefficient)
  // A stored row without an amount becomes 0, which `withRoubles` takes as "follow the share".
  const stored = payouts.map((row) => ({ ...row, amount: row.amount ?? 0 }))
  // Without stored payouts the standard table for the present number of players is shown. It is no
  // draft yet, so it changes with the field until the first edit.
  const shown = stored.length ? stored : PAYOUT_TEMPLATES.standard(players)
  const ownDraft = draft?.tournamentId === tournamentId ? draft : undefined
  const rows = ownDraft?.rows ?? shown
  // The first edit turns the shown table into a draft. Later ones keep the `from` of the first, so
  // a live update that arrives in between doesn't replace the rows the draft was made from.
  const change = (next: PayoutDraftRow[]) => {
    if (tournament) setDraft({ tournamentId, rows: next, from: ownDraft?.from ?? payouts })
  }

  const { replacePayouts } = usePayoutWriter(rpsKey)
  // What the last press sent. It is compared by identity with the present edits, so `isSaving`
  // becomes false as soon as somebody types on.
  const [sent, setSent] = useState<{ edited: typeof edited; draft: typeof ownDraft }>()
  const [store, isStoring] = useWrite(
    async ({ edited, draft }: NonNullable<typeof sent>) => {
      // Settings go first, and if they fail the payouts are not written. If the payouts fail
      // afterwards, neither edit is cleared and the next press sends both again.
      const saved = edited ? await settings.saveConfig(edited) : ({ success: true } as const)
      if (!saved.success) throw saved.error
      if (draft) await replacePayouts(draft.tournamentId, draft.rows, draft.from)
      // What was typed meanwhile is for the next press.
      setEdited((now) => (now === edited ? undefined : now))
      setDraft((now) => (now === draft ? undefined : now))
      return saved
    },
    {
      done: (saved) =>
        'fallback' in saved
          ? ['Настройки сохранены на этом устройстве', 'Общие настройки меняют администраторы платформы']
          : ['Настройки сохранены', 'Конфигурация рейтингов и призовой структуры обновлена'],
      failed: 'Не удалось сохранить настройки',
    },
  )
  async function saveIntegratedSettings() {
    // Taken before the question about the shares, so an edit made while it is open is not part of
    // this save. Declining returns here and leaves all edits in place.
    const pressed = { edited, draft: ownDraft }
    if (ownDraft && !(await confirmShares(ownDraft.rows))) return
    setSent(pressed)
    store(pressed)
  }

  return {
    config,
    activeProfile,
    isLoading: settings.isLoading || profiles.isLoading,
    /** Clubs see the common settings, administrators change them. */
    isEditable: isAdmin,
    isChanged: Boolean(edited || ownDraft),
    /** The figures are those of this moment. */
    isCurrent: query.isSuccess && !query.isStale,
    players,
    total,
    pool,
    rows: withRoubles(rows, total),
    scenarios: buildRatingScenarios(rows, pool, config),
    // Collects changed keys alone, so `saveConfig` is given what was edited and not the whole
    // config.
    updateSetting: <Key extends keyof RatingSystemSettings>(key: Key, value: RatingSystemSettings[Key]) =>
      setEdited({ ...edited, [key]: value }),
    resetEditedSettings() {
      setEdited(undefined)
      setDraft(undefined)
    },
    // Works on `rows`, where 0 still means "follow the share", not on the returned rows with their
    // roubles filled in. Otherwise one edit would fix the roubles of all places.
    updatePayoutRow: (place: number, changed: Parameters<typeof updatePayoutRow>[2]) =>
      change(updatePayoutRow(rows, place, changed)),
    addPayoutPlace: () => change(addPayoutPlace(rows)),
    removePayoutPlace: (place: number) => change(removePayoutPlace(rows, place)),
    // Does nothing while the field is empty. The templates replace the whole table, typed roubles
    // included, and remain a draft until saved.
    applyStandardPayouts: () => players > 0 && change(PAYOUT_TEMPLATES.standard(players)),
    applyTurboPayouts: () => change(PAYOUT_TEMPLATES.turbo()),
    // With fewer than three players this empties the table, and the scenarios with it.
    applyFlatPayouts: () => change(PAYOUT_TEMPLATES.flat(players)),
    saveIntegratedSettings,
    /** What stands there is being stored. */
    isSaving: isStoring && sent?.edited === edited && sent?.draft === ownDraft,
  }
}

export type TournamentRps = ReturnType<typeof useTournamentRps>
