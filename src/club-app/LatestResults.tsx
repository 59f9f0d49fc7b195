/*
 * Lists how one tournament ended, cut to the first rows until the reader asks for the rest. A
 * single flag decides both how much of the results is listed and what the button under them says.
 * The rows keep the order in which the results arrive, and a press on one hands the player's id to
 * the caller.
 */
import { Badge, Button, Group } from '@mantine/core'
import { useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import type { LatestEvening } from '@/tournament/results/latest-results.ts'
import { formatNumber } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { PointsChange } from '@/ui/PointsChange.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'

interface LatestResultsProps {
  latest: LatestEvening
  /** How many are in sight at first. */
  shown?: number
  onPlayerClick: (id: string) => void
}

/** How the last tournament ended. */
export function LatestResults({ latest, shown = 5, onPlayerClick }: LatestResultsProps) {
  // With 12 results and `shown` at 5, five rows stand above a button that counts 12; with exactly
  // 5 there is no button, as nothing is hidden.
  const [isWhole, setIsWhole] = useState(false)
  const { tournament, results } = latest
  // The bounty is mentioned only beside knockouts: 2 knockouts without a bounty read "🥊 2", and
  // with 0 knockouts the caption is left out whatever the bounty.
  return (
    <section>
      <SectionHeading
        title={
          <Group gap="sm">
            Последние результаты {tournament.isKnockout && <Badge color="danger">KO</Badge>}
          </Group>
        }
        caption={tournament.name}
      />
      <RowList rows={isWhole ? results : results.slice(0, shown)}>
        {({ id, player, position, elo_change, knockouts, bounty }) => (
          <Row
            key={id}
            leading={
              <>
                <PlaceBadge place={position} />
                <PlayerAvatar player={player} letter size={40} />
              </>
            }
            title={player.name}
            caption={
              knockouts > 0 && `🥊 ${knockouts}${bounty > 0 ? ` · +${formatNumber(bounty)} RPS баунти` : ''}`
            }
            figure={<PointsChange points={elo_change} />}
            onClick={() => onPlayerClick(player.id)}
          />
        )}
      </RowList>
      {results.length > shown && (
        <Button variant="subtle" color="gray" fullWidth mt="sm" onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? 'Свернуть' : `Показать все результаты (${results.length})`}
        </Button>
      )}
    </section>
  )
}
