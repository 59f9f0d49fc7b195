/*
 * Sums up a club's finished tournaments: totals, a ranking by rating change, and a searchable list
 * below. The totals and the ranking come from one overview query and wait together inside
 * QueryState. PastTournaments stands outside it and reads by club id, so it does not wait for the
 * overview. Both lists open a player through the same opener.
 */
import { Stack, Text } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useResultsOverview } from '@/tournament/results/public/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import type { ClubAppScope } from '../scope.ts'
import { PastTournaments } from './PastTournaments.tsx'

/** All evenings of a club that are over, and who did best in them. */
export default function ClubAllResults({ club, openTab }: ClubAppScope) {
  // React needs the same hooks on every render, so this runs before the early return even without
  // a club. The fallback id merely satisfies the call; nothing of its result is drawn then.
  const overview = useResultsOverview(club?.id ?? '')
  const player = usePlayerInAddress()
  // Past this point the club is known to exist, which OwnCard and PastTournaments rely on.
  if (!club) return null
  // Places in the ranking come from the order in which `top` arrives, the first entry being place
  // 1, so the query must deliver it sorted. The win rate is rounded to whole percent: 7 wins in 20
  // games give 35%, 1 in 3 gives 33%. It is left out at zero wins, which also avoids dividing zero
  // by zero for someone without games. An empty `top` shows a dash for the number of players and
  // an empty state for the list, and without a leader the third figure keeps its bare label.
  return (
    <Columns aside={<OwnCard club={club} openTab={openTab} />}>
      <SectionHeading level={1} title="Результаты" caption="Все итоги клуба" />
      <QueryState query={overview} waiting={<WaitingRows count={12} />}>
        {({ tournaments, participants, leader, leaderPoints, top }) => (
          <Stack gap="lg">
            <Figures
              isAboveList
              items={[
                ['Турниров', formatNumber(tournaments)],
                ['Участников', formatNumber(participants)],
                [leader ? `Лидер: ${leader}` : 'Лидер', formatNumber(leaderPoints)],
              ]}
            />
            <Card
              title="Топ-10 по ELO"
              caption="Лидеры клуба по изменению рейтинга"
              actions={
                <Text size="sm" c="dimmed">
                  Всего игроков: {top.length ? formatNumber(participants) : '-'}
                </Text>
              }
            >
              {top.length ? (
                <RowList rows={top}>
                  {(one) => (
                    <Row
                      key={one.id}
                      leading={
                        <>
                          <PlaceBadge place={top.indexOf(one) + 1} />
                          <PlayerAvatar player={one} size={36} />
                        </>
                      }
                      title={one.name}
                      caption={
                        <>
                          <span>{counted(one.games, GAMES)}</span>
                          <span>{counted(one.wins, VICTORIES)}</span>
                          {one.wins > 0 && <span>{Math.round((100 * one.wins) / one.games)}% WR</span>}
                        </>
                      }
                      figure={<PointsChange points={one.change} />}
                      onClick={() => player.open(one.id)}
                    />
                  )}
                </RowList>
              ) : (
                <EmptyState title="Нет данных для отображения" />
              )}
            </Card>
          </Stack>
        )}
      </QueryState>
      <PastTournaments clubId={club.id} onPlayerClick={player.open} />
    </Columns>
  )
}
