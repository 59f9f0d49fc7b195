import { isKnockout } from '../../src/tournament/record/formats.ts'
import type { TournamentBountyTarget } from '../../src/tournament/seating/knockouts/knockouts.ts'
import { drawUpTo, type Random } from '../../src/tournament/seating/seats/chance.ts'
import { minutesAfter } from './calendar.ts'
import type { Entry, Tournament } from './play.ts'

interface BountyTournament {
  id: string
  tournament_format: string | null
  knockout_bounty: number | null
}

interface KnockoutRecord {
  knockout: { tournament_id: string; eliminator_id: string; eliminated_id: string; bounty_rps: number }
  /** The price on his head, which goes to the same player. */
  claim?: {
    id: string
    bounty_rps: number
    change: { claimed_by: string; claimed_at: string; is_active: false }
  }
}

/** A knockout as it is stored where it wins something: the tournament's own bounty or, without one, the price on a head. */
export function recordKnockout(
  tournament: BountyTournament,
  knockerId: string,
  knockedOutId: string,
  at: string,
  targets: TournamentBountyTarget[],
): KnockoutRecord {
  const target = targets.find((one) => one.is_active && one.player_id === knockedOutId)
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

/**
 * Who took whom out: in a knockout every time, elsewhere only when somebody with a price on his head fell first.
 * Who came back has fallen before, early on.
 */
export function listKnockouts(
  { id, tournament_format = null, knockout_bounty = null, started_at }: Tournament,
  entries: Entry[],
  targets: TournamentBountyTarget[],
  random: Random,
) {
  const tournament = { id, tournament_format, knockout_bounty }
  return entries.flatMap((victim, place) => {
    const early = Array.from({ length: victim.reentries }, (_, index) => ({
      knocker: entries[(place + 1 + drawUpTo(entries.length - 1, random)) % entries.length] as Entry,
      at: minutesAfter(new Date(started_at ?? 0), 30 + index * 25).toISOString(),
    }))
    const last =
      victim.eliminated_at && place > 0
        ? [{ knocker: entries[drawUpTo(place, random)] as Entry, at: victim.eliminated_at }]
        : []
    const isWanted = targets.some((target) => target.player_id === victim.player_id)
    const recorded = isKnockout(tournament_format) ? Number.POSITIVE_INFINITY : Number(isWanted)
    return [...early, ...last].slice(0, recorded).map(({ knocker, at }, index) => ({
      ...recordKnockout(tournament, knocker.player_id, victim.player_id, at, index ? [] : targets),
      at,
    }))
  })
}
