import { sum } from '@/core/sum.ts'
import { sharePool } from '../../record/money.ts'
import { buildPayoutStructure, type PayoutPlace } from './payouts.ts'

/** A paid place with the rating points it is worth. */
export interface PrizePlace extends PayoutPlace {
  rps_points: number
}

type Places = readonly PrizePlace[]

const shares = (places: readonly PayoutPlace[]) => places.map(({ percentage }) => percentage)

export function splitPool(places: readonly PayoutPlace[], pool: number): PrizePlace[] {
  const points = sharePool(pool, shares(places))
  return places.map(({ place, percentage }, index) => ({ place, percentage, rps_points: points[index] ?? 0 }))
}

/** The default table of a field, or its table for a number of places asked for. */
export const defaultPrizes = (entrants: number, pool: number, places?: number) =>
  splitPool(buildPayoutStructure(entrants, places), pool)

/** A table made by hand. A place without points of its own gets its percentage of the pool, however that grows. */
export const toPrizePlaces = (
  rows: readonly (PayoutPlace & { rps_points: number | null })[],
  pool: number,
): PrizePlace[] =>
  splitPool(rows, pool).map((place, index) => ({
    ...place,
    rps_points: rows[index]?.rps_points || place.rps_points,
  }))

/** Whether the pool is split alike; what the shares are worth follows from the pool. */
export const sameShares = (a: readonly PayoutPlace[], b: readonly PayoutPlace[]) =>
  shares(a).join() === shares(b).join()

export const setPercentage = (places: Places, place: number, percentage: number, pool: number) =>
  splitPool(
    places.map((row) => (row.place === place ? { ...row, percentage } : row)),
    pool,
  )

/** 12.8 less 0.1 is 12.7, though the machine makes 12.700…01 of it. */
const less = (percentage: number, by: number) => Math.max(1, Number((percentage - by).toFixed(6)))

/** Makes room for one more paid place by taking a little from each. The total isn't brought back to 100. */
export function addPrizePlace(places: Places, pool: number): PrizePlace[] {
  const last = places.at(-1)
  const percentage = last ? less(last.percentage, 0.5) : 5
  const reduced = places.map((row) => ({ ...row, percentage: less(row.percentage, 0.1) }))
  return splitPool([...reduced, { place: places.length + 1, percentage }], pool)
}

/** Shares the last place's percentage out among the others. */
export function removeLastPrizePlace(places: Places, pool: number): PrizePlace[] {
  const last = places.at(-1)
  if (!last || places.length === 1) return [...places]
  const share = last.percentage / (places.length - 1)
  return splitPool(
    places.slice(0, -1).map((row) => ({ ...row, percentage: row.percentage + share })),
    pool,
  )
}

/** To one decimal, as it is shown. */
export const totalPercentage = (places: readonly PayoutPlace[]) => Math.round(sum(shares(places)) * 10) / 10

export function totalPrizes(places: Places) {
  const percentage = totalPercentage(places)
  return { percentage, isComplete: percentage === 100, points: sum(places.map((row) => row.rps_points)) }
}
