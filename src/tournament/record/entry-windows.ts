import { addonFee, lastAddonLevel, lastReentryLevel } from './fields.ts'
import { allowsReentry } from './formats.ts'
import { isLive } from './statuses.ts'

type Tournament = Parameters<typeof lastReentryLevel>[0] &
  Parameters<typeof lastAddonLevel>[0] &
  Parameters<typeof addonFee>[0] & {
    status?: string
    tournament_format?: string | null
    current_level?: number | null
    additional_start_level?: number | null
    additional_x2_enabled?: boolean | null
  }

/** Who sees the entries offered: the platform's director, a club's director, or the player himself. */
export type EntryViewer = 'platform' | 'club' | 'player'

export interface OpenEntries {
  /** Re-entries, and late registration with them. */
  reentry: boolean
  addon: boolean
  /** Two add-ons at once. */
  doubleAddon: boolean
}

/**
 * Which entries the tournament sells at its current level. What the single player has taken or asked for
 * already is for the caller to consider.
 */
export function openEntries(tournament: Tournament, viewer: EntryViewer): OpenEntries {
  const level = tournament.current_level || 1
  const reentryEnd = lastReentryLevel(tournament)
  const addonEnd = lastAddonLevel(tournament)
  const sellsEntries = allowsReentry(tournament.tournament_format)
  const isAddonLevel = level >= (tournament.additional_start_level || 1) && level <= addonEnd
  const isPlayed = isLive(tournament.status ?? '')

  const windows = {
    /** The platform's director may always add a re-entry by hand. */
    platform: { reentry: true, addon: isAddonLevel },
    /** A re-entry window without an end stays open. */
    club: {
      reentry: sellsEntries && (!reentryEnd || level <= reentryEnd),
      addon: sellsEntries && isAddonLevel,
    },
    /** Only what the tournament plainly offers, whatever its format is called. */
    player: {
      reentry: isPlayed && level <= reentryEnd,
      addon: isPlayed && isAddonLevel && addonFee(tournament) > 0,
    },
  }
  const { reentry, addon } = windows[viewer]
  return { reentry, addon, doubleAddon: addon && Boolean(tournament.additional_x2_enabled) }
}

/** Until when what is sold, empty when the tournament sells nothing on top. */
export function describeWindows(tournament: Tournament): string {
  const reentryEnd = lastReentryLevel(tournament)
  const addonEnd = lastAddonLevel(tournament)
  const addonStart = tournament.additional_start_level || 1
  const parts = [
    reentryEnd && `Re-entry до ур. ${reentryEnd}`,
    addonEnd &&
      `Addon ур. ${addonStart}–${addonEnd}${tournament.additional_x2_enabled ? ' (x2 доступен)' : ''}`,
  ]
  return parts.filter(Boolean).join(' • ')
}

/** How long a player from the queue may take the place that he is offered. */
export const QUEUE_CLAIM_WINDOW_MS = 180_000
