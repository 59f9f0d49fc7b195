import { useEffect, useRef } from 'react'
import { type ActionTone, readAction } from './seat/actions.ts'
import { type PokerSounds, usePokerSounds } from './sounds.ts'
import type { Phase, TablePlayer, TableState } from './table-state.ts'

type Cue = readonly [play: keyof PokerSounds & `play${string}`, afterMs: number]

const ACTIONS: Partial<Record<ActionTone, Cue[0]>> = {
  fold: 'playFold',
  check: 'playCheck',
  call: 'playCall',
  bet: 'playBet',
  raise: 'playRaise',
  'all-in': 'playAllIn',
}

const PHASES: Partial<Record<Phase, readonly Cue[]>> = {
  preflop: [
    ['playShuffle', 0],
    ['playDeal', 90],
    ['playDeal', 175],
  ],
  flop: [
    ['playDeal', 30],
    ['playDeal', 115],
    ['playDeal', 200],
  ],
  turn: [['playDeal', 70]],
  river: [['playDeal', 70]],
}

const amountOf = ({ lastAmount, betAmount }: TablePlayer) => lastAmount ?? betAmount

/** What is heard when the table changes; one's own acts were heard when the button was pressed. */
export function cuesBetween(before: TableState, next: TableState, ownId?: string | null): readonly Cue[] {
  if (next.winners?.length && !before.winners?.length) return [['playChipSlide', 0]]
  const acts = next.players.flatMap((player): Cue[] => {
    const { playerId, lastAction } = player
    const last = before.players.find((one) => one.playerId === playerId)
    if (!last || !lastAction || playerId === ownId) return []
    const hasActed = last.lastAction !== lastAction || amountOf(last) !== amountOf(player)
    const play = hasActed && ACTIONS[readAction(lastAction).tone]
    return play ? [[play, 0]] : []
  })
  // What ends a street may be drawn together with the next one.
  return next.phase === before.phase ? acts : [...acts, ...(PHASES[next.phase] ?? [])]
}

/** Lets a table be heard. Another hand, like leaving, silences what is still to come of the last one. */
export function useTableSounds(state: TableState, isHeard: boolean, ownId?: string | null) {
  const sounds = usePokerSounds()
  const last = useRef(state)
  const waiting = useRef<ReturnType<typeof setTimeout>[]>([])

  useEffect(() => sounds.setEnabled(isHeard), [sounds, isHeard])

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the hand that ends them
  useEffect(() => () => waiting.current.splice(0).forEach(clearTimeout), [state.handId])

  useEffect(() => {
    const cues = cuesBetween(last.current, state, ownId)
    last.current = state
    waiting.current.push(...cues.map(([play, after]) => setTimeout(sounds[play], after)))
  }, [sounds, state, ownId])
  return sounds
}
