import { Stack, Text } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useResultsOverview } from '@/tournament/results/public/queries.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { PointsChange } from '@/ui/PointsChange.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import type { ClubAppScope } from '../tabs.ts'
import { PastTournaments } from './PastTournaments.tsx'

/** All evenings of a club that are over, and who did best in them. */
export default function ClubAllResults({ club, openTab }: ClubAppScope) {
  const overview = useResultsOverview(club?.id ?? '')
  const player = usePlayerInAddress()
  if (!club) return null
  return (
    <Columns aside={<OwnCard club={club} openTab={openTab} />}>
      <SectionHeading level={1} title="Результаты" caption="Все итоги клуба" />
      <QueryState query={overview} waiting={<WaitingRows count={12} />}>
        {({ tournaments, participants, leader, leaderPoints, top }) => (
          <Stack gap="lg">
            <Figures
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
