import { sum } from '../../../src/core/sum.ts'
import { listTricks, type Place } from './strangers.ts'

/** Strangers have a process of their own: whatever they do takes time from the server, and none from those who are measured. */

export type Order = { place: Place; trick: string } | 'enough'
export interface Report {
  sent: number
  refused: number
}

let isEnough = false

process.on('message', async (order: Order) => {
  isEnough = order === 'enough'
  if (order === 'enough') return
  const { tricks, count } = listTricks(order.place)
  await tricks[order.trick]?.(() => isEnough)
  const report: Report = { sent: count.waits.length, refused: sum([...count.refused.values()]) }
  process.send?.(report)
})
process.on('disconnect', () => process.exit())
