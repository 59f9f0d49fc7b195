/*
 * Shows the outcome of one finished tournament. The outer component runs the query by tournament
 * id and leaves waiting and emptiness to QueryState; once there are lines, Played turns them into
 * a ranking, a list of claimed heads and a row of knockout counts. The bounty totals are counted
 * once per data set and feed both the ranking and the knockout badges, so the two agree. Names
 * come from the results, since targets and knockouts are resolved by player id.
 */
import { Badge, Group, Stack } from '@mantine/core'
import { useMemo } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { countBounties, NO_BOUNTIES } from '../bounties.ts'
import { type FinishedTournament, useFinishedLines } from './queries.ts'

interface FinishedLinesProps {
  tournament: Pick<FinishedTournament, 'id' | 'tournament_format'>
  onPlayerClick: (id: string) => void
}

/**
 * Derived from the query with the undefined of a pending read taken out, so its shape follows
 * whatever the query returns.
 */
type Lines = NonNullable<ReturnType<typeof useFinishedLines>['data']>

/** Who took which place, whom each took out, and what it brought. */
export const FinishedLines = ({ tournament, onPlayerClick }: FinishedLinesProps) => (
  <QueryState
    query={useFinishedLines(tournament.id ?? '')}
    waiting={<WaitingRows count={4} />}
    isEmpty={({ results }) => !results.length}
    empty={<EmptyState title="Нет результатов для этого турнира" />}
  >
    {(lines) => <Played {...lines} tournament={tournament} onPlayerClick={onPlayerClick} />}
  </QueryState>
)

/**
 * A component of its own because it uses a hook, which must not be called inside the render
 * callback above.
 */
function Played({
  tournament,
  results,
  entries,
  knockouts,
  targets,
  onPlayerClick,
}: Lines & FinishedLinesProps) {
  // A map from player id to what that player won; somebody missing from it counts as NO_BOUNTIES
  // below.
  const bounties = useMemo(
    () => countBounties(tournament, knockouts, targets),
    [tournament, knockouts, targets],
  )
  // Falls back to a general word when the id is null or has no row in the results.
  const nameOf = (id: string | null) =>
    results.find(({ player_id }) => player_id === id)?.player.name ?? 'Игрок'
  // Targets whose head nobody took are left out, so the section disappears when none was claimed.
  const claimed = targets.filter(({ claimed_by }) => claimed_by)
  // Spreading makes a new array of [id, won] pairs, so sorting leaves the memoized map as it is.
  // Players without a knockout drop out; equal counts keep the order of the map.
  const hunters = [...bounties]
    .filter(([, won]) => won.knockouts)
    .sort(([, a], [, b]) => b.knockouts - a.knockouts)
  return (
    <Stack gap="lg">
      <RowList rows={results}>
        {({ id, player, player_id, position, elo_change }) => {
          // May be undefined for a result without a registration, hence the optional chaining in
          // the facts.
          const entry = entries.find((one) => one.player_id === player_id)
          const won = bounties.get(player_id) ?? NO_BOUNTIES
          // Empty when knockouts bring no points: 2 knockouts worth 50 read "🥊 2 KO +50", the same
          // 2 worth nothing read "🥊 2 KO".
          const gain = won.knockoutRps ? ` +${formatNumber(won.knockoutRps)}` : ''
          const facts = [
            won.knockouts ? `🥊 ${won.knockouts} KO${gain}` : '',
            won.heads ? `🎯 ${won.heads} +${formatNumber(won.headRps)}` : '',
            entry?.reentries ? `RE:\u00A0${entry.reentries}` : '',
            entry?.additional_sets ? `ADD:\u00A0${entry.additional_sets}` : '',
          ]
          return (
            <Row
              key={id}
              leading={
                <>
                  <PlaceBadge place={position} />
                  <PlayerAvatar player={player} size={36} />
                </>
              }
              title={player.name}
              caption={<FactLine facts={facts} />}
              figure={<PointsChange points={elo_change} />}
              onClick={() => onPlayerClick(player.id)}
            />
          )
        }}
      </RowList>
      {claimed.length > 0 && (
        <section>
          <SectionHeading level={4} title="Охота на голов" />
          <Stack gap="xs">
            {claimed.map(({ player_id, claimed_by, bounty_rps }) => (
              <Group key={player_id} gap="sm">
                🎯 {nameOf(claimed_by)} → {nameOf(player_id)}
                {bounty_rps > 0 && <Badge>+{formatNumber(bounty_rps)}</Badge>}
              </Group>
            ))}
          </Stack>
        </section>
      )}
      {hunters.length > 0 && (
        <section>
          <SectionHeading level={4} title={`Нокауты (${formatNumber(knockouts.length)})`} />
          <Group gap="sm">
            {hunters.map(([id, won]) => (
              <Badge key={id} variant="default" size="lg" tt="none">
                🥊 {nameOf(id)} {won.knockouts}
                {won.knockoutRps > 0 && ` +${formatNumber(won.knockoutRps)}`}
              </Badge>
            ))}
          </Group>
        </section>
      )}
    </Stack>
  )
}
