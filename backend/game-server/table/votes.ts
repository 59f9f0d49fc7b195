import type { Clock } from '../clock.ts'
import type { Client, Floor } from './floor.ts'

export type Question = 'bomb_pot' | 'run_it_twice'

const VOTE_SECONDS = 10
/** A tap that left in time counts, however long it was on its way. */
export const GRACE_MS = 800

export type Votes = ReturnType<typeof createVotes>

/** Questions that all players have to agree to, and soon. Bots go along with the others. */
export function createVotes(floor: Floor, clock: Clock, failed: (error: unknown) => unknown) {
  const { tellAll, plan, planNothing, enqueue } = floor
  let vote: {
    kind: Question
    /** Who hasn't answered yet. */
    open: Set<string>
    endsAt: number
    end(isAccepted: boolean): unknown
  } | null = null

  function decide(isAccepted: boolean) {
    if (!vote) return
    const { kind, end } = vote
    vote = null
    planNothing()
    tellAll(() => ({ type: `${kind}_${isAccepted ? 'confirmed' : 'declined'}` }))
    return end(isAccepted)
  }

  return {
    isOpen: () => vote !== null,
    ask(kind: Question, players: string[], end: (isAccepted: boolean) => unknown) {
      const bots = [...floor.clients].filter(({ isBot }) => isBot).map(({ playerId }) => playerId)
      const open = new Set(players.filter((player) => !bots.includes(player)))
      vote = { kind, open, endsAt: clock.now() + VOTE_SECONDS * 1000, end }
      tellAll(() => ({ type: `${kind}_proposal`, players, timeoutSeconds: VOTE_SECONDS }))
      plan(VOTE_SECONDS * 1000 + GRACE_MS, () => decide(false), failed)
      if (!open.size) enqueue(() => decide(true), failed)
    },
    /** To somebody who comes while it is open. */
    tell({ playerId, tell }: Client) {
      if (!vote || !playerId || !vote.open.has(playerId)) return
      const timeoutSeconds = Math.max(0, Math.round((vote.endsAt - clock.now()) / 1000))
      tell({ type: `${vote.kind}_proposal`, players: [playerId], timeoutSeconds })
    },
    answer(kind: Question, { playerId }: Client, isAccepted: boolean) {
      if (vote?.kind !== kind || !playerId || !vote.open.delete(playerId)) return
      if (!isAccepted || !vote.open.size) enqueue(() => decide(isAccepted), failed)
    },
    /** Whoever has left or sits out won't play the next hand, and isn't waited for when it is asked about. */
    excuseAbsent() {
      if (vote?.kind !== 'bomb_pot' || !vote.open.size) return
      for (const playerId of vote.open)
        if (floor.seatOf(playerId)?.isOut !== false) vote.open.delete(playerId)
      if (!vote.open.size) enqueue(() => decide(true), failed)
    },
    forget() {
      vote = null
    },
  }
}
