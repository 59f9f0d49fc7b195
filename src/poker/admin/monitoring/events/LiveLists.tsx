/*
 * Renders the open tables and the listed tournaments as rows, or an empty state when there are
 * none. The rows come from `readPlay` already filtered, counted and cut to length, so nothing is
 * read or sorted here; what is worked out on the spot is text and the points pool.
 */
import { Group } from '@mantine/core'
import { Spade, Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { OnlineStatusBadge } from '@/poker/tournaments/OnlineStatusBadge.tsx'
import { findPointsPool } from '@/poker/tournaments/prizes.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { HandPhase } from '../../HandPhase.tsx'
import classes from './LiveLists.module.css'
import type { LiveTable, LiveTournament } from './queries.ts'

const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <span className={classes.figure}>
    {children}
    <small>{label}</small>
  </span>
)

export function LiveTables({ tables }: { tables: LiveTable[] }) {
  if (!tables.length)
    return <EmptyState icon={Spade} title="Нет активных столов" text="Создайте стол на вкладке «Столы»." />
  // A table outside a tournament has no name to add, and `filter(Boolean)` drops the gap, so
  // blinds of 10 and 20 read "Stakes: 10/20" with no separator after them. `hand` is undefined
  // when the table's current hand is not among the open ones, hence `hand?.pot`.
  return (
    <RowList rows={tables}>
      {({ id, name, status, small_blind, big_blind, tournament, players, max_players, hand }) => (
        <Row
          key={id}
          leading={status === 'playing' ? <LiveDot /> : <span className={classes.waiting} aria-hidden />}
          title={name}
          caption={[`Stakes: ${small_blind}/${big_blind}`, tournament?.name].filter(Boolean).join(' · ')}
          hasLongActions
          actions={
            <Group gap="lg" wrap="nowrap">
              <Figure label="игроков">
                {players}/{max_players}
              </Figure>
              <Figure label="в банке">{formatNumber(hand?.pot)}</Figure>
              <span className={classes.badge}>
                <HandPhase hand={hand} />
              </span>
            </Group>
          }
        />
      )}
    </RowList>
  )
}

export function LiveTournaments({ tournaments }: { tournaments: LiveTournament[] }) {
  if (!tournaments.length)
    return (
      <EmptyState
        icon={Trophy}
        title="Нет активных турниров"
        text="Здесь стоят те, в которые записываются или играют."
      />
    )
  // `...pool` gathers the fields not named before it, among them the prize fields that
  // `findPointsPool` works from together with the number of entries. A missing level or level 0 is
  // shown as 1. With 9 entered and 2 eliminated the first figure reads 7/9.
  return (
    <RowList rows={tournaments}>
      {({ id, name, status, current_level, remaining, players, ...pool }) => (
        <Row
          key={id}
          leading={<Trophy size={20} color="var(--warning)" aria-hidden />}
          title={name}
          caption={`Уровень ${current_level || 1}`}
          hasLongActions
          actions={
            <Group gap="lg" wrap="nowrap">
              <Figure label="осталось">
                {remaining}/{players}
              </Figure>
              <Figure label="RPS пул">{formatNumber(findPointsPool(pool, players))}</Figure>
              <span className={classes.badge}>
                <OnlineStatusBadge status={status} />
              </span>
            </Group>
          }
        />
      )}
    </RowList>
  )
}
