import { type QueryKey, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, TablesInsert } from '@/core/backend/database.types.ts'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import type { SentLevel, StructureLevel } from './levels/levels.ts'
import { structureTemplatesKey, tournamentTemplatesKey } from './queries.ts'

/** Creates a tournament with its levels. A copy also shares its pool as its original does. */
export const createTournament = (settings: Json, levels: StructureLevel[], copiedFrom?: string) =>
  unwrap(
    backendClient.rpc('save_tournament', {
      p_settings: settings,
      p_levels: levels,
      p_copied_tournament_id: copiedFrom,
    }),
  )

export interface SettingsChange {
  settings: { [column: string]: Json | undefined }
  /** What stood there: where others have changed one of them since, nothing is overwritten. */
  seen: { [column: string]: Json | undefined }
  /** The columns that also hold for what was sold before. */
  corrected: string[]
}

export const changeTournament = (id: string, { settings, seen, corrected }: SettingsChange, isUndo = false) =>
  unwrap(
    backendClient.rpc('save_tournament', {
      p_settings: settings,
      p_tournament_id: id,
      p_corrected: corrected,
      p_seen: seen,
      p_is_undo: isUndo,
    }),
  )

/** Names the rows that it started from: where another director has saved meanwhile, it is refused. */
export const replaceLevels = (tournamentId: string, levels: SentLevel[], expected: StructureLevel[]) =>
  unwrap(
    backendClient.rpc('replace_blind_levels', {
      p_tournament_id: tournamentId,
      p_levels: levels,
      p_expected: expected,
    }),
  )

export const createDefaultLevels = (tournamentId: string) =>
  unwrap(backendClient.rpc('create_default_blind_structure_safe', { p_tournament_id: tournamentId }))

type Payouts = { place: number; percentage: number }[]

/**
 * Stores the table that somebody has made in place of the one that he saw, and answers once the list of `keyOf` shows it. Places
 * without points of their own are shares of whatever the pool will be. Without places the tournament has none of its own again,
 * and the usual table follows its field.
 */
export function usePayoutWriter(keyOf: (tournamentId: string) => QueryKey) {
  const queries = useQueryClient()
  const [{ latestOf, note }] = useState(ownSaves<Payouts>)
  const replacePayouts = async (tournamentId: string, places: Payouts, seen: Payouts) => {
    const before = latestOf(seen)
    const table = { p_tournament_id: tournamentId, p_payouts: places, p_expected: before }
    try {
      await unwrap(backendClient.rpc('replace_tournament_payouts', table))
      note(before, places)
    } finally {
      await queries.invalidateQueries({ queryKey: keyOf(tournamentId) })
    }
  }
  return { replacePayouts, latestOf }
}

interface SeenTemplate {
  id: string
  updated_at: string
}

/**
 * Stores a new template, or changes the one that was `seen`. Where somebody else has saved that meanwhile, nothing is
 * overwritten: the form takes up what he has changed, and can be sent again. What he has removed comes back then.
 */
function storeIn<Table extends 'tournament_templates' | 'blind_structure_templates'>(table: Table) {
  const own = ownSaves<SeenTemplate>()
  const removed = new Set<string>()
  return async (row: TablesInsert<Table>, seen?: SeenTemplate) => {
    // Both tables are written alike; the client can't know that of a table chosen at run time.
    const templates = backendClient.from(table as 'tournament_templates')
    const before = seen && !removed.has(seen.id) ? own.latestOf(seen) : undefined
    const request = before
      ? templates
          .update(row as never)
          .eq('id', before.id)
          .eq('updated_at', before.updated_at)
      : templates.upsert(row as never)
    const [saved] = await unwrap(request.select('id, updated_at'))
    if (!saved && before) {
      const isThere = (await unwrap(templates.select('id').eq('id', before.id))).length > 0
      if (!isThere) removed.add(before.id)
      throw new Refused(
        isThere
          ? 'Шаблон только что изменил кто-то другой. Проверьте его и сохраните ещё раз'
          : 'Шаблон удалил кто-то другой. Сохраните ещё раз, и он появится снова',
      )
    }
    if (!saved) throw new Refused()
    removed.delete(saved.id)
    if (before) own.note(before, saved)
    return saved
  }
}

export const storeTournamentTemplate = storeIn('tournament_templates')
export const storeStructureTemplate = storeIn('blind_structure_templates')

/** What the cards of a template list do. */
export function useTournamentTemplateActions() {
  const reloads = [tournamentTemplatesKey]
  const [copy] = useWrite(storeTournamentTemplate, {
    reloads,
    done: 'Шаблон скопирован',
    failed: 'Ошибка копирования',
  })
  const [remove] = useRemoval('tournament_templates', {
    reloads,
    done: 'Шаблон удалён',
    failed: 'Ошибка удаления',
  })
  return { copy, remove }
}

export function useStructureTemplateActions(removed = 'Структура удалена') {
  const reloads = [structureTemplatesKey]
  const [copy] = useWrite(storeStructureTemplate, {
    reloads,
    done: 'Структура скопирована',
    failed: 'Ошибка копирования',
  })
  const [remove] = useRemoval('blind_structure_templates', {
    reloads,
    done: removed,
    failed: 'Ошибка удаления',
  })
  return { copy, remove }
}
