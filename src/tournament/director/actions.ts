import { backendClient } from '@/core/backend-client.ts'
import { changedRows, Refused, unwrap } from '@/core/write.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { archiveKey, currentTournamentsKey, type Tournament } from './queries.ts'

/** The steps of a tournament's life that one button takes; the database decides whether they are allowed. */
const STEPS = {
  openRegistration: { procedure: 'start_tournament_registration', done: 'Регистрация открыта' },
  start: { procedure: 'start_tournament', done: 'Турнир запущен' },
  pause: { procedure: 'pause_tournament', done: 'Пауза' },
  resume: { procedure: 'resume_tournament', done: 'Возобновлен' },
  complete: { procedure: 'complete_tournament', done: 'Турнир завершен' },
} as const

export type TournamentStep = keyof typeof STEPS

export function useTournamentActions() {
  /** The card must show what is stored, also after a refusal; of the list only its row is read again. */
  const readCardAgain = (id: string) => [
    expectChange<Tournament[]>(currentTournamentsKey, (tournaments) => tournaments, [id]),
  ]

  const [takeStep, isStepping] = useWrite(
    async (id: string, step: TournamentStep) => {
      await unwrap(backendClient.rpc(STEPS[step].procedure, { tournament_id_param: id }))
      return STEPS[step].done
    },
    { expected: readCardAgain, done: (text) => text, failed: 'Статус не изменён' },
  )

  const [togglePublished, isPublishing] = useWrite(
    async ({ id, is_published }: Tournament) => {
      const change = { is_published: !is_published }
      await changedRows(backendClient.from('tournaments').update(change).eq('id', id).select('id'))
      return change.is_published
    },
    {
      expected: ({ id }) => readCardAgain(id),
      done: (isPublished) => (isPublished ? 'Турнир опубликован' : 'Публикация снята'),
      failed: 'Публикация не изменена',
    },
  )

  const [handleArchiveTournament, isArchiving] = useWrite(
    async (id: string) => {
      const isArchived = await unwrap(backendClient.rpc('archive_tournament', { p_tournament_id: id }))
      if (!isArchived) throw new Error('the status does not allow archiving')
      return id
    },
    {
      expected: readCardAgain,
      reloads: [archiveKey],
      done: ['Турнир архивирован', 'Турнир перемещен в архив'],
      failed: 'Не удалось архивировать турнир',
    },
  )

  const [handleDeleteTournament, isDeleting] = useWrite(
    async (id: string) => {
      const { error } = await backendClient.rpc('delete_tournament_safe', { p_tournament_id: id })
      if (error?.message.includes('завершенный'))
        throw new Refused('Завершенные турниры нельзя удалить. Используйте архивирование.')
      if (error) throw error
      return id
    },
    {
      expected: readCardAgain,
      done: ['Турнир удален', 'Результаты игр и рейтинги сохранены'],
      failed: 'Не удалось удалить турнир',
    },
  )

  return {
    takeStep,
    togglePublished,
    handleArchiveTournament,
    handleDeleteTournament,
    isBusy: isStepping || isPublishing || isArchiving || isDeleting,
  }
}
