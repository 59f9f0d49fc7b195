import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { expect, test } from 'vitest'

const roomOf = (file: string) => {
  const folders = file.split('/')
  return folders[0] === 'tournament' ? folders.slice(0, 2).join('/') : (folders[0] ?? '')
}

/** Every import that leaves its room, as `from -> to`. */
function readImports(): Set<string> {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  const sources = files.filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
  return new Set(
    sources.flatMap((file) =>
      [...readFileSync(join('src', file), 'utf8').matchAll(/(?:from |import\()'((?:@\/|\.)[^']+)'/g)]
        .map(([, path = '']) =>
          path.startsWith('@/') ? path.slice(2) : relative('src', join('src', dirname(file), path)),
        )
        .filter((target) => roomOf(target) !== roomOf(file))
        .map((target) => `${roomOf(file)} -> ${roomOf(target)}`),
    ),
  )
}

test('imports run one way: the application, its rooms, the core, the pieces of the interface', () => {
  const imports = readImports()
  const isWrong = (one: string) => {
    const [from, to] = one.split(' -> ')
    return (
      from === 'ui' || (from === 'core' && to !== 'ui') || to === 'app' || imports.has(`${to} -> ${from}`)
    )
  }
  expect([...imports].filter(isWrong)).toEqual([])
})
