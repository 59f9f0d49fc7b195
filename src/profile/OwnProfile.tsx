import { useInAddress } from '@/core/site/in-address.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { EditorDialog } from '@/ui/EditorDialog.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { FailedState, WaitingState } from '@/ui/States.tsx'
import { useDialog } from '@/ui/use-dialog.ts'
import { useScreen } from '@/ui/use-screen.ts'
import { useProfileChanges } from './actions.ts'
import { AvatarSelector } from './avatar/AvatarSelector.tsx'
import { DesktopProfile } from './DesktopProfile.tsx'
import { PlayerTournamentLobby } from './lobby/PlayerTournamentLobby.tsx'
import { MobileProfile } from './MobileProfile.tsx'
import type { ProfileResult } from './queries.ts'
import { toResultCard } from './result-card/card.ts'
import { ResultCardDialog } from './result-card/ResultCardDialog.tsx'
import { useProfile } from './use-profile.ts'

const WAITING = <WaitingState text="Загрузка профиля..." full />

/** The signed-in person's own profile, for any page that has a place for it. */
export const OwnProfile = () => (
  <QueryState query={useOwnPlayer()} failed="Не удалось создать профиль игрока" waiting={WAITING}>
    {(player) => <Profile player={player} />}
  </QueryState>
)

/** Reads once, however the window changes; phone and desktop only arrange it. */
function Profile({ player }: { player: Player }) {
  const profile = useProfile(player)
  const result = useDialog<ProfileResult>()
  const avatar = useDialog()
  const { saveAvatar } = useProfileChanges(player.id)
  const lobby = useInAddress('lobby')
  const Arrangement = useScreen('desktop') ? DesktopProfile : MobileProfile
  if (profile.isWaiting) return WAITING
  return (
    <>
      {profile.hasFailed && <FailedState title="Профиль загрузился не весь" onRetry={profile.retry} />}
      <Arrangement
        profile={profile}
        onChooseAvatar={avatar.open}
        onOpenResult={result.open}
        onOpenLobby={({ tournament_id }) => lobby.open(tournament_id)}
      />
      <PlayerTournamentLobby playerId={player.id} tournamentId={lobby.value} onClose={lobby.close} />
      <EditorDialog
        opened={avatar.isOpen}
        onClose={avatar.close}
        title="Выберите аватар"
        text="Выберите аватар, который будет отображаться в вашем профиле и рейтинге"
      >
        <AvatarSelector playerId={player.id} onSelect={saveAvatar} onClose={avatar.close} />
      </EditorDialog>
      <ResultCardDialog
        card={
          result.subject && {
            ...toResultCard(player, result.subject),
            globalRank: profile.summary?.globalRank ?? undefined,
          }
        }
        opened={result.isOpen}
        onClose={result.close}
      />
    </>
  )
}
