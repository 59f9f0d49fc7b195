import { listTricks, type Place } from './strangers.ts'

/** Strangers have a process of their own: whatever they do takes time from the server, and none from those who are measured. */

export type Order = Place | { trick: string } | { enough: true }
export interface Report {
  sent: number
  refused: number
}

let known: ReturnType<typeof listTricks> | undefined
let isEnough = false

async function play(name: string): Promise<Report> {
  const { tricks, count } = known ?? {}
  count?.refused.clear()
  if (count) count.waits.length = 0
  isEnough = false
  await tricks?.[name]?.(() => isEnough)
  const refused = [...(count?.refused.values() ?? [])].reduce((sum, times) => sum + times, 0)
  return { sent: count?.waits.length ?? 0, refused }
}

process.on('message', async (order: Order) => {
  if ('enough' in order) isEnough = true
  else if ('trick' in order) process.send?.(await play(order.trick))
  else known = listTricks(order)
})
process.on('disconnect', () => process.exit())
