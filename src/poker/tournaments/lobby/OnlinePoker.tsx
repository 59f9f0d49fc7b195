/*
 * Puts the whole online lobby together for a visitor, a guest and a signed-in player. The outer
 * component waits for the session and the player; the inner one reads the satellites once and
 * shares them with the hero, the figures, the tabs and the dialog opened from the address. Screen
 * width and the presence of a player then decide which parts appear and where.
 */
import { useRef } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import { PurchaseInAddress } from '@/profile/wallet/PurchaseInAddress.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { useOpenTable } from '../open-table.ts'
import { KeepGuestForm, NameForm } from './GuestForms.tsx'
import classes from './Lobby.module.css'
import { LobbyFigures } from './LobbyFigures.tsx'
import { LobbyHero } from './LobbyHero.tsx'
import { LobbyTabs } from './LobbyTabs.tsx'
import { TournamentInAddress } from './satellites/TournamentInAddress.tsx'
import { DESKTOP_TEXTS, PHONE_TEXTS } from './satellites/texts.ts'
import { useSatellites } from './satellites/use-satellites.ts'

/** The online satellites, on a page of their own and in the mini app. Who has no player yet gets one for a name. */
export default function OnlinePoker() {
  const { user, loading } = useAuth()
  const own = useOwnPlayer()
  // Comes before the test for a user: otherwise someone signed in would briefly get the visitor's
  // lobby while his session is read.
  if (loading) return <WaitingState />
  // Signed in is not enough, the player's record has to be there too; until then Unread shows how
  // that query stands. The key remounts the lobby when the player changes, so no state passes from
  // one to the next.
  if (user)
    return own.data ? (
      <Lobby key={own.data.id} player={own.data} isGuest={user.is_anonymous} />
    ) : (
      <PublicPage width="player">
        <Unread query={own} />
      </PublicPage>
    )
  return <Lobby />
}

interface LobbyProps {
  /** Missing for a visitor. */
  player?: Player
  /**
   * Comes from the session's anonymous flag, and adds the form for keeping the player.
   */
  isGuest?: boolean
}

/** Both forms live here on every width, so that whoever types there can turn his device. */
function Lobby({ player, isGuest }: LobbyProps) {
  const isWide = useScreen('desktop')
  const openTable = useOpenTable(isWide)
  // Children and hooks take a plain string, so a visitor is passed on as an empty one.
  const playerId = player?.id ?? ''
  // Needs openTable, so it comes after it. Called here once, so that hero, figures, tabs and
  // dialog show the same lists.
  const satellites = useSatellites(playerId, isWide ? DESKTOP_TEXTS : PHONE_TEXTS, openTable)
  const lobby = { playerId, satellites, openTable }
  // Made once and placed by width: in the side column at a desk, at the head of the page on a
  // phone.
  const card = player && <PlayerStatsCard playerStats={player} />
  const lists = useRef<HTMLDivElement>(null)
  // The target is missing when no lists are drawn, hence the optional call.
  const toLists = () => lists.current?.scrollIntoView({ behavior: 'smooth' })
  // At a desk a visitor is asked for his name, and for nothing else.
  const hasLists = player || !isWide
  // A wide screen gives a player the full width and a visitor the narrow form; a phone has one
  // width for both. On a phone the side content is there for guests alone, and holds just their
  // form. The two parts that answer to the address stand outside the conditions, so their links
  // work for a visitor at a desk as well, who sees no lists.
  return (
    <PublicPage
      width={isWide ? (player ? 'public' : 'form') : 'player'}
      aside={
        player &&
        (isWide || isGuest) && (
          <>
            {isWide && card}
            {isWide && (
              <Card title="Статистика">
                <LobbyFigures {...lobby} isAside />
              </Card>
            )}
            {isGuest && <KeepGuestForm />}
            {isWide && (
              <Card
                title="Офлайн-турниры"
                caption="Записаться на живой турнир"
                to={getSiteAddress('aggregator', '/tournaments', location)}
                isElsewhere
                actions={<strong>Играть</strong>}
              />
            )}
          </>
        )
      }
    >
      {hasLists && (
        <>
          <div className={classes.head}>
            {!isWide && card}
            <LobbyHero {...lobby} onLists={isWide ? undefined : toLists} />
            <LobbyFigures {...lobby} />
          </div>
          <div ref={lists} className={classes.lists}>
            <LobbyTabs {...lobby} isWide={isWide} />
          </div>
        </>
      )}
      {!player && <NameForm level={isWide ? 1 : 2} />}
      <PurchaseInAddress playerId={playerId} />
      <TournamentInAddress playerId={playerId} steps={satellites.steps} />
    </PublicPage>
  )
}
