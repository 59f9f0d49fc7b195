import { backendClient } from '@/core/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { archiveTournament, sendStep, type TournamentStep } from '@/tournament/record/actions.ts'
import { type ClubTournament, clubTournamentsKey } from '../queries.ts'
import { announce } from './announce.ts'

const log = createLogger('ClubTournamentCard')

/** Somebody else may have started the tournament since the screen was drawn; then these changes come too late. */
const BEGUN = '(running,active,paused,finished,completed)'

/** The list must show what is stored, also after a refusal; only this row is read again. */
export const readAgain = (clubId: string, id: string) => [
  expectChange<ClubTournament[]>(clubTournamentsKey(clubId), (tournaments) => tournaments, [id]),
]

export async function deleteOfClub(clubId: string, id: string) {
  const removal = backendClient.from('tournaments').delete().eq('id', id).eq('clan_id', clubId)
  const rows = await unwrap(removal.not('status', 'in', BEGUN).select('id'))
  if (!rows.length) throw new Refused('Турнир уже начался или удалён, либо у вас нет прав')
  return id
}

async function togglePublication(clubId: string, tournament: ClubTournament) {
  const { id, is_published } = tournament
  const change = is_published
    ? { is_published: false, status: 'scheduled' as const }
    : { is_published: true, status: 'registration' as const }
  log.debug('Publishing tournament:', id, change)
  const update = backendClient.from('tournaments').update(change).eq('id', id)
  const rows = await unwrap(update.not('status', 'in', BEGUN).select('id'))
  log.debug('Publish result:', rows)
  if (!rows.length) {
    log.warn('No rows updated — possible RLS issue or tournament not found')
    throw new Refused('Не удалось обновить турнир. Проверьте права доступа.')
  }
  if (change.is_published) announce(clubId, tournament)
  return change.is_published
}

const STEP_DONE: Record<TournamentStep, string> = {
  openRegistration: 'Регистрация открыта!',
  start: 'Турнир запущен!',
  pause: 'Приостановлен',
  resume: 'Возобновлён',
  complete: 'Турнир завершён',
}

/** What a club's card does to its tournament. */
export function useCardActions(clubId: string, tournament: ClubTournament) {
  const { id } = tournament
  const expected = () => readAgain(clubId, id)
  const sendStepOf = async (step: TournamentStep) => {
    await sendStep(id, step)
    if (step === 'openRegistration') announce(clubId, tournament)
    return STEP_DONE[step]
  }
  const done = (text: string) => text
  const [start, isStarting] = useWrite(() => sendStepOf('start'), {
    expected,
    done,
    failed: 'Ошибка запуска',
  })
  const [takeStep, isStepping] = useWrite(sendStepOf, { expected, done, failed: 'Ошибка' })
  const [publish, isPublishing] = useWrite(() => togglePublication(clubId, tournament), {
    expected,
    done: (isPublished) => (isPublished ? 'Турнир опубликован' : 'Турнир скрыт'),
    failed: 'Ошибка публикации',
  })
  const [archive] = useWrite(() => archiveTournament(id), { expected, done: 'В архив', failed: 'Ошибка' })
  return { start, isStarting, takeStep, isStepping, publish, isPublishing, archive }
}
