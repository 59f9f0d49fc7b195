import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { expect, test } from 'vitest'

const roomOf = (file: string) => {
  const folders = file.split('/')
  const hasRooms = folders[0] === 'tournament' || folders[0] === 'poker'
  return hasRooms ? folders.slice(0, 2).join('/') : (folders[0] ?? '')
}

/** For each room the rooms that it imports from. */
function readImports(): Map<string, Set<string>> {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  const imports = new Map<string, Set<string>>()
  for (const file of files.filter((name) => /\.tsx?$/.test(name) && !name.includes('.test.'))) {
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
