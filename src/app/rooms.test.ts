import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { isBuiltin } from 'node:module'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

const listSources = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name) && !name.includes('.test.'))
    .map((name) => join(folder, name))

const sources = listSources('src')

/** `src/club`, `backend/server`; each folder of `tournament` and `poker` is a room of its own. */
const roomOf = (file: string) =>
  file
    .split('/')
    .slice(0, /^src\/(tournament|poker)\//.test(file) ? 3 : 2)
    .join('/')

const ALL_IMPORTS = /(?:from |import\()'((?:@\/|\.)[^']+)'/g
/** Without what is loaded later: a screen may import the table that loads it. */
const IMPORTS_AT_ONCE = /from '((?:@\/|\.)[^']+)'/g

/** For each file those that it imports. */
const readImports = (kind: RegExp) =>
  new Map(
    [...sources, ...listSources('backend')].map((file) => {
      const toFile = (path: string) =>
        path.startsWith('@/') ? join('src', path.slice(2)) : join(dirname(file), path)
      const paths = readFileSync(file, 'utf8').matchAll(kind)
      return [file, new Set(Array.from(paths, ([, path = '']) => toFile(path)))]
    }),
  )

/** For each room the other rooms that it imports from. */
function readRoomImports() {
  const rooms = new Map<string, Set<string>>()
  for (const [file, targets] of readImports(ALL_IMPORTS)) {
    const room = roomOf(file)
    const others = [...targets].map(roomOf).filter((other) => other !== room)
    rooms.set(room, new Set([...(rooms.get(room) ?? []), ...others]))
  }
  return rooms
}

/** Every ring, however long, as the way that leads back to its beginning. */
function findRings(imports: Map<string, Set<string>>): string[] {
  const rings: string[] = []
  const done = new Set<string>()
  const follow = (place: string, way: string[]) => {
    if (way.includes(place)) rings.push([...way.slice(way.indexOf(place)), place].join(' -> '))
    if (way.includes(place) || done.has(place)) return
    for (const next of imports.get(place) ?? []) follow(next, [...way, place])
    done.add(place)
  }
  for (const place of imports.keys()) follow(place, [])
  return rings
}

test('imports run one way: the application, its rooms, the core, the pieces of the interface', () => {
  const rooms = [...readRoomImports()].filter(([room]) => room.startsWith('src/'))
  const wrong = rooms.flatMap(([from, targets]) =>
    [...targets]
      .filter((to) => from === 'src/ui' || (from === 'src/core' && to !== 'src/ui') || to === 'src/app')
      .map((to) => `${from} -> ${to}`),
  )
  expect(wrong).toEqual([])
})

test('neither rooms nor files import each other in a ring', () => {
  expect(findRings(readRoomImports())).toEqual([])
  expect(findRings(readImports(IMPORTS_AT_ONCE))).toEqual([])
})

/** What somebody else counts with, in words of his own. */
const COUNTERS = 'src/cms/seo/tracking.ts'

test("only one file asks for the device's time; all others go by `backendNow`, and measure with a stopwatch", () => {
  const asking = sources.filter((file) =>
    /\bDate\.now\b|\bnew Date(?!\w|\()|\bnew Date\(\)|(?<!new )\bDate\(\)|\btimeOrigin\b/.test(
      readFileSync(file, 'utf8'),
    ),
  )
  expect(asking).toEqual([COUNTERS, 'src/core/device/clocks.ts'])
})

/** With these begins what a server runs. */
const STARTS = ['backend/start/main.ts', 'backend/game-server/main.ts', 'vite.config.ts']

/** A server installs no others, and one that is only left over on this machine is missing on the next. */
test('what a server runs is among the packages of package.json', () => {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
  const imports = readImports(ALL_IMPORTS)
  const running = new Set([...STARTS, ...sources, ...listSources('backend/functions')])
  for (const file of running) for (const next of imports.get(file) ?? []) running.add(next)
  const unknown = [...running]
    .filter(existsSync)
    .flatMap((file) =>
      [...readFileSync(file, 'utf8').matchAll(/(?:from |import |import\()'((?:@\w[^/']*\/)?\w[^/']*)/g)]
        .filter(([, name = '']) => !(name in dependencies) && !isBuiltin(name))
        .map(([, name]) => `${file}: ${name}`),
    )
  expect(unknown).toEqual([])
})
