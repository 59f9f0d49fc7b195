/*
 * Gathers figures on the process and its tables for whoever asks for a report. Asking also opens a
 * one-minute window in which isWatched is true, and each further report extends it. Processor use
 * is measured from one report to the next.
 */
import { cpus, totalmem } from 'node:os'
import type { Table } from './table/table.ts'

const WATCHED_MS = 60_000
const MINUTE = 60_000

/** To one decimal. */
const inPercent = (share: number) => Math.round(1000 * share) / 10

/** How the server is doing. Whoever asks is watching: for a while the running hands are noted for him. */
export function createHealth(now: () => number) {
  let ended: number[] = []
  let watchedUntil = 0
  let last = { at: now(), used: process.cpuUsage() }

  const endedLately = () => ended.filter((at) => at >= now() - MINUTE)

  function readProcessor(): number {
    const { user, system } = process.cpuUsage(last.used)
    // Microseconds become milliseconds: 500,000 used within 1,000 ms is half a core, or 12.5 per
    // cent on four. The lower bound of 1 prevents division by zero.
    const share = (user + system) / 1000 / Math.max(1, now() - last.at)
    last = { at: now(), used: process.cpuUsage() }
    return inPercent(share / cpus().length)
  }

  return {
    isWatched: () => now() < watchedUntil,
    handEnded() {
      // Drops old entries with each new one, so the list stays at a minute's worth.
      ended = [...endedLately(), now()]
    },
    report(tables: Table[]) {
      watchedUntil = now() + WATCHED_MS
      const notes = tables.map((table) => table.report())
      return {
        status: 'ok',
        version: '1',
        uptime: Math.round(process.uptime()),
        activeTables: notes.filter(({ hand, people }) => hand || people).length,
        connectedPlayers: notes.reduce((sum, { people }) => sum + people, 0),
        activeHands: notes.filter(({ hand }) => hand).length,
        handsPerMinute: endedLately().length,
        memoryUsage: inPercent(process.memoryUsage().rss / totalmem()),
        cpuUsage: readProcessor(),
      }
    },
  }
}

export type Health = ReturnType<typeof createHealth>
