/*
 * Renders the results of one tournament as a section: a heading that carries its name, then a row
 * for each player. `FirstRows` receives the full list with the number to show at first, and hands
 * the rows to display to the inner function, which draws them through `RowList`. Pressing a row
 * reports the player's id, not the id of the result.
 */
import { Badge, Group, Stack } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { FirstRows } from '@/ui/lists/FirstRows.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { LatestEvening } from './latest-results.ts'

interface LatestResultsProps {
  latest: LatestEvening
  /** How many are in sight at first. */
  shown?: number
  onPlayerClick: (id: string) => void
  /** What this page calls things, where it speaks another language. */
  texts?: typeof TEXTS
}

/**
 * Serves both as the default and as the type of the `texts` prop, so a key added here becomes
 * required from callers that pass their own. The knockout badge and the bounty caption are written
 * in the markup and don't change with these texts.
 */
const TEXTS = {
  title: 'Последние результаты',
  showAll: 'Показать все результаты',
  collapse: 'Свернуть',
}

/** How the last tournament ended. */
export function LatestResults({ latest, shown = 5, onPlayerClick, texts = TEXTS }: LatestResultsProps) {
  const { tournament, results } = latest
  // A row's caption depends on knockouts first: 3 knockouts with a bounty of 40 give "🥊 3 · +40
  // RPS баунти", and a bounty of 0 drops the part after the count. With no knockouts there is no
  // caption, even if a bounty is recorded.
  return (
    <Stack component="section" gap="md">
      <SectionHeading
        title={
          <Group gap="sm">
            {texts.title}{' '}
            {tournament.isKnockout && (
              <Badge variant="filled" color="danger">
                KO
              </Badge>
            )}
          </Group>
        }
        caption={tournament.name}
      />
      <FirstRows name="latest results" rows={results} shown={shown} texts={texts}>
        {(rows) => (
          <RowList rows={rows}>
            {({ id, player, position, elo_change, knockouts, bounty }) => (
              <Row
                key={id}
                leading={
                  <>
                    <PlaceBadge place={position} />
                    <PlayerAvatar player={player} size={40} />
                  </>
                }
                title={player.name}
                caption={
                  knockouts > 0 &&
                  `🥊 ${knockouts}${bounty > 0 ? ` · +${formatNumber(bounty)} RPS баунти` : ''}`
                }
                figure={<PointsChange points={elo_change} />}
                onClick={() => onPlayerClick(player.id)}
              />
            )}
          </RowList>
        )}
      </FirstRows>
    </Stack>
  )
}
