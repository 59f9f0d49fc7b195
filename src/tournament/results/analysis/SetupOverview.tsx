/*
 * Sums up the analysis of a tournament's setup: a bar for the overall score, cards with the
 * format's traits and the tournament's own parameters, and the warnings. It only displays what it
 * is given; the score and the warnings come from `analysis`, the traits from `profile`. The traits
 * card and the warnings are left out when there is nothing to put in them.
 */
import { Alert, SimpleGrid } from '@mantine/core'
import { TriangleAlert } from 'lucide-react'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import type { FormatProfile } from './format-profiles.ts'
import { ShareBar } from './ShareBar.tsx'
import type { AutoAnalysisResult, TournamentSetup } from './setup-analysis.ts'

interface SetupOverviewProps {
  setup: TournamentSetup
  /** None for a format that isn't known by itself. */
  profile: FormatProfile | undefined
  analysis: AutoAnalysisResult
  /**
   * Chosen by the parent from the risk level, not from the score.
   */
  color: string
}

export function SetupOverview({ setup, profile, analysis, color }: SetupOverviewProps) {
  const { overall_score, warnings } = analysis
  // An unlimited tournament carries infinity as its maximum, which has to be shown in words
  // instead of being formatted as a number.
  const isLimited = Number.isFinite(setup.max_players)
  // The score is out of 100 but the bar takes a fraction: 72 gives a share of 0.72 beside the text
  // "72/100". The profile's factors go the other way, 0.65 becoming "65%". Warnings are keyed by
  // their text, so two alike would clash.
  return (
    <>
      <ShareBar
        label="Общая оценка"
        share={overall_score / 100}
        value={`${overall_score.toLocaleString('ru-RU')}/100`}
        color={color}
      />
      <SimpleGrid minColWidth="18rem">
        {profile && (
          <Card title="Характеристики">
            <Facts
              items={[
                ['Скорость', profile.characteristics.speed],
                ['Навык', `${Math.round(100 * profile.characteristics.skill_factor)}%`],
                ['Удача', `${Math.round(100 * profile.characteristics.luck_factor)}%`],
              ]}
            />
          </Card>
        )}
        <Card title="Параметры">
          <Facts
            items={[
              ['Стартовый стек', `${formatNumber(setup.starting_chips)} фишек`],
              ['Макс. игроки', isLimited ? formatNumber(setup.max_players) : 'Без ограничения'],
              ['Орг. взнос', formatRubles(setup.buy_in)],
            ]}
          />
        </Card>
      </SimpleGrid>
      {warnings.length > 0 && (
        <Alert color="warning" icon={<TriangleAlert />} title="Обнаружены потенциальные проблемы:">
          {warnings.map((warning) => (
            <div key={warning}>• {warning}</div>
          ))}
        </Alert>
      )}
    </>
  )
}
