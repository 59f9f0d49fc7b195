/*
 * Holds the writes a tournament director can trigger: steps between statuses, publishing,
 * archiving, deleting and completion. The hooks pair an async action with the texts to show and
 * the cache changes to expect, and hand both to useWrite. The expectations go through expectOf,
 * which patches one row of the cached current list by its id. Completion runs apart from the other
 * actions, through endAsAgreed, because its backend call receives a version and the ratings are
 * calculated right after it.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import {
  archiveTournament,
  deleteTournament,
  offerStartBack,
  STATUS_AFTER,
  sendStep,
  type TournamentStep,
  takeFromArchive,
} from '../record/actions.ts'
import type { Removal } from '../record/confirm-removal.tsx'
import type { Tournament } from '../record/queries.ts'
import { calculateCompleted } from '../results/ratings/hub/automation.ts'
import { type EndingOptions, endAsAgreed } from '../seating/ending/end-as-agreed.tsx'
import { isRatedKey } from '../seating/queries.ts'
import { archiveKey, currentTournamentsKey } from './queries.ts'

const STEP_DONE: Record<TournamentStep, string> = {
  openRegistration: 'Регистрация открыта',
  start: 'Турнир запущен',
  pause: 'Пауза',
  resume: 'Возобновлен',
  takeStartBack: 'Старт отменён',
}

/** Ends it once the director is sure; undefined when it goes on. */
export const completeTournament = (id: string, options?: EndingOptions) =>
  endAsAgreed(
    id,
    async (p_version) => {
      // The order matters: the ratings are calculated only once this call has resolved and unwrap
      // has returned. A throw at either await leaves the function before it reaches the success
      // text.
      await unwrap(backendClient.rpc('complete_tournament', { tournament_id_param: id, p_version }))
      await calculateCompleted(id)
      return 'Турнир завершен'
    },
    options,
  )

/** The card shows at once what a change will make of it, and then what is stored; of the list only its row is read again. */
const expectOf = (id: string, change: Partial<Tournament> = {}) => [
  expectChange<Tournament[]>(
    currentTournamentsKey,
    (tournaments) => tournaments.map((one) => (one.id === id ? { ...one, ...change } : one)),
    [id],
  ),
]

/** `more` is what else follows from the end. */
export const useCompletion = (id: string) =>
  useWrite((more: string) => completeTournament(id, { more }), {
    // Without a second argument expectOf copies the row with its values unchanged, so the card
    // looks the same while the change still names this id.
    expected: () => expectOf(id),
    reloads: [isRatedKey(id)],
    done: (text) => text,
    failed: 'Статус не изменён',
  })

export function useTournamentActions() {
  const [takeStep] = useWrite(
    async (tournament: Tournament, step: TournamentStep) => {
      // The step is sent first; if that rejects, no message is built and no way back is offered.
      await sendStep(tournament, step)
      const { id, name } = tournament
      // Only a start gives a triple of title, tournament name and the result of offerStartBack;
      // the other steps give a plain string, for example 'Пауза' for pause.
      return step === 'start' ? ([STEP_DONE.start, name, offerStartBack(id)] as const) : STEP_DONE[step]
    },
    {
      expected: ({ id }, step) => expectOf(id, { status: STATUS_AFTER[step] }),
      isUndoable: true,
      done: (message) => message,
      failed: 'Статус не изменён',
    },
  )

  const [togglePublished] = useWrite(
    async ({ id, is_published }: Tournament) => {
      // The new value comes from the row passed in, not from a fresh read. Two calls with the same
      // row therefore write the same value: false gives true both times.
      const change = { is_published: !is_published }
      await changedRows(backendClient.from('tournaments').update(change).eq('id', id))
      return change.is_published
    },
    {
      // Must apply the same negation as the write above, or the card would first show one state
      // and then another.
      expected: ({ id, is_published }) => expectOf(id, { is_published: !is_published }),
      done: (isPublished) => (isPublished ? 'Турнир опубликован' : 'Публикация снята'),
      failed: 'Публикация не изменена',
    },
  )

  const [handleArchiveTournament] = useWrite(archiveTournament, {
    expected: expectOf,
    reloads: [archiveKey],
    done: ['Турнир архивирован', 'Турнир перемещен в архив'],
    failed: 'Не удалось архивировать турнир',
  })

  const [returnTournament] = useWrite(takeFromArchive, {
    reloads: [archiveKey],
    done: 'Турнир возвращён из архива',
    failed: 'Не удалось вернуть турнир',
  })

  const [handleDeleteTournament] = useWrite(
    async (tournament: Tournament, removal: Removal) => {
      try {
        return await deleteTournament(tournament, removal)
      } catch (error) {
        // The case is recognised by this exact, case-sensitive word in the error message. Such an
        // error is replaced by a Refused with advice to archive; an error with other wording is
        // rethrown as it came.
        if ((error as Error).message.includes('завершенный'))
          throw new Refused('Завершенные турниры нельзя удалить. Используйте архивирование.')
        throw error
      }
    },
    {
      expected: ({ id }) => expectOf(id),
      done: ['Турнир удален', 'Результаты игр и рейтинги сохранены'],
      failed: 'Не удалось удалить турнир',
    },
  )

  return {
    takeStep,
    togglePublished,
    handleArchiveTournament,
    returnTournament,
    handleDeleteTournament,
  }
}
