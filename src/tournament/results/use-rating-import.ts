/*
 * Imports ratings in three steps that follow from two pieces of state. Parsing turns a file into
 * rows, has the backend find the players and stores the result as matches, which opens the
 * preview. The toggles then rewrite those matches in place, and applying sends the chosen ones in
 * batches and stores an outcome, which opens the result. Resetting clears both and leads back to
 * the upload.
 */
import { useState } from 'react'
import { backendClient } from '@/core/backend-client.ts'
import { readTableFile } from '@/core/table-file.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { saveFile } from '@/ui/save-file.ts'
import {
  type FoundPlayer,
  matchImportRows,
  RATING_IMPORT_TEMPLATE,
  type RatingImportMatch,
  readRatingRows,
  toWire,
} from './rating-import.ts'
import { useRatingSystemConfig } from './use-rating-settings.ts'

/** What became of the lines. */
export interface ImportOutcome {
  updated: number
  created: number
  skipped: number
  /** Lines that the backend refused, with its reasons. */
  refused: { line: number; reason: string }[]
}

/** Lines that travel together. */
const BATCH = 500

/**
 * A selected line with neither a found player nor leave to create one stays behind, and ends up
 * among the skipped.
 */
const isApplied = ({ selected, player, willCreate }: RatingImportMatch) =>
  selected && Boolean(player || willCreate)

/** Ratings from a file, for a club or for the players themselves: read, looked through, applied. */
export function useRatingImport(clubId: string | undefined, onRefresh: () => void) {
  const { config } = useRatingSystemConfig()
  const [matches, setMatches] = useState<RatingImportMatch[]>()
  const [outcome, setOutcome] = useState<ImportOutcome>()
  const scope = { p_clan_id: clubId ?? null }

  const [parseRatingFile, isReading] = useWrite(
    async (file: File) => {
      const table = await readTableFile(file).catch((error: Error) => {
        throw new Refused(error.message)
      })
      const rows = readRatingRows(table, config.max_rating)
      // Rows with a problem still count here, so a file of nothing but faulty rows reaches the
      // preview, where the problems can be seen.
      if (!rows.length)
        throw new Refused('Не найдено строк с данными. Формат: username/telegram_id, рейтинг, [имя]')
      const usable = rows.filter((row) => !row.problem)
      // With no usable row the backend isn't asked at all.
      const found = usable.length
        ? ((await unwrap(
            backendClient.rpc('match_ratings', { p_rows: usable.map((row) => toWire(row)), ...scope }),
          )) as unknown as (FoundPlayer | null)[])
        : []
      const byLine = new Map(usable.map((row, index) => [row.line, found[index] ?? null]))
      setMatches(
        matchImportRows(
          rows,
          rows.map((row) => byLine.get(row.line) ?? null),
        ),
      )
    },
    { failed: 'Ошибка парсинга' },
  )

  const [applyRatingImport, isImporting] = useWrite(
    async () => {
      const applied = (matches ?? []).filter(isApplied)
      const lines = applied.map(({ importRow, player }) => toWire(importRow, player?.id))
      // One fate per sent line, in the order of `applied`: batches go one after another, so an
      // index here finds its line there.
      const fates: { outcome: string | null; reason: string | null }[] = []
      for (let sent = 0; sent < lines.length; sent += BATCH) {
        const p_rows = lines.slice(sent, sent + BATCH)
        fates.push(...(await unwrap(backendClient.rpc('import_ratings', { p_rows, ...scope }))))
      }
      const count = (outcome: string) => fates.filter((fate) => fate.outcome === outcome).length
      // Skipped is the remainder of all matches: of 10 with 6 updated and 2 created it is 2,
      // refused lines included.
      const result: ImportOutcome = {
        updated: count('updated'),
        created: count('created'),
        skipped: (matches?.length ?? 0) - count('updated') - count('created'),
        refused: fates.flatMap(({ reason }, index) =>
          reason ? { line: applied[index]?.importRow.line ?? 0, reason } : [],
        ),
      }
      setOutcome(result)
      onRefresh()
      return result
    },
    {
      done: ({ updated, created, skipped }) => [
        'Импорт завершён',
        `Обновлено: ${updated}, Создано: ${created}, Пропущено: ${skipped}`,
      ],
      failed: 'Ошибка импорта',
    },
  )

  // Rows with a problem pass unchanged, so no toggle, not even the one for all, can select them.
  const change = (changeMatch: (match: RatingImportMatch) => RatingImportMatch) =>
    setMatches((before) => before?.map((match) => (match.importRow.problem ? match : changeMatch(match))))

  return {
    step: outcome ? ('result' as const) : matches ? ('preview' as const) : ('upload' as const),
    matches: matches ?? [],
    outcome,
    isReading,
    isImporting,
    parseRatingFile,
    applyRatingImport,
    toggleEntry: (line: number) =>
      change((match) => (match.importRow.line === line ? { ...match, selected: !match.selected } : match)),
    toggleAll: (selected: boolean) => change((match) => ({ ...match, selected })),
    // A line whose player was found keeps its flag, since there is nobody to create.
    toggleCreate: (line: number) =>
      change((match) =>
        match.importRow.line === line && !match.player ? { ...match, willCreate: !match.willCreate } : match,
      ),
    reset() {
      setMatches(undefined)
      setOutcome(undefined)
    },
    saveTemplate: () => saveFile('rating_import_template.csv', RATING_IMPORT_TEMPLATE, 'text/csv'),
  }
}
