/*
 * Shows how many players are active, out and entered, and offers one button to end the tournament
 * or count its ratings. With two or more still playing there is only a notice instead of the
 * button. Ending, a first count and a recount all run through the same write, and the rating state
 * is read again once that succeeds.
 */
import { Button, Stack } from '@mantine/core'
import { Flag, Hourglass, Trophy } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { confirmRecount } from '../../record/confirm-recount.ts'
import { isFinished } from '../../record/statuses.ts'
import { useIsRated } from '../queries.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { getPlace } from './places.ts'

/**
 * Russian forms for 1, 2 and 5. The first is needed even though the text appears only above one
 * player: 21 takes it again.
 */
const ACTIVE_PLAYERS = ['активный игрок', 'активных игрока', 'активных игроков'] as const

/** The end of a tournament: offered as soon as nobody is left to play against. */
export function FinishTournament({ panel: { tournament, entries, lists, actions } }: { panel: EntryPanel }) {
  const isOver = isFinished(tournament.status)
  // Until the answer is there, ratings count as done, so a press on a finished tournament asks
  // first.
  const { data: isRated = true, refetch } = useIsRated(tournament.id, isOver)
  const [end, isEnding] = useWrite(async () => {
    // Only a repeated count needs consent; a no leaves before anything is written.
    if (isOver && isRated && !(await confirmRecount(tournament))) return
    if (await actions.finishTournamentWithRatings()) refetch()
  })
  // Zero counts as ready too, so a tournament without entries gets as far as the button, which is
  // then disabled.
  const left = lists.playing.length
  // Undefined while nobody holds first place; the winner's line is then left out.
  const winner = entries.find((entry) => getPlace(entry) === 1)
  const ratings = isRated
    ? 'Рейтинги обновлены. Если места исправлены, посчитайте их ещё раз.'
    : 'Рейтинги ещё не посчитаны.'
  return (
    <Stack gap="lg">
      <SectionHeading level={3} title="Завершение турнира" caption="Автоматический расчет рейтингов" />
      <Figures
        items={[
          ['Активных', left],
          ['Выбыло', lists.eliminated.length],
          ['Всего', entries.length],
        ]}
      />
      {left > 1 ? (
        <EmptyState
          icon={Hourglass}
          title="Турнир не готов"
          text={`Осталось ${counted(left, ACTIVE_PLAYERS)}.`}
        />
      ) : (
        <EmptyState
          icon={isOver ? Trophy : Flag}
          title={isOver ? 'Турнир завершен' : 'Турнир готов к завершению'}
          text={
            <>
              {winner && <strong>Победитель: {winner.player?.name}. </strong>}
              {isOver ? ratings : left ? 'Остался один активный игрок.' : 'Активных игроков не осталось.'}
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
    </Stack>
  )
}
