import { type QueryKey, useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend-client.ts'
import type { Json, TablesInsert } from '@/core/database.types.ts'
import { changedRows, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import type { StructureLevel } from './levels.ts'
import type { PayoutPlace } from './payouts.ts'
import {
  type BlindLevel,
  blindLevelsKey,
  type PrizeData,
  prizesKey,
  structureTemplatesKey,
  tournamentTemplatesKey,
} from './queries.ts'

/** Creates a tournament with its levels, or changes the given settings of a stored one. */
export const saveTournament = (settings: Json, levels: StructureLevel[] | null, id: string | null = null) =>
  unwrap(
    backendClient.rpc('save_tournament', { p_settings: settings, p_levels: levels, p_tournament_id: id }),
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

type TemplateTable = 'tournament_templates' | 'blind_structure_templates'

interface TemplateTexts {
  saved: string
  copied: string
  removed: string
}

function useTemplateActions<Table extends TemplateTable>(
  table: Table,
  listKey: QueryKey,
  texts: TemplateTexts,
) {
  const reloads = [listKey]
  // Both tables are written alike; the client can't know that of a table chosen at run time.
  const rows = () => backendClient.from(table as 'tournament_templates')
  const store = (row: TablesInsert<Table>, id?: string) => {
    const write = id
      ? rows()
          .update(row as never)
          .eq('id', id)
      : rows().insert(row as never)
    return changedRows(write.select('id'))
  }
  const [save, isSaving] = useWrite(store, { reloads, done: texts.saved })
  const [copy] = useWrite(store, { reloads, done: texts.copied, failed: 'Ошибка копирования' })
  const [remove] = useWrite((id: string) => changedRows(rows().delete().eq('id', id).select('id')), {
    reloads,
    done: texts.removed,
    failed: 'Ошибка удаления',
  })
  return { save, isSaving, copy, remove }
}

export const useTournamentTemplateActions = () =>
  useTemplateActions('tournament_templates', tournamentTemplatesKey, {
    saved: 'Шаблон сохранён',
    copied: 'Шаблон скопирован',
    removed: 'Шаблон удалён',
  })

export const useStructureTemplateActions = () =>
  useTemplateActions('blind_structure_templates', structureTemplatesKey, {
    saved: 'Структура сохранена',
    copied: 'Структура скопирована',
    removed: 'Структура удалена',
  })
