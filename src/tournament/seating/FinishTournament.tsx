/*
 * Shows how many players are in, out and registered, and offers to end the tournament once at most
 * one is left playing. The same button and the same write serve afterwards to count the ratings,
 * or to count them again; the tournament's status and the rated flag choose just the words and the
 * look.
 */
import { Button } from '@mantine/core'
import { Flag, Hourglass, Trophy } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { Figures } from '@/ui/Figures.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { isFinished } from '../record/statuses.ts'
import type { EntryActions } from './actions.ts'
import { getPlace } from './places.ts'
import { type Registration, useIsRated } from './queries.ts'

interface FinishTournamentProps {
  tournament: { id: string; status: string }
  entries: Registration[]
  lists: Record<'playing' | 'eliminated', Registration[]>
  finish: EntryActions['finishTournamentWithRatings']
  onFinished: () => void
}

/**
 * Indexed by the number still playing, which is 0 or 1 wherever this is read.
 */
const FEW = ['ноль', 'один']

/** The end of a tournament: offered as soon as nobody is left to play against. */
export function FinishTournament({ tournament, entries, lists, finish, onFinished }: FinishTournamentProps) {
  const isOver = isFinished(tournament.status)
  // Until an answer is there the ratings are taken as counted, so the button doesn't stand out as
  // if work were left.
  const { data: isRated = true, refetch } = useIsRated(tournament.id, isOver)
  // A falsy result from finish stops here: the flag isn't read again and the parent isn't told.
  // After a success the flag is refetched, since the write may have changed it.
  const [end, isEnding] = useWrite(async () => {
    if (!(await finish())) return
    refetch()
    onFinished()
  })
  // With three entries and one out, 2 are left and no button is shown; with two out, 1 is left and
  // it appears.
  const left = lists.playing.length
  // Nobody may hold place 1 yet; the sentence about the winner is then left out.
  const winner = entries.find((entry) => getPlace(entry) === 1)
  const ratings = isRated
    ? 'Рейтинги обновлены. Если места исправлены, посчитайте их ещё раз.'
    : 'Рейтинги ещё не посчитаны.'
  return (
    <>
      <Figures
        items={[
          ['Активных', left],
          ['Выбыло', lists.eliminated.length],
          ['Всего', entries.length],
        ]}
      />
      {left > 1 ? (
        <EmptyState icon={Hourglass} title="Турнир не готов" text={`Осталось ${left} активных игроков.`} />
      ) : (
        <EmptyState
          icon={isOver ? Trophy : Flag}
          title={isOver ? 'Турнир завершен' : 'Турнир готов к завершению'}
          text={
            <>
              {winner && <strong>Победитель: {winner.player?.name}. </strong>}
              {isOver ? ratings : `Остался ${FEW[left]} активный игрок.`}
            </>
          }
        >
          <Button
            size="lg"
            variant={isOver && isRated ? 'default' : 'filled'}
            loading={isEnding}
            disabled={!entries.length}
            onClick={end}
          >
            {!isOver ? 'Завершить турнир' : isRated ? 'Пересчитать рейтинги' : 'Посчитать рейтинги'}
          </Button>
        </EmptyState>
      )}
    </>
  )
}
