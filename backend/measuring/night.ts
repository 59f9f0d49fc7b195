import { execFileSync } from 'node:child_process'
import { setTimeout as pause } from 'node:timers/promises'
import { openClub, openTables } from './night/club.ts'
import { play, screensOf, takeBreak } from './night/course.ts'
import { openHall } from './night/hall.ts'

/**
 * A club's whole night on one Wi-Fi, against the whole product: 250 phones, four directors, three tournaments of 250 entries,
 * four online tables. Tells whether all screens stay live, how soon the last one on the walls shows a pause, what was refused,
 * and how much memory the server takes. `MINUTES` makes it shorter.
 */

const MINUTES = Number(process.env.MINUTES) || 25
const BREAKS = Math.max(1, Math.round(MINUTES / 5))
const ROUND_MS = (MINUTES * 60_000) / BREAKS
const BREAK_PART = 0.2

/** In MB, of the server and of what it has started, apart from the database. */
function readMemory(pid: number): number {
  const lines = execFileSync('ps', ['-A', '-o', 'pid=,ppid=,rss='], { encoding: 'utf8' }).trim().split('\n')
  const processes = lines.map((line) => line.trim().split(/\s+/).map(Number) as [number, number, number])
  const own = processes.filter(([id, parent]) => id === pid || parent === pid)
  return Math.round(own.reduce((sum, [, , size]) => sum + size, 0) / 1024)
}

/** What so many parts of a hundred don't exceed. */
function within(list: number[], percent: number): string {
  const sorted = list.toSorted((one, other) => one - other)
  return `${Math.round(sorted[Math.ceil((sorted.length * percent) / 100) - 1] ?? 0)} ms`
}

const hall = await openHall()
const { evenings, people } = await openClub(hall)
const screens = evenings.flatMap(screensOf)
const countLive = () => screens.filter((screen) => screen.isLive()).length
while (countLive() < screens.length) await pause(500)
await Promise.all(evenings.map(({ desks }) => desks[0]?.press('start_tournament')))
await Promise.all(
  evenings.flatMap(({ desks, seated }) => [
    ...desks.map(({ read }) => read()),
    ...seated.map(({ look }) => look()),
  ]),
)
const leaveTables = await openTables(hall, people)

const { count, database } = hall
count.waits.length = 0
const memory = [readMemory(hall.pid)]
const pauses: { ms: number; missed: number }[] = []
console.log(`${screens.length} screens are open. The night takes ${MINUTES} minutes`)
for (let nth = 1; nth <= BREAKS; nth++) {
  const stopPlay = play(evenings)
  await pause(ROUND_MS * (1 - BREAK_PART))
  await stopPlay()
  pauses.push(...(await takeBreak(evenings, ROUND_MS * BREAK_PART)))
  memory.push(readMemory(hall.pid))
  console.log(
    `Break ${nth} is over: ${countLive()} screens are live, ${count.refused.size} kinds of refusals, ${memory.at(-1)} MB`,
  )
}

const missed = pauses.reduce((sum, one) => sum + one.missed, 0)
const { rows } = await database.run<{ deadlocks: number; hands: number }>(
  `select deadlocks, (select count(*) from poker_hands where completed_at is not null) as hands
   from pg_stat_database where datname = current_database()`,
)
const shown = pauses.map(({ ms }) => ms)
console.log(`
Live screens          ${countLive()} of ${screens.length}; ${missed} times one missed a pause or its end
Pause on all walls    after ${within(shown, 50)}, at the latest after ${within(shown, 100)}
Answers               ${count.waits.length}, half of them within ${within(count.waits, 50)}, 99 of 100 within ${within(count.waits, 99)}
Deadlocks             ${rows[0]?.deadlocks}
Hands online          ${rows[0]?.hands}
Memory                ${memory[0]} MB at the beginning, ${memory.at(-1)} MB at the end
Refusals              ${count.refused.size || 'none'}`)
for (const [refusal, times] of count.refused) console.log(`  ${times} × ${refusal}`)

const isWell = countLive() === screens.length && !missed && !rows[0]?.deadlocks && !count.refused.size
leaveTables()
for (const screen of screens) screen.close()
await hall.close()
process.exit(isWell ? 0 : 1)
