import { sum } from '@/core/sum.ts'

interface Target {
  player_id: string
  bounty_rps: number
  is_active: boolean
  claimed_by: string | null
}

/** The prices on players' heads, and on whose another can be put: somebody who was claimed may be hunted again. */
export function describeHunt<T extends Target, Entry extends { player_id: string }>(
  targets: T[],
  entries: Entry[],
) {
  const active = targets.filter((target) => target.is_active)
  const hunted = new Set(active.map((target) => target.player_id))
  return {
    active,
    claimed: targets.filter((target) => !target.is_active && target.claimed_by),
    pool: sum(active.map((target) => target.bounty_rps)),
    eligible: entries.filter((entry) => !hunted.has(entry.player_id)),
  }
}
