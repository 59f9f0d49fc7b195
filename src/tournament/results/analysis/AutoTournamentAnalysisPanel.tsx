/*
 * Runs an analysis of a tournament's setup on request and shows it in four tabs. `readSetup`
 * reduces the tournament to the few fields that `analyzeTournament` takes; history for the same
 * format is loaded alongside and goes to the forecast tab, not into the analysis. The panel moves
 * from an invitation to start, through a progress card, to the result, and the button in the last
 * tab runs it again.
 */
import { Badge, Button, Group, Progress } from '@mantine/core'
import { RefreshCw, ScanSearch } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { entryFee } from '../../record/fields.ts'
import { TOURNAMENT_FORMAT_LABELS } from '../../record/formats.ts'
import type { Tournament } from '../../record/queries.ts'
import { TOURNAMENT_FORMAT_PROFILES } from './format-profiles.ts'
import { type History, loadHistoricalData } from './history.ts'
import { SetupForecast } from './SetupForecast.tsx'
import { SetupOverview } from './SetupOverview.tsx'
import { SetupRps } from './SetupRps.tsx'
import { type AutoAnalysisResult, analyzeTournament, type RiskLevel } from './setup-analysis.ts'

/**
 * Keyed by `RiskLevel`, so a new level won't compile until it has a label and a colour here.
 */
const RISKS: Record<RiskLevel, [label: string, color: string]> = {
  low: ['Низкий риск', 'live'],
  medium: ['Средний риск', 'warning'],
  high: ['Высокий риск', 'accent'],
  critical: ['Критический риск', 'danger'],
}

/**
 * Fills the gaps that a tournament may leave. A missing format becomes 'freezeout'. For the player
 * limit `||` is used, so 0 means unlimited just as null does; the infinity must be tested with
 * `Number.isFinite` before it is displayed.
 */
const readSetup = (tournament: Tournament) => ({
  tournament_format: tournament.tournament_format ?? 'freezeout',
  buy_in: entryFee(tournament),
  starting_chips: tournament.starting_chips,
  max_players: tournament.max_players || Number.POSITIVE_INFINITY,
})

/** Judges how a tournament is set up, before it is played. */
export function AutoTournamentAnalysisPanel({ tournament }: { tournament: Tournament }) {
  const setup = readSetup(tournament)
  // Undefined until a run has succeeded. Analysis and history are kept in one value, so they
  // change together, but the history may be missing while the analysis is there.
  const [found, setFound] = useState<{ analysis: AutoAnalysisResult; history: History | undefined }>()
  // The open tab is kept here because the tabs are unmounted during a run; after an update the
  // reader returns to the tab he left.
  const [part, setPart] = useState('overview')
  const [runAnalysis, isRunning] = useWrite(
    async () => {
      // Awaited before anything is stored: if loading throws, `setFound` isn't reached and the
      // earlier result remains.
      const history = await loadHistoricalData(setup.tournament_format)
      // When no history comes back, that of the run before is kept. The updater form reads the
      // latest state after the wait, not the one captured when the run began.
      setFound((before) => ({ analysis: analyzeTournament(setup), history: history ?? before?.history }))
    },
    { failed: 'Не удалось выполнить анализ турнира' },
  )

  // Checked before `found`, so a repeated run also replaces the shown result with this card. The
  // bar's 66 is a fixed value and doesn't measure progress.
  if (isRunning)
    return (
      <Card title="Анализ турнира..." caption="Проводим глубокий анализ параметров и исторических данных">
        <Progress value={66} animated aria-label="Анализ турнира" />
      </Card>
    )
  if (!found)
    return (
      <EmptyState icon={ScanSearch} title="Анализ не выполнен" text={tournament.name}>
        <Button onClick={runAnalysis}>Запустить анализ</Button>
      </EmptyState>
    )
  const { analysis, history } = found
  // The colour marks the badge and is passed on to the overview's score bar, so both show the same
  // risk.
  const [risk, color] = RISKS[analysis.risk_level]
  const format = setup.tournament_format
  // Undefined for a format without a profile. The caption then falls back to the general label and
  // finally to the raw format, while the tabs receive the missing profile as it is.
  const profile = TOURNAMENT_FORMAT_PROFILES[format]
  return (
    <>
      <SectionHeading
        title="Автоматический анализ турнира"
        caption={`Формат: ${profile?.name ?? TOURNAMENT_FORMAT_LABELS[format] ?? format}`}
      >
        <strong>{analysis.overall_score.toLocaleString('ru-RU')} из 100</strong>
        <Badge size="lg" color={color}>
          {risk}
        </Badge>
      </SectionHeading>
      <PanelTabs
        label="Анализ"
        value={part}
        onChange={setPart}
        tabs={[
          {
            id: 'overview',
            label: 'Обзор',
            content: <SetupOverview setup={setup} profile={profile} analysis={analysis} color={color} />,
          },
          {
            id: 'forecast',
            label: 'Прогнозы',
            content: <SetupForecast predictions={analysis.predictions} history={history} />,
          },
          {
            id: 'rps',
            label: 'RPS',
            content: <SetupRps adjustments={analysis.rps_adjustments} profile={profile} />,
          },
          {
            id: 'advice',
            label: 'Рекомендации',
            content: (
              <>
                <SectionHeading level={3} title="Рекомендации по оптимизации" />
                <ul>
                  {analysis.recommendations.map((text) => (
                    <li key={text}>{text}</li>
                  ))}
                </ul>
                <Group>
                  <Button variant="default" leftSection={<RefreshCw size={18} />} onClick={runAnalysis}>
                    Обновить анализ
                  </Button>
                </Group>
              </>
            ),
          },
        ]}
      />
    </>
  )
}
