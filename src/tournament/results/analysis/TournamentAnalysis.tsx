/*
 * Works in two steps, each behind its own button: the first finds the latest finished tournament
 * and shows its analysis, the second has its ratings counted and stored. The tournament found by
 * the first step is kept in state and handed to the second, so nothing can be applied before
 * something was analysed. Both steps first ask whether ratings exist already and stop with a
 * message if they do.
 */
import { Alert, Button, Group } from '@mantine/core'
import { CircleCheck, ScanSearch, Trophy } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, PARTICIPANTS } from '@/ui/text/format.ts'
import { calculateRpsPool, formatRps } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { isRated } from '../../seating/queries.ts'
import { readPrizes } from '../../structures/queries.ts'
import { findLatestFinished, recalculateTournament } from '../actions.ts'
import { AnalysedTournament } from './AnalysedTournament.tsx'

const ANEW = 'Для пересчета используйте компонент "Пересчет рейтингов турнира".'
const TO_PLAYERS = ['игроку', 'игрокам', 'игрокам'] as const

/** Shows what the last tournament's places will bring before that is stored. */
export function TournamentAnalysis({ clubId }: { clubId?: string }) {
  const pointsPerRouble = usePointsPerRouble()
  const [analysed, setAnalysed] = useState<{ id: string; name: string }>()
  // An id rather than a flag: once another tournament is analysed the ids differ, so the button
  // works again and the success note goes.
  const [applied, setApplied] = useState('')

  const [analyzeLatestTournament, isAnalysing] = useWrite(
    async () => {
      const latest = await findLatestFinished(clubId)
      if (!latest) throw new Refused('Нет завершенных турниров')
      if (await isRated(latest.id)) {
        toast.error(
          'Турнир уже проанализирован',
          `Турнир "${latest.name}" уже имеет результаты расчета рейтингов. ${ANEW}`,
        )
        // The error has been shown by now; null keeps done from adding a success message to it.
        return null
      }
      const { tournament, registrations } = await readPrizes(latest.id)
      // Set only after the prizes have been read, so a failed read leaves the earlier analysis on
      // show.
      setAnalysed(latest)
      const players = counted(registrations.length, PARTICIPANTS)
      const pool = formatRps(calculateRpsPool(tournament, registrations, pointsPerRouble))
      return `Турнир "${latest.name}" проанализирован. ${players}, призовой фонд ${pool}`
    },
    {
      done: (text) => (text ? ['Анализ завершен', text] : undefined),
      failed: 'Ошибка анализа',
    },
  )
  const [applyAnalyzedRatings, isApplying] = useWrite(
    async ({ id, name }: { id: string; name: string }) => {
      // Asked again because ratings may have been stored between the analysis and this click,
      // perhaps by somebody else.
      if (await isRated(id)) {
        toast.error('Рейтинги уже применены', `Для турнира "${name}" рейтинги уже были рассчитаны. ${ANEW}`)
        return 0
      }
      // A reply without results counts as an empty list, which gives 0 below.
      const { results = [] } = await recalculateTournament(id)
      setApplied(id)
      return results.length
    },
    {
      // A count of 0, from the early return or from an empty list, yields no success text.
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
  // Each button is disabled while the other's work runs, so the analysed tournament can't change
  // while its ratings are being applied. The key on AnalysedTournament makes React mount it afresh
  // for another tournament, with no state left from the one before.
  return (
    <Card title="Анализатор турнира" caption="Показывает очки последнего турнира до того, как они записаны">
      <Group gap="sm">
        <Button
          variant={analysed ? 'default' : 'filled'}
          leftSection={<ScanSearch size={18} />}
          disabled={isAnalysing || isApplying}
          onClick={analyzeLatestTournament}
        >
          {isAnalysing ? 'Анализируем...' : 'Анализировать последний турнир'}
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
