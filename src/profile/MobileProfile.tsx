import { PushToggleCard } from '@/core/notifications/PushToggleCard.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { StatusCarousel } from '@/player/ranks/StatusCarousel.tsx'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatNumber, GAMES } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { Achievements } from './Achievements.tsx'
import { ClanSection } from './family/ClanSection.tsx'
import { getPointsWon, getPrizeStreak } from './form.ts'
import { GameHistory } from './GameHistory.tsx'
import { LiveTournamentBanner } from './LiveTournamentBanner.tsx'
import { OwnClubs } from './OwnClubs.tsx'
import classes from './Profile.module.css'
import { ProfileHead } from './ProfileHead.tsx'
import { RecentForm } from './RecentForm.tsx'
import { RecentTrend } from './RecentTrend.tsx'
import { RegistrationCards } from './registrations/RegistrationCards.tsx'
import { PlayerTickets } from './tickets/PlayerTickets.tsx'
import { PROFILE_HEAD, type ProfileArrangementProps } from './use-profile.ts'
import { DiamondWallet } from './wallet/DiamondWallet.tsx'

const RECENT = 10
const IN_HISTORY = 5

/** The profile as one column of cards. */
export function MobileProfile({
  profile,
  notice,
  onChooseAvatar,
  onOpenLobby,
  onOpenResult,
}: ProfileArrangementProps) {
  const { player, stats, summary, playing, registrations } = profile
  const results = profile.results.slice(0, RECENT)
  const streak = getPrizeStreak(profile.results)
  return (
    <PublicPage width="player" head={PROFILE_HEAD}>
      {notice}
      <ProfileHead profile={profile} onChooseAvatar={onChooseAvatar} />
      {playing && <LiveTournamentBanner registration={playing} action="Открыть" onOpen={onOpenLobby} />}
      <Figures
        items={[
          ['Win Rate', `${profile.winRate}%`],
          ['Ср. позиция', summary?.averagePlace ?? '—'],
          [
            'RPS',
            summary ? formatNumber(getPointsWon(results)) : '—',
            results.length > 0 && `за ${counted(results.length, GAMES)}`,
          ],
          ['Лучшее место', summary?.bestPlace ?? '—'],
          ['Серия призов', summary ? streak : '—'],
          summary?.knockouts
            ? ['🥊 Нокауты', formatNumber(summary.knockouts)]
            : ['Всего игр', formatNumber(stats.gamesPlayed)],
        ]}
      />
      <OwnClubs />
      {results.length > 1 && <RecentTrend rating={stats.rating} results={results} />}
      {results.length > 0 && (
        <Card title="Форма (последние 5)" actions={streak > 0 && <span>🔥 {streak} подряд</span>}>
          <RecentForm results={results} />
        </Card>
      )}
      {profile.achievements && <Achievements achievements={profile.achievements} />}
      <StatusCarousel {...stats} manualRank={player.manual_rank} />
      <ClanSection />
      <DiamondWallet playerId={player.id} />
      <PlayerTickets playerId={player.id} />
      {registrations && <RegistrationCards registrations={registrations} onOpenLobby={onOpenLobby} />}
      {results.length > 0 && (
        <section className={classes.section}>
          <SectionHeading title="История игр" caption={`Последние ${Math.min(results.length, IN_HISTORY)}`} />
          <GameHistory results={results.slice(0, IN_HISTORY)} onOpen={onOpenResult} />
        </section>
      )}
      <PushToggleCard playerId={player.id} />
    </PublicPage>
  )
}
