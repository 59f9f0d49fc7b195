/*
 * Shows a player in a dialog: a head with portrait, rank and figures, then tabs for overview,
 * history and achievements. The head and the win rate are taken from the player handed in, so they
 * appear without waiting, while the chart, the list and the summary come from usePlayerHistory.
 * The clubId decides whose history is asked for and under which rating's name and unit the figures
 * stand, so the player handed in must carry figures of that same scope.
 */
import { Anchor, Badge, Group, Stack, Text } from '@mantine/core'
import { Crown } from 'lucide-react'
import { Link } from 'react-router'
import { RatingName } from '@/player/RatingName.tsx'
import type { RankedPlayer } from '@/player/ranked-player.ts'
import { PlayerPortrait } from '@/player/ranks/PlayerPortrait.tsx'
import { getRarityInfo, resolvePlayerStatus, statusStatsOf } from '@/player/ranks/player-statuses.ts'
import { RATINGS } from '@/player/ratings.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { counted, formatDate, formatNumber, formatShortDate, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Achievements } from '../Achievements.tsx'
import { ClanInviteButton } from '../family/ClanInviteButton.tsx'
import { GameHistory } from '../history/GameHistory.tsx'
import { RatingChart } from '../history/RatingChart.tsx'
import { type ProfileResult, usePlayerHistory } from '../queries.ts'
import { buildModalAchievements } from './modal-achievements.ts'

/** As many as the backend gives at once. */
const ALL_RESULTS = 1000

/**
 * player and clubId belong together. PlayerInAddress, for instance, leaves clubId out when the
 * standing it found is rated 'earned', so that figures over all clubs aren't labelled as the
 * club's.
 */
interface PlayerProfileModalProps {
  /** As the ranking behind it shows him; none while nobody is chosen. */
  player: RankedPlayer | undefined
  /** Whose figures and results they are; without one, those over all clubs. */
  clubId?: string
  /**
   * Apart from player, which may be missing: the dialog then has neither title nor content.
   * PlayerInAddress sets this once it has both an address value and a player.
   */
  opened: boolean
  onClose: () => void
}

/** Another player, without leaving the ranking he was found in. */
export function PlayerProfileModal({ player, clubId, opened, onClose }: PlayerProfileModalProps) {
  const isPhone = useScreen('phone')
  // The key makes React build the content anew for another player, so that no state inside it,
  // such as that of the tabs, passes from one to the next.
  return (
    <Modal opened={opened} onClose={onClose} title={player?.name} size="lg" fullScreen={isPhone}>
      {player && <PlayerInModal key={player.id} player={player} clubId={clubId} />}
    </Modal>
  )
}

/**
 * The plus is added by hand for zero and above, so 25 begins with a plus and 0 counts as live, not
 * as danger. A negative number gets no added sign here.
 */
const Total = ({ points }: { points: number }) => (
  <Text span inherit c={points < 0 ? 'danger.3' : 'live'}>
    {points >= 0 && '+'}
    {formatNumber(points)}
  </Text>
)

/**
 * The line below each game in the history: the rating before and after it, so 1200 and 1225 are
 * joined by an arrow.
 */
const showWay = ({ elo_before, elo_after }: ProfileResult) =>
  `${formatNumber(elo_before)} → ${formatNumber(elo_after)}`

/**
 * Mounted when there is a player, so the history is asked for then and not while the dialog stands
 * empty.
 */
function PlayerInModal({ player, clubId }: { player: RankedPlayer; clubId: string | undefined }) {
  // Without a clubId the history isn't narrowed to a club. The limit caps what the chart and the
  // list can show.
  const history = usePlayerHistory(player.id, { clubId, limit: ALL_RESULTS })
  const stats = statusStatsOf(player)
  // The rank is worked out from the figures and the manual_rank together; isManual tells that it
  // was assigned, which adds the crowned badge.
  const { rank, isManual } = resolvePlayerStatus(stats, player.manual_rank)
  // The one place where the scope becomes a rating: it picks the name in the head and the unit of
  // the chart, and keeps the two in step.
  const rating = clubId ? 'club' : 'earned'
  // A share in percent, with 0 for a player without games, where the division would give NaN. With
  // 3 wins in 8 games it is 37.5.
  const winRate = player.games_played ? (100 * player.wins) / player.games_played : 0
  return (
    <Stack gap="lg">
      <Group gap="lg" wrap="nowrap">
        <PlayerPortrait player={player} rank={rank} size={72} />
        <Stack gap="xs" flex={1}>
          <Group gap="sm">
            <Text fw={700}>{rank.name}</Text>
            <Badge>{getRarityInfo(rank.rarity).label}</Badge>
            {isManual && (
              <Badge variant="filled" leftSection={<Crown size={14} aria-hidden />}>
                Назначен
              </Badge>
            )}
          </Group>
          <Text size="sm" c="dimmed">
            {rank.title}
          </Text>
          <Text size="sm" className="figures">
            {formatNumber(player.elo_rating)} <RatingName rating={rating} /> ·{' '}
            {counted(player.games_played, GAMES)} · {counted(player.wins, VICTORIES)}
          </Text>
          <Anchor component={Link} to={`/player/${player.id}`} size="sm">
            Страница игрока
          </Anchor>
        </Stack>
        <ClanInviteButton playerId={player.id} />
      </Group>
      <QueryState query={history} waiting={<WaitingRows />}>
        {({ results, summary }) => {
          // The chart takes the results in the opposite order to the list. toReversed makes a
          // copy; reversing in place would turn round the query's cached array, and the history
          // tab with it.
          const points = results
            .toReversed()
            .map(({ created_at, elo_after }) => ({ label: formatShortDate(created_at), rating: elo_after }))
          // The results may be empty although the player has games. The overview then leaves out
          // the chart, and the history tab shows its empty state; within a club it adds the count,
          // so 12 games without results are told as 12 from the club's former lists. A missing
          // average place is shown as 0.
          return (
            <PanelTabs
              label="Профиль игрока"
              tabs={[
                {
                  id: 'overview',
                  label: 'Обзор',
                  content: (
                    <Stack gap="lg">
                      <Figures
                        items={[
                          ['Винрейт', `${winRate.toFixed(1)}%`],
                          ['Топ 3', formatNumber(summary.topThree)],
                          ['Ср. позиция', summary.averagePlace ?? 0],
                          ['Всего набрано', <Total key="total" points={summary.totalChange} />],
                        ]}
                      />
                      {results.length > 0 && (
                        <Card title="Прогресс рейтинга">
                          <RatingChart points={points} unit={RATINGS[rating].unit} hasAxes />
                        </Card>
                      )}
                    </Stack>
                  ),
                },
                {
                  id: 'history',
                  label: 'История',
                  content: results.length ? (
                    <GameHistory results={results} when={formatDate} below={showWay} />
                  ) : (
                    <EmptyState
                      title="Пока нет истории турниров"
                      text={
                        clubId && player.games_played > 0
                          ? `${counted(player.games_played, GAMES)} из прежних списков клуба`
                          : undefined
                      }
                    />
                  ),
                },
                {
                  id: 'achievements',
                  label: 'Достижения',
                  content: (
                    <Achievements
                      achievements={buildModalAchievements({
                        wins: player.wins,
                        games: player.games_played,
                        rating: player.elo_rating,
                        topThree: summary.topThree,
                        bestGain: summary.bestGain,
                      })}
                    />
                  ),
                },
              ]}
            />
          )
        }}
      </QueryState>
    </Stack>
  )
}
