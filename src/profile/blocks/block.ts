import type { ComponentProps, ReactNode } from 'react'
import type { PublicPage } from '@/core/shell/PublicPage.tsx'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import type { ProfileResult } from '../queries.ts'
import type { Profile } from '../use-profile.ts'

/** What the blocks of a profile show, and what they open. */
export interface ShownProfile {
  profile: Profile
  onChooseAvatar: () => void
  onOpenLobby: (entry: PlayerEntry) => void
  onOpenResult: (result: ProfileResult) => void
  /** Missing where there is no list to choose from. */
  onFindTournament?: () => void
}

/** One part of a profile; nothing, where it has nothing to say. */
export type Block = (shown: ShownProfile) => ReactNode

/** From top to bottom: in one column on a phone, in two at a desk. */
export interface ProfileBlocks {
  phone: readonly Block[]
  main: readonly Block[]
  aside: readonly Block[]
}

/** What phone and desk arrange, each in its way. */
export interface ArrangementProps {
  blocks: ProfileBlocks
  shown: ShownProfile
  /** Above everything, when something is wrong or waits for an answer. */
  notice: ReactNode
  head?: ComponentProps<typeof PublicPage>['head']
}
