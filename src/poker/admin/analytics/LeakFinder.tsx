/*
 * Turns the figures of a player's hands into a list of leaks and a score, or says that there are
 * too few hands for either. The leaks are found in `leaks.ts`; here they get their colours and
 * cards.
 */
import { Badge, Stack, Text } from '@mantine/core'
import { CircleCheck, CircleHelp } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { DetailedPlayerStats } from '../../table-kit/hud/play-figures.ts'
import { saysNothing } from './HudFigures.tsx'
import { findPlayerLeaks, scoreOf } from './leaks.ts'

/**
 * Looked up by the severity of a leak, so a new severity needs its colour here.
 */
const COLOURS = { critical: 'danger', warning: 'orange', info: 'yellow' }

/**
 * Both bounds belong to the better colour: 70 is still `live`, 50 still `warning`, and 49 is
 * `danger.3`.
 */
const colourOf = (score: number) => (score >= 70 ? 'live' : score >= 50 ? 'warning' : 'danger.3')

/** What costs somebody money, by the figures of his hands. */
export function LeakFinder({ stats }: { stats: DetailedPlayerStats }) {
  // Has to come first: otherwise chance figures from a few hands would be listed as leaks and
  // scored.
  if (saysNothing(stats))
    return (
      <EmptyState
        icon={CircleHelp}
        title="Недостаточно данных"
        text="Утечки видны, когда сыграно хотя бы двадцать раздач."
      />
    )
  const leaks = findPlayerLeaks(stats)
  // Only the number of leaks goes in, so a critical one weighs as much as one for information.
  const score = scoreOf(leaks.length)
  // The description is the React key of a card, so two leaks of one player must not share the same
  // text.
  return (
    <Stack gap="md">
      <Figures
        items={[
          [
            'Overall Score',
            <Text key="score" span inherit c={colourOf(score)}>
              {score}/100
            </Text>,
          ],
        ]}
      />
      {leaks.length ? (
        <>
          <SectionHeading level={3} title="Обнаруженные утечки" />
          {leaks.map(({ category, severity, description, recommendation }) => (
            <Card
              key={description}
              level={4}
              title={category}
              actions={<Badge color={COLOURS[severity]}>{severity}</Badge>}
            >
              <Text>{description}</Text>
              <Text c="dimmed">💡 {recommendation}</Text>
            </Card>
          ))}
        </>
      ) : (
        <EmptyState icon={CircleCheck} title="Утечки не обнаружены" />
      )}
    </Stack>
  )
}
