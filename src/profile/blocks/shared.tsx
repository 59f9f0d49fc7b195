/*
 * Picks values out of a loaded profile and hands them to the component that draws one part of the
 * page. The blocks fetch nothing themselves, as they pass on ids, names or ready data. The family,
 * wallet and ticket parts come through dynamic imports and are wrapped in Later, so their code
 * stays out of this module.
 */
import { useSearchParams } from 'react-router'
import { PushToggleCard } from '@/core/notifications/PushToggleCard.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { StatusCarousel } from '@/player/ranks/StatusCarousel.tsx'
import { Later } from '@/ui/scrolling/Later.tsx'
import { Achievements } from '../Achievements.tsx'
import { OfferedPlaces } from '../entries/OfferedPlaces.tsx'
import { OwnClubs } from '../OwnClubs.tsx'
import { OtherSelf, RefusedSelves } from '../own-account/OtherSelf.tsx'
import { OwnAccount } from '../own-account/OwnAccount.tsx'
import type { Profile } from '../use-profile.ts'
import type { Block } from './block.ts'
import { Part } from './Part.tsx'

const ClanSection = lazyPart(() => import('../family/ClanSection.tsx'))
const DiamondWallet = lazyPart(() => import('../wallet/DiamondWallet.tsx'))
const PlayerTickets = lazyPart(() => import('../tickets/PlayerTickets.tsx'))

export const offers: Block = ({ profile: { player, clubId } }) => (
  <OfferedPlaces playerId={player.id} clubId={clubId} />
)

export const ownClubs: Block = ({ profile }) => <OwnClubs playerId={profile.player.id} />

export const otherSelf: Block = ({ profile }) => <OtherSelf name={profile.player.name} />

export const ownAccount: Block = () => (
  <>
    <OwnAccount />
    <RefusedSelves />
  </>
)

/**
 * Without achievements the falsy value itself is returned and nothing is drawn; an empty list is
 * truthy and would still mount the component.
 */
export const achievements: Block = ({ profile }) =>
  profile.achievements && <Achievements achievements={profile.achievements} />

export const statuses: Block = ({ profile: { stats, player } }) => (
  <StatusCarousel {...stats} manualRank={player.manual_rank} />
)

export const family: Block = ({ profile }) => <Family rank={profile.rank} />

function Family({ rank }: Pick<Profile, 'rank'>) {
  const [search] = useSearchParams()
  // FamilyCard opens its dialog by the same `family` parameter, and has() asks only whether it is
  // present, whatever its value.
  return (
    <Part name="clan">
      <Later height="12rem" isMeant={search.has('family')}>
        <ClanSection rank={rank} />
      </Later>
    </Part>
  )
}

export const wallet: Block = ({ profile }) => (
  <Part name="wallet">
    <Later height="15rem">
      <DiamondWallet playerId={profile.player.id} />
    </Later>
  </Part>
)

/**
 * Called once per variant at module load, so both blocks keep one identity; calling it during a
 * render would make a new function each time.
 */
const showTickets =
  (leadsOnline: boolean): Block =>
  ({ profile }) => (
    <Later height="15rem">
      <PlayerTickets playerId={profile.player.id} leadsOnline={leadsOnline} />
    </Later>
  )

export const tickets = showTickets(false)
export const ticketsAndMore = showTickets(true)

export const push: Block = ({ profile }) => <PushToggleCard playerId={profile.player.id} />
