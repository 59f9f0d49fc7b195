import { isKnockout } from '../../record/formats.ts'
import { isInPlay } from '../entries/entries.ts'
import { sortByName } from '../entries/entry-lists.ts'

/** Who knocked a player out, and what is to be said about the bounty. */
export interface Knocker {
  id: string
  note: string
}

interface Knockable {
  id: string
  player_id: string
  status: string
  eliminated_at?: string | null
  player: { name: string } | null
}

interface BountyTournament {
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

/**
 * Everybody in play but the one knocked out, by name. If that was a while ago, some of them have left since: after `at`, or after
 * the director was asked, when they were `present`.
 */
export function getPossibleKnockers<T extends Knockable>(
  entries: T[],
  knockedOutId: string,
  at?: string,
  present?: ReadonlySet<string>,
): T[] {
  const hasPlayed = ({ id, eliminated_at }: T) =>
    present?.has(id) || Date.parse(eliminated_at ?? '') > Date.parse(at ?? '')
  return sortByName(
    entries.filter((entry) => (isInPlay(entry) || hasPlayed(entry)) && entry.id !== knockedOutId),
  )
}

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

/** What his knocker gets: the tournament's own bounty, and the price on his head. */
export function tellBounties(
  { tournament_format, knockout_bounty }: BountyTournament,
  knocker: Knockable,
  knockedOut: Knockable,
  targets: TournamentBountyTarget[],
  nameOf: (entry: Knockable) => string,
): string {
  const [winner, head] = [nameOf(knocker), nameOf(knockedOut)]
  const target = findTarget(targets, knockedOut.player_id)
  return [
    isKnockout(tournament_format) && `🥊 Нокаут! Баунти ${knockout_bounty ?? 0} RPS начислен: ${winner}`,
    target && `🎯 Охота! ${winner} получает ${target.bounty_rps} RPS за голову ${head}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
