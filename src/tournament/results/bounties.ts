import { formatNumber } from '@/ui/text/format.ts'
import { isKnockout } from '../record/formats.ts'
import { formatRps } from '../record/money.ts'

interface Knockout {
  eliminator_id: string
  bounty_rps: number | null
}

interface Target {
  claimed_by: string | null
  bounty_rps: number
}

/** What somebody has won by taking others out. */
export interface Bounties {
  knockouts: number
  /** Stands beside the place's points and never enters a rating. */
  knockoutRps: number
  /** Heads with a price on them. Their points are part of his result. */
  heads: number
  headRps: number
}

export const NO_BOUNTIES: Bounties = { knockouts: 0, knockoutRps: 0, heads: 0, headRps: 0 }

/** By player, in the order in which they first took somebody out. */
export function countBounties(
  tournament: { tournament_format: string | null },
  knockouts: readonly Knockout[],
  targets: readonly Target[],
): Map<string, Bounties> {
  const won = new Map<string, Bounties>()
  const add = (player: string, more: Partial<Bounties>) => {
    const before = won.get(player) ?? NO_BOUNTIES
    won.set(player, {
      knockouts: before.knockouts + (more.knockouts ?? 0),
      knockoutRps: before.knockoutRps + (more.knockoutRps ?? 0),
      heads: before.heads + (more.heads ?? 0),
      headRps: before.headRps + (more.headRps ?? 0),
    })
  }
  // Elsewhere a knockout only repeats the price that was on the head.
  const paysKnockouts = isKnockout(tournament.tournament_format)
  for (const { eliminator_id, bounty_rps } of knockouts) {
    add(eliminator_id, { knockouts: 1, knockoutRps: paysKnockouts ? (bounty_rps ?? 0) : 0 })
  }
  for (const { claimed_by, bounty_rps } of targets) {
    if (claimed_by) add(claimed_by, { heads: 1, headRps: bounty_rps })
  }
  return won
}

/** 🥊 3 · +150 RPS */
export const describeKnockouts = ({ knockouts, knockoutRps }: Bounties) =>
  [`🥊 ${knockouts}`, ...(knockoutRps ? [`+${formatRps(knockoutRps)}`] : [])].join(' · ')

/** 🥊 3 · +150 RPS 🎯 +50: whom a player has taken out, and what the heads with a price brought. */
export const describeHunter = (won: Bounties) =>
  [
    ...(won.knockouts ? [describeKnockouts(won)] : []),
    ...(won.heads ? [`🎯 +${formatNumber(won.headRps)}`] : []),
  ].join(' ')
