import { useAuth } from '@/core/session/session.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { useMoveNotices } from '../play/moves.ts'
import { DesktopLobby } from './DesktopLobby.tsx'
import { KeepGuestForm, NameForm } from './GuestForms.tsx'
import { LobbyFigures } from './LobbyFigures.tsx'
import { LobbyHero } from './LobbyHero.tsx'
import { useOpenTable } from './open-table.ts'
import { TournamentInAddress } from './satellites/TournamentInAddress.tsx'
import { DESKTOP_TEXTS, PHONE_TEXTS } from './satellites/texts.ts'
import { useSatellites } from './satellites/use-satellites.ts'
import { TelegramPokerLobby } from './TelegramPokerLobby.tsx'

/** The online satellites, on a page of their own and in the mini app. Who has no player yet gets one for a name. */
export default function OnlinePoker() {
  const { user, loading } = useAuth()
  const own = useOwnPlayer()
  const isWide = useScreen('desktop')
  if (loading) return <WaitingState />
  if (user)
    return own.data ? (
      <Lobby key={own.data.id} player={own.data} isGuest={user.is_anonymous} />
    ) : (
      <PublicPage width="player">
        <Unread query={own} />
      </PublicPage>
    )
  return isWide ? (
    <PublicPage width="form">
      <NameForm level={1} />
    </PublicPage>
  ) : (
    <Lobby />
  )
}

interface LobbyProps {
  /** Missing for a visitor. */
  player?: Player
  isGuest?: boolean
}

function Lobby({ player, isGuest }: LobbyProps) {
  const isWide = useScreen('desktop')
  const openTable = useOpenTable(isWide)
  const playerId = player?.id ?? ''
  const satellites = useSatellites(playerId, isWide ? DESKTOP_TEXTS : PHONE_TEXTS, openTable)
  useMoveNotices(playerId, openTable)
  const lobby = { playerId, satellites, openTable }
  const about = (
    <>
      {player && <PlayerStatsCard playerStats={player} />}
      <LobbyFigures playerId={playerId} satellites={satellites} />
    </>
  )
  return (
    <>
      {isWide ? (
        <PublicPage
          width="public"
          aside={
            <>
              {about}
              {isGuest && <KeepGuestForm />}
              <Card
                title="Офлайн-турниры"
                caption="Записаться на живой турнир"
                to={getSiteAddress('aggregator', '/tournaments')}
                isElsewhere
                actions={<strong>Играть</strong>}
              />
            </>
          }
        >
          <LobbyHero />
          <DesktopLobby {...lobby} />
        </PublicPage>
      ) : (
        <PublicPage width="player">
          <LobbyHero />
          {!player && <NameForm />}
          <TelegramPokerLobby {...lobby} />
          {about}
          {isGuest && <KeepGuestForm />}
        </PublicPage>
      )}
      <TournamentInAddress playerId={playerId} steps={satellites.steps} />
    </>
  )
}
