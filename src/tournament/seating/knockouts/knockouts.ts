import { isKnockout } from '../../record/formats.ts'
import { isInPlay } from '../entries/entries.ts'
import { sortByName } from '../entries/entry-lists.ts'

interface Knockable {
  id: string
  player_id: string
  status: string
  player: { name: string } | null
}

interface BountyTournament {
  id: string
  tournament_format: string | null
  knockout_bounty: number | null
}

/** A player on whose head the director has put a price. */
export interface TournamentBountyTarget {
  id: string
  player_id: string
  bounty_rps: number
  is_active: boolean
}

const findTarget = (targets: TournamentBountyTarget[], playerId: string) =>
  targets.find((target) => target.is_active && target.player_id === playerId)

/** Everybody in play but the one knocked out, by name. */
export const getPossibleKnockers = <T extends Knockable>(entries: T[], knockedOutId: string): T[] =>
  sortByName(entries.filter((entry) => isInPlay(entry) && entry.id !== knockedOutId))

/**
 * Whether the director must say who did it, before an elimination or a re-entry: when a bounty hangs
 * on it. Who is out already was named then, and the last player has nobody to name.
 */
export const asksForKnocker = (
  tournament: Pick<BountyTournament, 'tournament_format'>,
  entries: Knockable[],
  knockedOut: Knockable,
  targets: TournamentBountyTarget[] = [],
) =>
  (isKnockout(tournament.tournament_format) || Boolean(findTarget(targets, knockedOut.player_id))) &&
  isInPlay(knockedOut) &&
  getPossibleKnockers(entries, knockedOut.id).length > 0

interface KnockoutRecord {
  knockout: { tournament_id: string; eliminator_id: string; eliminated_id: string; bounty_rps: number }
  /** The price on his head, which goes to the same player. */
  claim?: {
    id: string
    bounty_rps: number
    change: { claimed_by: string; claimed_at: string; is_active: false }
  }
}

/** One knockout is stored whatever was at stake; the tournament's own bounty goes before the price on a head. */
export function recordKnockout(
  tournament: BountyTournament,
  knockerId: string,
  knockedOutId: string,
  at: string,
  targets: TournamentBountyTarget[] = [],
): KnockoutRecord {
  const target = findTarget(targets, knockedOutId)
  const bounty = isKnockout(tournament.tournament_format) ? tournament.knockout_bounty : target?.bounty_rps
  return {
    knockout: {
      tournament_id: tournament.id,
      eliminator_id: knockerId,
      eliminated_id: knockedOutId,
      bounty_rps: bounty ?? 0,
    },
    claim: target && {
      id: target.id,
      bounty_rps: target.bounty_rps,
      change: { claimed_by: knockerId, claimed_at: at, is_active: false },
    },
  }
}

/** What his knocker gets: the tournament's own bounty, and the price on his head. */
export function tellBounties(
  { tournament_format, knockout_bounty }: Pick<BountyTournament, 'tournament_format' | 'knockout_bounty'>,
  knocker: Knockable,
  knockedOut: Knockable,
  targets: TournamentBountyTarget[],
): string {
  const [winner, head] = [knocker.player?.name ?? '', knockedOut.player?.name ?? '']
  const target = findTarget(targets, knockedOut.player_id)
  return [
    isKnockout(tournament_format) && `🥊 Нокаут! Баунти ${knockout_bounty ?? 0} RPS начислен: ${winner}`,
    target && `🎯 Охота! ${winner} получает ${target.bounty_rps} RPS за голову ${head}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
