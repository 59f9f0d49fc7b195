import { backendClient } from '@/core/backend/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import {
  archiveTournament,
  deleteTournament,
  offerStartBack,
  STATUS_AFTER,
  sendStep,
  type TournamentStep,
  takeFromArchive,
} from '@/tournament/record/actions.ts'
import type { Removal } from '@/tournament/record/confirm-removal.tsx'
import { readTournament } from '@/tournament/record/queries.ts'
import { isAhead } from '@/tournament/record/statuses.ts'
import { type ClubTournament, clubTournamentsKey } from '../queries.ts'

const log = createLogger('ClubTournamentCard')

/** Somebody else may have started the tournament since the screen was drawn; then these changes come too late. */
const BEGUN = '(running,active,paused,finished,completed)'

/** Shows at once what a change will make of a tournament. Afterwards, or after a refusal, only its row is read again. */
const expectOf = (clubId: string, id: string, change: Partial<ClubTournament> = {}) => [
  expectChange<ClubTournament[]>(
    clubTournamentsKey(clubId),
    (tournaments) => tournaments.map((one) => (one.id === id ? { ...one, ...change } : one)),
    [id],
  ),
]

const opposite = ({ is_published }: ClubTournament) =>
  is_published
    ? { is_published: false, status: 'scheduled' as const }
    : { is_published: true, status: 'registration' as const }

async function togglePublication(tournament: ClubTournament) {
  const { id } = tournament
  const change = opposite(tournament)
  log.debug('Publishing tournament:', id, change)
  const update = backendClient.from('tournaments').update(change).eq('id', id)
  const rows = await unwrap(update.not('status', 'in', BEGUN).select('id'))
  log.debug('Publish result:', rows)
  if (!rows.length) {
    log.warn('No rows updated — possible RLS issue or tournament not found')
    const now = await readTournament(id)
    throw new Refused(
      now && !isAhead(now.status)
        ? 'Турнир уже начал другой директор'
        : 'Не удалось обновить турнир. Проверьте права доступа.',
    )
  }
  return change.is_published
}

const STEP_DONE: Record<TournamentStep, string> = {
  openRegistration: 'Регистрация открыта!',
  start: 'Турнир запущен!',
  pause: 'Приостановлен',
  resume: 'Возобновлён',
  takeStartBack: 'Старт отменён',
}

/** What a club's card does to its tournament. */
export function useCardActions(clubId: string, tournament: ClubTournament) {
  const { id, name } = tournament
  // These take the tournament as it was when the button was pressed: the card already shows the expected state, or what a colleague
  // has made of it while the director was asked.
  const line = `tournament ${id}`
  const [start] = useWrite((pressed: ClubTournament) => sendStep(pressed, 'start'), {
    line,
    expected: () => expectOf(clubId, id, { status: STATUS_AFTER.start }),
    isUndoable: true,
    done: () => [STEP_DONE.start, name, offerStartBack(id)],
    failed: 'Ошибка запуска',
  })
  const [takeStep] = useWrite(
    async (pressed: ClubTournament, step: TournamentStep) => {
      await sendStep(pressed, step)
      return STEP_DONE[step]
    },
    {
      line,
      expected: (_, step) => expectOf(clubId, id, { status: STATUS_AFTER[step] }),
      done: (text) => text,
      failed: 'Ошибка',
    },
  )
  const [publish] = useWrite(togglePublication, {
    line,
    expected: (pressed) => expectOf(clubId, id, opposite(pressed)),
    done: (isPublished) => (isPublished ? 'Турнир опубликован' : 'Турнир скрыт'),
    failed: 'Ошибка публикации',
  })
  const [archive] = useWrite(() => archiveTournament(id), {
    expected: () => expectOf(clubId, id),
    done: 'В архив',
    failed: 'Ошибка',
  })
  const [restore] = useWrite(() => takeFromArchive(id), {
    expected: () => expectOf(clubId, id),
    done: 'Турнир возвращён из архива',
    failed: 'Ошибка',
  })
  // As it was when the director was asked.
  const [remove] = useWrite((asked: ClubTournament, removal: Removal) => deleteTournament(asked, removal), {
    expected: () => expectOf(clubId, id),
    done: 'Турнир удалён',
    failed: 'Ошибка при удалении турнира',
  })
  return { start, takeStep, publish, archive, restore, remove }
}
