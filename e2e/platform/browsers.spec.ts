import { readdirSync, readFileSync } from 'node:fs'
import { type ChildNode, parse } from 'postcss'
import { listForScripts, listForStyles } from '../new-features.ts'
import { expect, test } from '../test.ts'

// Whatever one of the promised browsers doesn't know has to be asked for: `navigator.share?.(…)`, `@supports`. Functions
// can also be filled in, by `src/app/missing-functions.ts`. Packages are bound by it, too.

const HARMLESS = new Set([
  // Nobody misses it.
  ...['@property', '@starting-style', 'contain-intrinsic-size', 'content-visibility', 'overflow-clip-margin'],
  ...[
    'break-after: avoid',
    'rx',
    'scrollbar-width',
    'text-box-edge',
    'text-box-trim',
    'text-wrap',
    'font-family: ui-monospace',
  ],
  // Safari has no contrast themes.
  'forced-color-adjust',
  // The build adds the older name.
  ...[':fullscreen', 'print-color-adjust: exact', 'text-decoration: dotted'],
  // Something older, or a package's own, is called the same.
  ...['rect()', '.take()', '.toArray()', '.toHex()'],
  // Asked for elsewhere: `canShare`, a style of the same piece, the package itself.
  ...['Navigator.share', 'attribute popover', '.startViewTransition()', 'Intl.Segmenter', 'OffscreenCanvas'],
])

const built = readdirSync('dist', { recursive: true, encoding: 'utf8' })
const read = (kind: string) =>
  built
    .filter((file) => file.endsWith(kind))
    .map((file) => [file, readFileSync(`dist/${file}`, 'utf8')] as const)

/** As far before it as a question may stand. */
const NEAR = 300

test('scripts ask for what the promised browsers may not know', () => {
  const found = new Map<string, string>()
  const features = listForScripts().filter(({ name }) => !HARMLESS.has(name))
  const scripts = read('.js')
  const filled = new Set(scripts.flatMap(([, code]) => code.match(/[\w.]+(?=\?\?=)/g) ?? []))
  for (const [file, code] of scripts) {
    const words = new Set(code.match(/\w+/g)).add('')
    for (const { name, since, word, use } of features) {
      // Workers are pages of their own, in which nothing is filled in.
      if (!words.has(word) || (filled.has(name) && !/worker|sw-/.test(file))) continue
      for (const { index } of code.matchAll(use)) {
        const before = code.slice(Math.max(0, index - NEAR), index)
        if (word && new RegExp(`\\b${word}\\b`).test(before)) continue
        found.set(name, `${name} (${since}): ${code.slice(index - 40, index + 40)} in ${file}`)
      }
    }
  }
  expect([...found.values()]).toEqual([])
})

const isAsked = ({ parent }: ChildNode): boolean =>
  Boolean(parent && parent.type !== 'root') &&
  ((parent as { name?: string }).name === 'supports' || isAsked(parent as ChildNode))

test('styles ask for it, too', () => {
  const found = new Map<string, string>()
  const features = listForStyles()
  for (const [file, style] of read('.css'))
    parse(style).walk((node) => {
      if (node.type === 'comment') return
      const text =
        node.type === 'decl' ? `${node.prop}:${node.value}` : node.type === 'rule' ? node.selector : node.name
      for (const { name, since, word, use } of features[node.type])
        if (text.includes(word) && text.search(use) >= 0 && !HARMLESS.has(name) && !isAsked(node))
          found.set(name, `${name} (${since}): ${text.slice(0, 80)} in ${file}`)
    })
  expect([...found.values()]).toEqual([])
})
