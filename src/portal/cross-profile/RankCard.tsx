/*
 * Shows a player's current rank, his way to the next one and the whole ladder. One set of stats
 * drives all three, while a manually given rank takes part only in finding the current one.
 */
import { Badge, Group, Text } from '@mantine/core'
import type { Player } from '@/player/own-player.ts'
import {
  getStatusProgress,
  meetsStatusRequirement,
  PLAYER_STATUSES,
  resolvePlayerStatus,
  statusStatsOf,
} from '@/player/ranks/player-statuses.ts'
import { StatusProgressBar } from '@/player/ranks/StatusProgressBar.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './CrossProfile.module.css'

/** His rank, how far the next one is, and which of all are open to him. */
export function RankCard({ player }: { player: Player }) {
  const stats = statusStatsOf(player)
  // The manual rank goes in here alone. Progress and the open marks below are worked out from the
  // stats, so they can differ from the rank shown at the top.
  const { rank } = resolvePlayerStatus(stats, player.manual_rank)
  const { next, progress, details } = getStatusProgress(stats)
  // Without a next rank the percentage and bar are left out, but the details are still listed. The
  // text is rounded while the bar gets the exact value: 66.6 reads as 67%. Details serve as their
  // own React keys, so they have to differ from each other. A rank that isn't met gets undefined
  // for data-open, which removes the attribute instead of writing "false".
  return (
    <Card level={2} title="Ранг">
      <Group wrap="nowrap">
        <img className={classes.rank} src={rank.avatar} alt="" />
        <div>
          <Text fw={700}>{rank.name}</Text>
          <Text size="sm" c="dimmed">
            {rank.title}
          </Text>
        </div>
      </Group>
      {next && (
        <>
          <Text size="sm" display="flex" style={{ justifyContent: 'space-between' }}>
            <span>До {next.name}</span>
            <b>{Math.round(progress)}%</b>
          </Text>
          <StatusProgressBar value={progress} color={next.color} label={`До ${next.name}`} />
        </>
      )}
      <Group gap="xs">
        {details.map((detail) => (
          <Badge key={detail} variant="default">
            {detail}
          </Badge>
        ))}
      </Group>
      <Text size="sm" c="dimmed">
        Все ранги
      </Text>
      <ul className={classes.ranks}>
        {PLAYER_STATUSES.map((status) => (
          <li
            key={status.id}
            title={`${status.name} — ${status.description}`}
            data-open={meetsStatusRequirement(status, stats) || undefined}
          >
            <img src={status.avatar} alt="" loading="lazy" />
            {status.name}
          </li>
        ))}
      </ul>
    </Card>
  )
}
