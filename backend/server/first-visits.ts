import { statSync } from 'node:fs'
import { ROUTES } from '../../src/app/routes.ts'
import { CLUB_HOST, readBuild, sourceOf } from './pages/built-files.ts'

/** In KB, compressed: what a first visit may load, with the line for live changes that opens a moment later. */
export const MOST = 207

/** Whoever works or plays there comes again and again. */
const REGULARS = /^src\/(admin|club-admin|poker|tournament)\//

const LIVE_LINE = 'channel'

/** What the scripts and styles of each screen for visitors and players weigh, in KB as they travel. */
export function weighFirstVisits(): [address: string, weight: number][] {
  const { filesOf } = readBuild('dist')
  const weigh = (screen: string) =>
    [...filesOf(screen, LIVE_LINE)].reduce((sum, file) => sum + statSync(`dist/${file}.br`).size, 0) / 1024
  return [
    ...ROUTES.filter(({ access }) => !access).map((route) => [route.path, sourceOf(route)] as const),
    ['a club’s own host', CLUB_HOST] as const,
  ]
    .filter(([, source]) => !REGULARS.test(source))
    .map(([path, source]) => [`${path} (${source})`, weigh(source)])
}
