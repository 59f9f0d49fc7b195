import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, TablesInsert } from '@/core/backend/database.types.ts'
import { useRemoval } from '@/core/writing/use-removal.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import type { StructureLevel } from './levels/levels.ts'
import type { PayoutPlace } from './prizes/payouts.ts'
import {
  type BlindLevel,
  blindLevelsKey,
  type PrizeData,
  prizesKey,
  structureTemplatesKey,
  tournamentTemplatesKey,
} from './queries.ts'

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

/**
 * Writing a stored structure. Each change names the rows it started from: where another director has saved
 * meanwhile, it is refused and the list shows his.
 */
export function useLevelWriter(tournamentId: string) {
  const queries = useQueryClient()
  const reload = () => queries.invalidateQueries({ queryKey: blindLevelsKey(tournamentId) })
  return {
    replaceLevels: (levels: StructureLevel[], expected: BlindLevel[]) =>
      unwrap(
        backendClient.rpc('replace_blind_levels', {
          p_tournament_id: tournamentId,
          p_levels: levels,
          p_expected: expected,
        }),
      ).finally(reload),
    createDefaultLevels: () =>
      unwrap(
        backendClient.rpc('create_default_blind_structure_safe', { p_tournament_id: tournamentId }),
      ).finally(reload),
  }
}

/**
 * Stores the table that somebody has made, as shares of whatever the pool will be. Without places the tournament
 * has none of its own again, and the usual one follows its field.
 */
export function usePrizeWriter(tournamentId: string) {
  const queries = useQueryClient()
  return (places: readonly PayoutPlace[], expected: PrizeData['payouts']) =>
    unwrap(
      backendClient.rpc('replace_tournament_payouts', {
        p_tournament_id: tournamentId,
        p_payouts: places.map(({ place, percentage }) => ({ place, percentage })),
        p_expected: expected,
      }),
    ).finally(() => queries.invalidateQueries({ queryKey: prizesKey(tournamentId) }))
}

/**
 * Stores a new template, or changes the one that was `seen`. Where somebody else has saved that meanwhile, nothing is
 * overwritten: the form takes up what he has changed, and can be sent again.
 */
const storeIn =
  <Table extends 'tournament_templates' | 'blind_structure_templates'>(table: Table) =>
  (row: TablesInsert<Table>, seen?: { id: string; updated_at: string }) => {
    // Both tables are written alike; the client can't know that of a table chosen at run time.
    const templates = backendClient.from(table as 'tournament_templates')
    const request = seen
      ? templates
          .update(row as never)
          .eq('id', seen.id)
          .eq('updated_at', seen.updated_at)
      : templates.upsert(row as never)
    return changedRows(
      request,
      seen && 'Шаблон только что изменил или удалил кто-то другой. Проверьте его и сохраните ещё раз',
    )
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
