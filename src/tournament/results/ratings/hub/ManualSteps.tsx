/*
 * Offers four buttons over the shared rating steps and says above them whether the selected
 * tournament is ready. Calculating, publishing and full processing need a finished tournament,
 * while the leaderboard recount covers the whole scope and works without one. The busy flags come
 * from the same steps object that the waiting list uses, so work started there shows here too.
 */
import { Alert, Button, SimpleGrid } from '@mantine/core'
import { Calculator, Globe, ListOrdered, Zap } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { Tournament } from '../../../record/queries.ts'
import { isFinished } from '../../../record/statuses.ts'
import type { RatingSteps } from './use-rating-steps.ts'

interface ManualStepsProps {
  tournament: Tournament | undefined
  steps: RatingSteps
}

/** Each step by itself, or all of them for the selected tournament. */
export function ManualSteps({ tournament, steps }: ManualStepsProps) {
  // Full processing calculates and publishes in turn, so its button is blocked by either flag,
  // while the single buttons look at their own flag alone.
  const { isCalculating, isRecounting, isPublishing } = steps
  // A tournament that is still running counts as none here. The message below tells the two cases
  // apart by looking at the original prop, and the click handlers test this value again so that
  // the steps receive a defined tournament.
  const ended = tournament && isFinished(tournament.status) ? tournament : undefined
  return (
    <Card title="Ручное управление" caption="Полная обработка турнира и управление рейтингами">
      <Alert color={ended ? 'live' : 'gray'}>
        {ended
          ? `Турнир "${ended.name}" готов к обработке рейтингов`
          : tournament
            ? `Турнир "${tournament.name}" ещё не завершён`
            : 'Выберите завершённый турнир'}
      </Alert>
      <SimpleGrid minColWidth="12.5rem" spacing="sm" verticalSpacing="sm">
        <Button
          variant="default"
          leftSection={<Calculator size={18} />}
          disabled={!ended || isCalculating}
          onClick={() => ended && steps.calculatePoolRps(ended)}
        >
          {isCalculating ? 'Расчёт...' : 'Расчёт Pool RPS'}
        </Button>
        <Button
          variant="default"
          leftSection={<ListOrdered size={18} />}
          disabled={isRecounting}
          onClick={steps.recalculateLeaderboard}
        >
          {isRecounting ? 'Обновление...' : 'Лидерборд'}
        </Button>
        <Button
          variant="default"
          leftSection={<Globe size={18} />}
          disabled={!ended || isPublishing}
          onClick={() => ended && steps.publish(ended)}
        >
          {isPublishing ? 'Публикация...' : 'Опубликовать'}
        </Button>
        <Button
          leftSection={<Zap size={18} />}
          disabled={!ended || isCalculating || isPublishing}
          onClick={() => ended && steps.processTournament(ended)}
        >
          Полная обработка
        </Button>
      </SimpleGrid>
    </Card>
  )
}
