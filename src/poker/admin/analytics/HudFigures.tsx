/*
 * Shows how somebody plays: four figures, the win rate with a bar, and badges for his style. The
 * figures and the style come from `stats`, the win rate from `played`. `LeakFinder` asks
 * `saysNothing` too, so both views agree on when there are too few hands to judge by.
 */
import { Badge, Group, Progress, Stack, Text } from '@mantine/core'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { DetailedPlayerStats } from '../../table-kit/hud/play-figures.ts'
import { playerTypeClassifier } from '../../table-kit/hud/play-style.ts'
import { fillOf, playStyleOf, winRateOf } from './leaks.ts'
import type { PlayedPlayer } from './queries.ts'
import { WinRate } from './WinRate.tsx'

/** With a few hands anybody looks like anything. */
export const saysNothing = (stats: DetailedPlayerStats) => playerTypeClassifier(stats).type === 'Unknown'

interface HudFiguresProps {
  stats: DetailedPlayerStats
  played: PlayedPlayer
}

export function HudFigures({ stats, played }: HudFiguresProps) {
  // The text and the bar show the same rate. The bar takes its length from `fillOf` and its colour
  // from the sign, where 0 counts as a gain.
  const { bbPer100 } = winRateOf(played)
  // The list can be empty for two reasons: too few hands, or a style without extremes. The text in
  // place of the badges asks `saysNothing` again to tell which. The figures above are shown in
  // either case.
  const styles = saysNothing(stats) ? [] : playStyleOf(stats)
  return (
    <Stack gap="lg">
      <Figures
        items={[
          ['VPIP', `${stats.vpip.toFixed(1)}%`],
          ['PFR', `${stats.pfr.toFixed(1)}%`],
          ['AF', stats.af.toFixed(2)],
          ['WTSD', `${stats.wtsd.toFixed(1)}%`],
        ]}
      />
      <div>
        <SectionHeading level={3} title="Win Rate (BB/100)">
          <WinRate bbPer100={bbPer100} />
        </SectionHeading>
        <Progress
          mt="sm"
          color={bbPer100 < 0 ? 'danger' : 'live'}
          value={fillOf(bbPer100)}
          aria-label="Win Rate"
        />
      </div>
      <div>
        <SectionHeading level={3} title="Стиль игры" />
        <Group mt="sm" gap="xs">
          {styles.map((style) => (
            <Badge key={style} size="lg" color="gray">
              {style}
            </Badge>
          ))}
          {!styles.length && (
            <Text c="dimmed">{saysNothing(stats) ? 'Недостаточно данных' : 'Без крайностей'}</Text>
          )}
        </Group>
      </div>
    </Stack>
  )
}
