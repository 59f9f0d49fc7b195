import { setMaxListeners } from 'node:events'
import { setTimeout as pause } from 'node:timers/promises'
import { type Evening, times } from './club.ts'
import type { Screen } from './screen.ts'

/** Each director presses something about so often, and each phone is looked at. */
const PRESS_MS = 3000
const LOOK_MS = 45_000
const BURST_MS = 500
const BURSTS = 3
const HEARD_LATE_MS = 10_000

export const screensOf = ({ desks, late, seated, walls }: Evening) => [...desks, ...late, ...seated, ...walls]

/** Everybody does what he does while cards are played. The result ends it. */
export function play(evenings: Evening[]): () => Promise<unknown> {
  const end = new AbortController()
  setMaxListeners(0, end.signal)
  async function again(everyMs: number, deed: () => unknown) {
    while (!end.signal.aborted) {
      await pause(everyMs * (0.5 + Math.random()), null, end).catch(() => {})
      if (!end.signal.aborted) await deed()
    }
  }
  const working = evenings.flatMap(({ desks, late, seated }) => [
    ...desks.map((desk) => again(PRESS_MS, desk.work)),
    ...[...late, ...seated].map((phone) => again(LOOK_MS, phone.look)),
  ])
  return () => {
    end.abort()
    return Promise.all(working)
  }
}

/** A pause or its end, and how long it takes to the last screen on the walls. `missed` counts whoever doesn't show it at all. */
async function press(evening: Evening, button: 'pause_tournament' | 'resume_tournament', status: string) {
  const missing = new Set<Pick<Screen, 'shows'>>(screensOf(evening))
  const since = performance.now()
  const seen = (screens: Pick<Screen, 'shows'>[]) =>
    Promise.all(screens.map((screen) => screen.shows(status).then(() => missing.delete(screen))))
  const onWalls = seen(evening.walls).then(() => performance.now() - since)
  const everywhere = seen(screensOf(evening))
  await evening.desks[0]?.press(button)
  const onTime = await Promise.race([onWalls, pause(HEARD_LATE_MS, HEARD_LATE_MS)])
  await Promise.race([everywhere, pause(HEARD_LATE_MS)])
  return { ms: onTime, missed: missing.size }
}

/** As soon as the break begins, they all press at the same moment. */
async function rush({ desks, late, seated }: Evening) {
  const deeds = [
    ...seated.slice(0, 20).map((phone) => phone.request),
    ...late.map((phone) => phone.enter),
    ...times(2, () => () => desks[0]?.enterLatecomer()),
    ...times(6, (at) => () => desks[at % desks.length]?.bust()),
  ]
  await Promise.all(deeds.map((deed) => pause(Math.random() * BURST_MS).then(deed)))
  await Promise.all(desks.map((desk) => desk.answerRequests()))
  await Promise.all(late.map((phone) => phone.leave()))
}

/** All tournaments at once. Answers what became of each pause, and of its end. */
export async function takeBreak(evenings: Evening[], lengthMs: number) {
  const paused = []
  for (const evening of evenings) paused.push(await press(evening, 'pause_tournament', 'paused'))
  for (let nth = 0; nth < BURSTS; nth++) {
    await Promise.all(evenings.map(rush))
    await pause(lengthMs / BURSTS)
  }
  for (const evening of evenings) paused.push(await press(evening, 'resume_tournament', 'running'))
  return paused
}
