import { Button } from '@mantine/core'
import { Flag, Hourglass, Trophy } from 'lucide-react'
import { useAction } from '@/core/use-action.ts'
import { Figures } from '@/ui/Figures.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { isFinished } from '../structures/tournament-fields.ts'
import type { EntryActions } from './actions.ts'

interface FinishTournamentProps {
  status: string
  playing: number
  eliminated: number
  total: number
  finish: EntryActions['finish']
  onFinished: () => void
}

const FEW = ['ноль', 'один']

/** The end of a tournament: offered as soon as nobody is left to play against. */
export function FinishTournament(props: FinishTournamentProps) {
  const { status, playing, eliminated, total, finish, onFinished } = props
  const [end, isEnding] = useAction(async () => {
    if (await finish()) onFinished()
  })
  const isOver = isFinished(status)
  return (
    <>
      <Figures
        items={[
          ['Активных', playing],
          ['Выбыло', eliminated],
          ['Всего', total],
        ]}
      />
      {playing > 1 ? (
        <EmptyState icon={Hourglass} title="Турнир не готов" text={`Осталось ${playing} активных игроков.`} />
      ) : (
        <EmptyState
          icon={isOver ? Trophy : Flag}
          title={isOver ? 'Турнир завершен' : 'Турнир готов к завершению'}
          text={
            isOver
              ? 'Рейтинги обновлены. Если места исправлены, посчитайте их ещё раз.'
              : `Остался ${FEW[playing]} активный игрок.`
          }
        >
          <Button
            size="lg"
            variant={isOver ? 'default' : 'filled'}
            loading={isEnding}
            disabled={!total}
            onClick={end}
          >
            {isOver ? 'Пересчитать рейтинги' : 'Завершить турнир'}
          </Button>
        </EmptyState>
      )}
    </>
  )
}
