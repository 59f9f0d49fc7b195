import RoleOffers from '@/club/RoleOffers.tsx'
import { useRoleOffers } from '@/club/role-offers.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useInAddress } from '@/core/site/in-address.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { EditorDialog } from '@/ui/EditorDialog.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { FailedState, WaitingState } from '@/ui/States.tsx'
import { useLast } from '@/ui/use-dialog.ts'
import { useScreen } from '@/ui/use-screen.ts'
import { useProfileChanges } from './actions.ts'
import { AvatarSelector } from './avatar/AvatarSelector.tsx'
import { ClubsToJoin } from './ClubsToJoin.tsx'
import { DesktopProfile } from './DesktopProfile.tsx'
import { PlayerTournamentLobby } from './lobby/PlayerTournamentLobby.tsx'
import { MobileProfile } from './MobileProfile.tsx'
import { useClubsToJoin } from './public/queries.ts'
import { toResultCard } from './result-card/card.ts'
import { ResultCardDialog } from './result-card/ResultCardDialog.tsx'
import { useProfile } from './use-profile.ts'

const WAITING = <WaitingState text="Загрузка профиля..." />

/** The signed-in person's own profile. */
export default function ProfilePage() {
  const player = useOwnPlayer()
  if (player.data) return <OwnProfile player={player.data} />
  return (
    <PublicPage width="public">
      <QueryState query={player} failed="Не удалось создать профиль игрока" waiting={WAITING}>
        {() => null}
      </QueryState>
    </PublicPage>
  )
}

/** Reads once, however the window changes; phone and desktop only arrange it. What is open over it is in the address. */
function OwnProfile({ player }: { player: Player }) {
  const profile = useProfile(player)
  const { data: offers = [] } = useRoleOffers()
  const clubsToJoin = useClubsToJoin(player.id)
  const result = useInAddress('result')
  const avatar = useInAddress('avatar')
  const lobby = useInAddress('lobby')
  const { saveAvatar } = useProfileChanges(player.id)
  const isDesktop = useScreen('desktop')
  const shownResult = useLast(result.value)
  const told = profile.results.find(({ id }) => id === shownResult)
  if (profile.isWaiting) return <PublicPage width="public">{WAITING}</PublicPage>

  const Arrangement = isDesktop ? DesktopProfile : MobileProfile
  return (
    <>
      <Arrangement
        profile={profile}
        notice={
          (profile.hasFailed || offers.length > 0 || clubsToJoin.length > 0) && (
            <>
              {profile.hasFailed && (
                <FailedState title="Профиль загрузился не весь" onRetry={profile.retry} />
              )}
              <RoleOffers />
              <ClubsToJoin playerId={player.id} clubs={clubsToJoin} />
            </>
          )
        }
        onChooseAvatar={() => avatar.open('choose')}
        onOpenResult={({ id }) => result.open(id)}
        onOpenLobby={({ tournament_id }) => lobby.open(tournament_id)}
      />
      <PlayerTournamentLobby playerId={player.id} tournamentId={lobby.value} onClose={lobby.close} />
      <EditorDialog
        opened={avatar.value !== null}
        onClose={avatar.close}
        title="Выберите аватар"
        text="Выберите аватар, который будет отображаться в вашем профиле и рейтинге"
      >
        <AvatarSelector playerId={player.id} onSelect={saveAvatar} onClose={avatar.close} />
      </EditorDialog>
      <ResultCardDialog
        card={told && { ...toResultCard(player, told), globalRank: profile.summary?.globalRank ?? undefined }}
        opened={Boolean(result.value && told)}
        onClose={result.close}
      />
    </>
  )
}
