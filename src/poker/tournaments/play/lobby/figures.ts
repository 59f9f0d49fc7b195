import { sum } from '@/core/sum.ts'
import type { OnlineEntry } from '../../queries.ts'

type Stack = Pick<OnlineEntry, 'status' | 'chips'>

export const isLeft = ({ status }: Pick<OnlineEntry, 'status'>) => status !== 'eliminated'

/** Stacks of those who aren't out; who waits with nothing for a rebuy has no smallest one. */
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

/** How near the prizes are: one more has to go, or all who are left have won. */
export const findBubble = (left: number, paidPlaces: number) =>
  !paidPlaces || !left
    ? null
    : left <= paidPlaces
      ? 'in the money'
      : left === paidPlaces + 1
        ? 'bubble'
        : null
