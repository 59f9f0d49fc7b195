/*
 * Loads the signed-in player, then his profile, and lays its blocks out in one column or two.
 * `OwnProfile` deals with the player's loading and failure, so `ProfileOf` can count on having
 * one. Dialogs are driven by the address: blocks call the handlers in `shown`, these write a
 * value, and the value opens `OpenedOverProfile`.
 */
import type { ComponentProps } from 'react'
import RoleOffers from '@/club/RoleOffers.tsx'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useInAddress } from '@/core/site/in-address.ts'
import { type Player, useOwnPlayer } from '@/player/own-player.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Blocks, Places, useHomes } from './blocks/Blocks.tsx'
import type { PlacedBlock, ShownProfile } from './blocks/block.ts'
import { ClubsToJoin } from './ClubsToJoin.tsx'
import { UnheardClubs } from './UnheardClubs.tsx'
import { useProfile } from './use-profile.ts'

/** Fetched with the first press. */
const OpenedOverProfile = optional(async () => (await import('./OpenedOverProfile.tsx')).default)

/**
 * Shared by both waits, for the player and then for the profile, so the text stays the same from
 * one to the next.
 */
const WAITING = <WaitingState text="Загрузка профиля..." />

interface OwnProfileProps extends Pick<ShownProfile, 'onFindTournament'> {
  blocks: readonly PlacedBlock[]
  head?: ComponentProps<typeof PublicPage>['head']
  /** With a club the figures, results and entries are those that he has there. */
  clubId?: string
}

/** The signed-in person's own profile: one for the platform, a club's app and Telegram. */
export function OwnProfile(props: OwnProfileProps) {
  // Once there is data the profile is shown; `QueryState` below serves only the waiting and the
  // failure, which is why its child returns null.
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

/** One column on a phone, two at a desk. */
function ProfileOf({ player, blocks, clubId, head, onFindTournament }: OwnProfileProps & { player: Player }) {
  const profile = useProfile(player, clubId)
  const result = useInAddress('result')
  const avatar = useInAddress('avatar')
  const lobby = useInAddress('lobby')
  // If the address holds several of them, the first in this order counts, and closing clears that
  // one only.
  const opened = [result, avatar, lobby].find(({ value }) => value !== null)
  const isDesk = useScreen('desktop')
  const homes = useHomes(blocks)
  // Must stay below the hooks above, `useHomes` included, or their number would change once the
  // profile arrives.
  if (profile.isWaiting) return <PublicPage width="public">{WAITING}</PublicPage>

  const shown: ShownProfile = {
    profile,
    // The word itself doesn't matter: the dialog opens for any value but null.
    onChooseAvatar: () => avatar.open('choose'),
    onOpenResult: ({ id }) => result.open(id),
    onOpenLobby: ({ tournament_id }) => lobby.open(tournament_id),
    onFindTournament,
  }
  // `homes` and `blocks` are matched by index, so both have to keep the same order and length. Off
  // the desktop each home counts as `main`, which leaves `top` and `aside` empty and puts the
  // blocks in one column in their given order.
  const homesIn = (column: PlacedBlock['column']) =>
    homes.filter((_, index) => (isDesk ? blocks[index]?.column : 'main') === column)
  return (
    <>
      <PublicPage
        width={isDesk ? 'public' : 'player'}
        head={head}
        top={
          <>
            {profile.hasFailed && <FailedState title="Профиль загрузился не весь" onRetry={profile.retry} />}
            <RoleOffers />
            <UnheardClubs clubIds={profile.unheard} ratingIds={profile.ratingClubs} />
            <ClubsToJoin playerId={player.id} clubId={clubId} />
            <Places homes={homesIn('top')} />
          </>
        }
        aside={<Places homes={homesIn('aside')} />}
      >
        <Places homes={homesIn('main')} />
      </PublicPage>
      <Blocks blocks={blocks} homes={homes} isDesk={isDesk} shown={shown} />
      <OnceOpen isOpen={Boolean(opened)} onClose={() => opened?.close()}>
        <OpenedOverProfile player={player} profile={profile} />
      </OnceOpen>
    </>
  )
}
