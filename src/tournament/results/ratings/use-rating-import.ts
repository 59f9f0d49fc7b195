/*
 * Joins the rating file reader to the general file import: lines become rows, rows without a
 * problem are looked up among the players, and the settled rows are stored through the
 * import_ratings call. Reading stops with a Refused message when a column is missing or no rows
 * are left. Lookup and storing send rows in the same shape and for the same club.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { type RowFate, useFileImport } from '@/core/import/use-file-import.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { findPlayers } from '@/player/search/recognition.ts'
import { useRatingSystemConfig } from '../use-rating-settings.ts'
import {
  countRatingHeadings,
  matchImportRows,
  type RatingImportRow,
  readRatingRows,
  toStoredRating,
} from './rating-import.ts'

/** Ratings from a file, for a club or, without one, for the players themselves. */
export function useRatingImport(clubId?: string) {
  const { max_rating } = useRatingSystemConfig().config
  const scope = { p_clan_id: clubId ?? null }

  return useFileImport<RatingImportRow>({
    clubId,
    countHeadings: countRatingHeadings,
    async read(lines) {
      const read = readRatingRows(lines, max_rating)
      // Null means that the player or the rating column is missing; a table that has its columns
      // but no data gives an empty list and the other message below.
      if (!read) throw new Refused('Не найдены колонки с игроком и рейтингом. Назовите их «Ник» и «Рейтинг»')
      const { rows, unused } = read
      if (!rows.length)
        throw new Refused(
          'Пустой файл. Не найдено строк с данными. Формат: username/telegram_id, рейтинг, [имя]',
        )
      // matchImportRows hands out the answers by position, one to each row without a problem, so
      // this filter and its order must agree with the check there.
      const sought = rows.filter((row) => !row.problem).map(toStoredRating)
      const found = await findPlayers(scope.p_clan_id, sought)
      return { rows: matchImportRows(rows, found), unused }
    },
    failedReading: 'Ошибка парсинга',
    async store(rows, p_import) {
      const wish = { p_rows: rows.map(toStoredRating), ...scope, p_import }
      return (await unwrap(backendClient.rpc('import_ratings', wish))) as unknown as RowFate[]
    },
    done: (count) => [
      'Импорт завершён',
      `Обновлено: ${count('updated')}, Создано: ${count('created')}, Пропущено: ${count('skipped')}`,
    ],
    failed: 'Ошибка импорта',
  })
}
