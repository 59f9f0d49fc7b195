import { readFileSync } from 'node:fs'
import type { CompatData, Identifier, SimpleSupportStatement } from '@mdn/browser-compat-data/types'
import { BROWSERS } from '../src/app/browsers.ts'

/** Something that one of the promised browsers doesn't know. */
interface Feature {
  name: string
  /** Who has it since when. */
  since: string
  /** Stands in every text that uses it; empty where only `use` tells. */
  word: string
  use: RegExp
}

const { api, browsers, css, html, javascript }: CompatData = JSON.parse(
  readFileSync('node_modules/@mdn/browser-compat-data/data.json', 'utf8'),
)

const ENGINES = ['safari', 'chrome', 'firefox'] as const

const toNumber = (version: string) => {
  const [major = 0, minor = 0] = version.replace('≤', '').split('.').map(Number)
  return major * 1000 + minor
}

/** The newest first. */
const readSupport = (feature: Identifier, browser: (typeof ENGINES)[number]) =>
  [feature.__compat?.support[browser] ?? []].flat() as SimpleSupportStatement[]

function isKnown(support: SimpleSupportStatement[], version: number) {
  const isPast = (named: string | false | undefined) =>
    Boolean(named) && named !== 'preview' && toNumber(String(named)) <= version
  return support.some(
    ({ version_added, version_removed, flags, alternative_name }) =>
      isPast(version_added) && !isPast(version_removed) && !flags && !alternative_name,
  )
}

/** Empty for what all promised browsers know, and for what has gone out of use. */
const findSince = (feature: Identifier) =>
  ENGINES.flatMap((browser) => {
    const support = readSupport(feature, browser)
    const [latest] = support
    if (!latest || latest.version_removed || isKnown(support, toNumber(BROWSERS[browser]))) return []
    return `${browsers[browser].name} ${latest.version_added || 'never'}`
  }).join(', ')

const isEverywhere = (feature: Identifier) =>
  ENGINES.every((browser) => isKnown(readSupport(feature, browser), Number.POSITIVE_INFINITY))

/** Without its own entry, and without what only one browser will ever have. */
const membersOf = (feature: Identifier | undefined) =>
  Object.entries(feature ?? {}).filter(([name]) => !/^(__|-)/.test(name)) as [string, Identifier][]

function createList() {
  const features: Feature[] = []
  const add = (name: string, feature: Identifier | undefined, word: string, use: string) => {
    const since = feature && findSince(feature)
    if (since) features.push({ name, since, word, use: new RegExp(use, 'g') })
  }
  return { features, add }
}

/** The objects of which each page has one. */
const SINGLE: Record<string, string> = {
  Document: 'document',
  Navigator: 'navigator',
  Performance: 'performance',
}

/** Functions, attributes of elements and regular expressions, as they stand in a built script. */
export function listForScripts(): Feature[] {
  const { features, add } = createList()
  const methods = new Map<string, Identifier[]>()
  for (const [kind, members] of membersOf({ ...api, ...javascript.builtins } as Identifier)) {
    // The build gives such short names itself.
    if (kind.length > 2) add(kind, members, kind, `\\b${kind}(?=[.(])`)
    if (findSince(members)) continue
    for (const [key, member] of membersOf(members)) {
      const [name = '', isStatic] = key.split('_')
      const isOwn = isStatic || (!api[kind] && !/\.prototype\./.test(String(member.__compat?.spec_url)))
      if (isOwn || kind in SINGLE)
        add(`${kind}.${name}`, member, name, `\\b${SINGLE[kind] ?? kind}\\.${name}\\(`)
      if (!isOwn) methods.set(name, [...(methods.get(name) ?? []), member])
    }
  }
  // Nobody sees whose method is called, so it counts only when nothing older is called the same.
  for (const [name, kinds] of methods)
    if (kinds.every(findSince) && kinds.some(isEverywhere)) add(`.${name}()`, kinds[0], name, `\\.${name}\\(`)
  for (const [tag, attributes] of [...membersOf(html.elements), ['\\w+', html.global_attributes] as const])
    for (const [name, attribute] of membersOf(attributes))
      add(`attribute ${name}`, attribute, name, `jsxs?\\(.${tag}.,\\{([^{}]*,)?${name}:`)
  const { lookbehind_assertion, modifier } = javascript.regular_expressions ?? {}
  add('(?<=…)', lookbehind_assertion, '', '\\(\\?<[=!]')
  add('(?i:…)', modifier, '', '\\(\\?[ims-]+:')
  return features
}

/** For each kind of node that a built style is made of. */
export function listForStyles() {
  const [decl, atrule, rule] = [createList(), createList(), createList()]
  for (const [property, values] of membersOf(css.properties)) {
    decl.add(property, values, property, `^${property}:`)
    if (findSince(values)) continue
    for (const [value, feature] of membersOf(values))
      decl.add(`${property}: ${value}`, feature, value, `^${property}:(.*[^\\w-])?${value}(?![\\w-])`)
  }
  for (const [type, members] of membersOf(css.types))
    for (const [name, feature] of [[type, members] as const, ...membersOf(members)])
      decl.add(`${name}()`, feature, name, `[^\\w-]${name}\\(`)
  for (const [name, feature] of membersOf(css['at-rules'])) atrule.add(`@${name}`, feature, name, `^${name}$`)
  for (const [name, feature] of membersOf(css.selectors))
    rule.add(`:${name}`, feature, name, `:${name}(?![\\w-])`)
  return { decl: decl.features, atrule: atrule.features, rule: rule.features }
}
