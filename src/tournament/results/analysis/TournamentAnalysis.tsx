import { Alert, Button, Group } from '@mantine/core'
import { CircleCheck, ScanSearch, Trophy } from 'lucide-react'
import { useState } from 'react'
import { backendClient } from '@/core/backend-client.ts'
import { Refused, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Card } from '@/ui/Card.tsx'
import { counted } from '@/ui/format.ts'
import { toast } from '@/ui/toast.ts'
import { findLatestFinished, recalculateTournament } from '../actions.ts'
import { AnalysedTournament } from './AnalysedTournament.tsx'

const isRated = async (tournamentId: string) =>
  (await unwrap(backendClient.from('game_results').select('id').eq('tournament_id', tournamentId).limit(1)))
    .length > 0

const ALREADY = 'Посчитать их заново можно кнопкой «Пересчитать рейтинги».'
const TO_PLAYERS = ['игроку', 'игрокам', 'игрокам'] as const

/** Shows what the last tournament's places will bring before that is stored. */
export function TournamentAnalysis({ clubId }: { clubId?: string }) {
  const [analysed, setAnalysed] = useState<{ id: string; name: string }>()
  const [applied, setApplied] = useState('')

  const [analyzeLatestTournament, isAnalysing] = useWrite(
    async () => {
      const latest = await findLatestFinished(clubId)
      if (!latest) throw new Refused('Нет завершенных турниров')
      if (await isRated(latest.id)) {
        toast.info('Турнир уже проанализирован', `Рейтинги за «${latest.name}» рассчитаны. ${ALREADY}`)
        return null
      }
      setAnalysed(latest)
      return latest.name
    },
    {
      done: (name) => (name ? ['Анализ завершен', `Турнир "${name}" проанализирован`] : undefined),
      failed: 'Ошибка анализа',
    },
  )
  const [applyAnalyzedRatings, isApplying] = useWrite(
    async ({ id, name }: { id: string; name: string }) => {
      if (await isRated(id)) {
        toast.info('Рейтинги уже применены', `Рейтинги за «${name}» уже рассчитаны. ${ALREADY}`)
        return 0
      }
      const { results = [] } = await recalculateTournament(id)
      setApplied(id)
      return results.length
    },
    {
      done: (count) =>
        count
          ? [
              'RPS рейтинги обновлены!',
              `Корректные RPS рейтинги присвоены ${counted(count, TO_PLAYERS)} с учетом настроек системы`,
            ]
          : undefined,
      failed: 'Ошибка применения RPS рейтингов',
    },
  )
  return (
    <Card title="Анализатор турнира" caption="Показывает очки последнего турнира до того, как они записаны">
      <Group gap="sm">
        <Button
          variant={analysed ? 'default' : 'filled'}
          leftSection={<ScanSearch size={18} />}
          loading={isAnalysing}
          disabled={isApplying}
          onClick={analyzeLatestTournament}
        >
          Анализировать последний турнир
        </Button>
        <Button
          leftSection={<Trophy size={18} />}
          loading={isApplying}
          disabled={!analysed || isAnalysing || applied === analysed.id}
          onClick={() => analysed && applyAnalyzedRatings(analysed)}
        >
          Применить рейтинги
        </Button>
      </Group>
      {analysed && applied === analysed.id && (
        <Alert color="live" icon={<CircleCheck />}>
          Рейтинги успешно обновлены!
        </Alert>
      )}
      {analysed && <AnalysedTournament key={analysed.id} tournamentId={analysed.id} />}
    </Card>
  )
}
