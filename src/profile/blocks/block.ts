import type { ReactNode } from 'react'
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

/**
 * A part with its place. A phone has all of them in one column, in the order in which they are listed; a desk has what happens in
 * the wide column, what the player has in the narrow one, and what is urgent above both. What is typed and opened in a part stays
 * there when the device is turned.
 */
export interface PlacedBlock {
  column: 'top' | 'main' | 'aside'
  /** Missing where only the other one shows it. */
  phone?: Block
  desk?: Block
}
