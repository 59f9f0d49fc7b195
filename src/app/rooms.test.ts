import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { expect, test } from 'vitest'

const roomOf = (file: string) => {
  const folders = file.split('/')
  const hasRooms = folders[0] === 'tournament' || folders[0] === 'poker'
  return hasRooms ? folders.slice(0, 2).join('/') : (folders[0] ?? '')
}

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
  (name) => /\.tsx?$/.test(name) && !name.includes('.test.'),
)

/** For each room the rooms that it imports from. */
function readImports(): Map<string, Set<string>> {
  const imports = new Map<string, Set<string>>()
  for (const file of sources) {
    const room = roomOf(file)
    const imported = imports.get(room) ?? new Set()
    imports.set(room, imported)
    for (const [, path = ''] of readFileSync(join('src', file), 'utf8').matchAll(
      /(?:from |import\()'((?:@\/|\.)[^']+)'/g,
    )) {
      const target = path.startsWith('@/') ? path.slice(2) : relative('src', join('src', dirname(file), path))
      if (roomOf(target) !== room) imported.add(roomOf(target))
    }
  }
  return imports
}

/** Every ring of rooms, however long, as the way that leads back to its first room. */
function findRings(imports: Map<string, Set<string>>): string[] {
  const rings: string[] = []
  const done = new Set<string>()
  const follow = (room: string, way: string[]) => {
    if (way.includes(room)) rings.push([...way.slice(way.indexOf(room)), room].join(' -> '))
    if (way.includes(room) || done.has(room)) return
    for (const next of imports.get(room) ?? []) follow(next, [...way, room])
    done.add(room)
  }
  for (const room of imports.keys()) follow(room, [])
  return rings
}

test('imports run one way: the application, its rooms, the core, the pieces of the interface', () => {
  const imports = readImports()
  const wrong = [...imports].flatMap(([from, targets]) =>
    [...targets]
      .filter((to) => from === 'ui' || (from === 'core' && to !== 'ui') || to === 'app')
      .map((to) => `${from} -> ${to}`),
  )
  expect(wrong).toEqual([])
  expect(findRings(imports)).toEqual([])
})

/** A package that is only left over on this machine is missing on the next one. */
test('what is imported is among the packages of package.json', () => {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'))
  const unknown = sources.flatMap((file) =>
    [
      ...readFileSync(join('src', file), 'utf8').matchAll(
        /(?:from |import |import\()'((?:@\w[^/']*\/)?\w[^/']*)/g,
      ),
    ]
      .filter(([, name = '']) => !(name in dependencies))
      .map(([, name]) => `${file}: ${name}`),
  )
  expect(unknown).toEqual([])
})
