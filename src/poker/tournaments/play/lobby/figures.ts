import { sum } from '@/core/sum.ts'
import type { OnlineEntry } from '../../queries.ts'

type Stack = Pick<OnlineEntry, 'status' | 'chips'>

export const isLeft = ({ status }: Pick<OnlineEntry, 'status'>) => status !== 'eliminated'

/** The stacks of players still in. The smallest leaves out those who have no chips and may still rebuy. */
export function findStacks(entries: readonly Stack[]) {
  const stacks = entries.filter(isLeft).map(({ chips }) => chips)
  const left = stacks.length
  return {
    left,
    average: left ? Math.floor(sum(stacks) / left) : 0,
    largest: Math.max(0, ...stacks),
    smallest: Math.min(...(stacks.some(Boolean) ? stacks.filter(Boolean) : [0])),
  }
}

/** Whether the next player to go is the last without a prize, or all who are left have won one. */
export const findBubble = (left: number, paidPlaces: number) =>
  !paidPlaces || !left
    ? null
    : left <= paidPlaces
      ? 'in the money'
      : left === paidPlaces + 1
        ? 'bubble'
        : null
