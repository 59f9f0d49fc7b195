import { sum } from '@/core/sum.ts'
import type { OnlineEntry } from '../../queries.ts'

type Standing = Pick<OnlineEntry, 'status'> & Partial<Pick<OnlineEntry, 'finish_position'>>
type Stack = Standing & Pick<OnlineEntry, 'chips'>

/** The winner is, also when all is over. */
export const isLeft = ({ status, finish_position }: Standing) =>
  status !== 'eliminated' || finish_position === 1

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
