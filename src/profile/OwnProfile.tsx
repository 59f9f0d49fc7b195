import RoleOffers from '@/club/RoleOffers.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useInAddress } from '@/core/site/in-address.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { ArrangementProps, ShownProfile } from './blocks/block.ts'
import { ClubsToJoin } from './ClubsToJoin.tsx'
import { DesktopProfile } from './DesktopProfile.tsx'
import { MobileProfile } from './MobileProfile.tsx'
import { UnheardClubs } from './UnheardClubs.tsx'
import { useProfile } from './use-profile.ts'

/** Fetched with the first press. */
const OpenedOverProfile = optional(async () => (await import('./OpenedOverProfile.tsx')).default)

const WAITING = <WaitingState text="Загрузка профиля..." />

interface OwnProfileProps
  extends Pick<ArrangementProps, 'blocks' | 'head'>,
    Pick<ShownProfile, 'onFindTournament'> {
  /** With a club the figures, results and entries are those that he has there. */
  clubId?: string
}

/** The signed-in person's own profile: one for the platform, a club's app and Telegram. */
export function OwnProfile(props: OwnProfileProps) {
  const player = useOwnPlayer()
  if (player.data) return <ProfileOf player={player.data} {...props} />
  return (
    <PublicPage width="public">
      <QueryState query={player} failed="Не удалось создать профиль игрока" waiting={WAITING}>
        {() => null}
      </QueryState>
    </PublicPage>
  )
}

/** Reads the profile for both arrangements, so that a resized window asks for nothing again. */
function ProfileOf({ player, blocks, clubId, head, onFindTournament }: OwnProfileProps & { player: Player }) {
  const profile = useProfile(player, clubId)
  const result = useInAddress('result')
  const avatar = useInAddress('avatar')
  const lobby = useInAddress('lobby')
  const opened = [result, avatar, lobby].find(({ value }) => value !== null)
  const isDesktop = useScreen('desktop')
  if (profile.isWaiting) return <PublicPage width="public">{WAITING}</PublicPage>

  const Arrangement = isDesktop ? DesktopProfile : MobileProfile
  return (
    <>
      <Arrangement
        head={head}
        blocks={blocks}
        notice={
          <>
            {profile.hasFailed && <FailedState title="Профиль загрузился не весь" onRetry={profile.retry} />}
            <RoleOffers />
            <UnheardClubs clubIds={profile.unheard} />
            <ClubsToJoin playerId={player.id} clubId={clubId} />
          </>
        }
        shown={{
          profile,
          onChooseAvatar: () => avatar.open('choose'),
          onOpenResult: ({ id }) => result.open(id),
          onOpenLobby: ({ tournament_id }) => lobby.open(tournament_id),
          onFindTournament,
        }}
      />
      <OnceOpen isOpen={Boolean(opened)} onClose={() => opened?.close()}>
        <OpenedOverProfile player={player} profile={profile} />
      </OnceOpen>
    </>
  )
}
