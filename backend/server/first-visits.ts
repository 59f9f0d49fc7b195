import { readFileSync, statSync } from 'node:fs'

/** In KB, compressed: what a first visit may load before its screen stands. */
export const MOST = 200

export const MANIFEST = 'dist/.vite/manifest.json'

const STAFF_ROOMS = /^(admin|club-admin|tournament)\//

/** A file of the build, by the name of its source. */
type Manifest = Record<string, { file: string; imports?: string[]; css?: string[] }>

/** What the scripts and styles of each screen for visitors and players weigh, in KB as they travel. */
export function weighFirstVisits(): [address: string, weight: number][] {
  const manifest: Manifest = JSON.parse(readFileSync(MANIFEST, 'utf8'))
  const weigh = (screen: string) => {
    const files = new Set<string>()
    const parts = new Set(['index.html', screen])
    for (const name of parts) {
      const part = manifest[name]
      if (!part) throw new Error(`${name} is no part of the build`)
      for (const file of [part.file, ...(part.css ?? [])]) files.add(file)
      for (const next of part.imports ?? []) parts.add(next)
    }
    return [...files].reduce((sum, file) => sum + statSync(`dist/${file}.br`).size, 0) / 1024
  }
  const rows = readFileSync('src/app/routes.ts', 'utf8').matchAll(
    /path: '([^']+)',\s+Screen: lazy\(\(\) => import\('@\/([^']+)'\)\)/g,
  )
  const screens = [...rows].map(([, path = '', file = '']) => [path, file] as const)
  return [...screens, ['a club’s own host', 'app/ClubDomainApp.tsx'] as const]
    .filter(([, file]) => !STAFF_ROOMS.test(file))
    .map(([path, file]) => [`${path} (${file})`, weigh(`src/${file}`)])
}
