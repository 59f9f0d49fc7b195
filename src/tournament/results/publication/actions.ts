/*
 * Holds the writes behind the publication page, each wrapped in useWrite with its messages for
 * success and failure. What a write returns is handed to its `done`, which is how a message can
 * depend on the outcome. A Refused is thrown where the backend or a file gives an answer that
 * can't be accepted. Publication writes take the same reloads; the export and the file check
 * change nothing on the site and need none.
 */
import type { QueryKey } from '@tanstack/react-query'
import dayjs from 'dayjs'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { archiveTournament, deleteTournament } from '../../record/actions.ts'
import type { Removal } from '../../record/confirm-removal.tsx'
import { isFinished } from '../../record/statuses.ts'
import { countExported } from './export-file.ts'
import type { PublishableTournament } from './publication.ts'
import { readExport } from './queries.ts'

/** What visitors of the site see. `reloads` are the lists that don't follow the tournaments by themselves. */
export function usePublication(reloads?: readonly QueryKey[]) {
  // The third item of what useWrite returns is a function that tells whether the write is busy
  // with a given argument; the second isn't needed here.
  const [publishTournament, , isPublishing] = useWrite(
    async ({ id, status }: PublishableTournament) => {
      // The call can succeed and still answer that nothing was published, so its result is checked
      // apart from its errors.
      const isPublished = await unwrap(backendClient.rpc('publish_tournament', { tournament_id_param: id }))
      if (!isPublished) throw new Refused('Турнир не может быть опубликован в текущем статусе')
      // Becomes `isOver` in the message: visitors find results of a finished tournament, but can
      // register for any other.
      return isFinished(status)
    },
    {
      done: (isOver) => [
        'Турнир опубликован',
        isOver ? 'Результаты турнира доступны на сайте' : 'Турнир доступен для регистрации на сайте',
      ],
      failed: 'Не удалось опубликовать турнир',
      reloads,
    },
  )
  const [unpublishTournament, , isHiding] = useWrite(
    (id: string) =>
      changedRows(backendClient.from('tournaments').update({ is_published: false }).eq('id', id)),
    {
      done: ['Турнир скрыт', 'Турнир больше не отображается на сайте'],
      failed: 'Не удалось скрыть турнир',
      reloads,
    },
  )
  const [putAway, , isArchiving] = useWrite(archiveTournament, {
    done: ['Турнир архивирован', 'Турнир перемещён в архив, но данные сохранены'],
    failed: 'Не удалось архивировать турнир',
    reloads,
  })
  // Returns what the message needs, since the tournament is gone by the time it is shown.
  const [remove, , isRemoving] = useWrite(
    async ({ id, name, status, is_archived }: PublishableTournament, removal: Removal) => {
      // A finished tournament is archived before it is deleted, and the order matters: if
      // archiving throws, the deletion isn't reached. One already archived, or not finished, goes
      // straight to deletion.
      if (isFinished(status) && !is_archived) await archiveTournament(id)
      await deleteTournament({ id, status }, removal)
      // Results remain only if the tournament was finished and the removal didn't include them; a
      // cancelled one, for instance, gets the short message with its name alone.
      return { name, hasResults: isFinished(status) && !removal.withResults }
    },
    {
      done: ({ name, hasResults }) => [
        'Турнир удалён',
        hasResults ? `Результаты игроков и их рейтинги остались: «${name}»` : `«${name}»`,
      ],
      failed: 'Не удалось удалить турнир',
      reloads,
    },
  )
  return {
    publishTournament,
    unpublishTournament,
    archiveTournament: putAway,
    deleteTournament: remove,
    isBusyWith: (tournament: { id: string }) =>
      [isPublishing, isHiding, isArchiving, isRemoving].some((isBusyWith) => isBusyWith(tournament)),
  }
}

export const useTournamentExport = (clubId?: string) =>
  useWrite(
    async () => {
      const now = new Date(backendNow()).toISOString()
      // The date comes after the spread, so it would win over a list of the same name. It is the
      // backend's time in UTC, whereas the file name takes the local day of the device; around
      // midnight the two can differ.
      const content = { ...(await readExport(clubId)), exportDate: now }
      const name = `poker-club-export-${dayjs().format('YYYY-MM-DD')}.json`
      saveFile(name, JSON.stringify(content, null, 2), 'application/json')
    },
    {
      done: ['Экспорт завершён', 'Данные турниров экспортированы в файл'],
      failed: 'Не удалось экспортировать данные',
    },
  )

/** Says what a file holds. It changes nothing: a backup that can't be read is better noticed early. */
export const useExportCheck = () =>
  useWrite(
    async (file: File) => {
      // Undefined for text that isn't JSON or has none of the known lists; a file with only some
      // of them passes.
      const lists = countExported(await file.text())
      if (!lists) throw new Refused('Неверный формат файла')
      // Twelve tournaments and forty players read "турниры — 12, игроки — 40".
      return lists.map(({ name, count }) => `${name} — ${formatNumber(count)}`).join(', ')
    },
    {
      done: (lists) => ['Файл в порядке, на сайте ничего не изменилось', `В нём ${lists}`],
      failed: 'Ошибка импорта',
    },
  )
