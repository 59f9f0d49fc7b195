/*
 * Turns the pairs of a URL's query string into a tree of queries, one for the table asked for and
 * one for each table embedded in it. The select list is read first, because it creates the
 * embedded queries to which keys such as `players.order` are matched afterwards. Lists, keys and
 * conditions are read by a cursor that moves from left to right and keeps its own place and depth
 * of brackets. What doesn't fit the grammar throws a refusal with status 400. Whether the tables
 * and columns exist isn't checked here.
 */
import { refusal } from './errors.ts'

/** A column, or a place inside a column of JSON: `settings->sound->>voice`. */
export interface Field {
  column: string
  path: { key: string; asText: boolean }[]
}

/**
 * The value is a list for the operator `in` and a single text for the others.
 */
export type Condition =
  | { kind: 'test'; field: Field; negated: boolean; operator: string; value: string | string[] }
  | { kind: 'group'; every: boolean; negated: boolean; parts: Condition[] }

export interface OrderTerm {
  /** The embedded row whose field decides; null for the row itself. */
  embed: string | null
  field: Field
  descending: boolean
  nulls: 'first' | 'last' | null
}

export type Item =
  | { kind: 'all' }
  | { kind: 'field'; field: Field; name: string; cast: string | null }
  | { kind: 'embed'; target: string; hint: string | null; inner: boolean; name: string; query: Query }

/** What is asked of one table; embedded tables have a query of their own. */
export interface Query {
  items: Item[]
  conditions: Condition[]
  order: OrderTerm[]
  limit: number | null
  offset: number | null
}

/** Screens nest no deeper. Each level of embedded rows multiplies the work. */
const DEEPEST = 4
/**
 * Counted over all levels together, since a limit on depth alone would still let any number stand
 * side by side.
 */
const MOST_EMBEDS = 20

const reserved = new Set(['select', 'columns', 'on_conflict'])

/**
 * readOperator refuses whatever isn't listed, so no condition carries another operator.
 */
const operators = new Set('eq neq gt gte lt lte like ilike in is isdistinct cs cd ov'.split(' '))

export function parseQuery(parameters: Iterable<[string, string]>): Query {
  // Copied because an iterable may be spent after one pass, and the pairs are gone through twice.
  // Of several `select` the first counts, of several `limit` the last, while orders and conditions
  // add up.
  const all = [...parameters]
  const query: Query = {
    items: parseSelect(all.find(([key]) => key === 'select')?.[1] ?? '*'),
    conditions: [],
    order: [],
    limit: null,
    offset: null,
  }
  for (const [key, value] of all) {
    if (!reserved.has(key)) applyParameter(query, key, value)
  }
  return query
}

function refuse(what: string, text: string): never {
  throw refusal(400, 'PGRST100', `The ${what} can't be read: ${text.slice(0, 200)}`)
}

/** A text that is read from left to right. */
function createReader(text: string, what: string) {
  let at = 0
  let depth = 0
  const reader = {
    get done() {
      return at >= text.length
    },
    sees: (mark: string) => text.startsWith(mark, at),
    take(mark: string) {
      const found = text.startsWith(mark, at)
      if (found) at += mark.length
      return found
    },
    expect(mark: string) {
      // The refusal quotes the rest from where reading stopped, or the whole text when it had
      // already come to its end.
      if (!reader.take(mark)) refuse(what, text.slice(at) || text)
    },
    /** Everything up to one of the marks, or what stands in double quotes. */
    word(marks: string) {
      if (reader.take('"')) return reader.quoted()
      const start = at
      while (at < text.length && !marks.includes(text[at] as string)) at++
      return text.slice(start, at).trim()
    },
    /** A name, which an arrow into JSON ends as well. */
    name(marks: string) {
      if (reader.take('"')) return reader.quoted()
      const start = at
      while (at < text.length && !marks.includes(text[at] as string) && !reader.sees('->')) at++
      return text.slice(start, at).trim()
    },
    quoted() {
      let value = ''
      while (!reader.take('"')) {
        // A backslash makes the next character part of the value, so `"a\"b"` gives `a"b`. The
        // check for the end comes after this step, as the backslash may be the last character.
        if (text[at] === '\\') at++
        if (at >= text.length) refuse(what, text)
        value += text[at++]
      }
      return value
    },
    /** A comma-separated list in brackets. */
    list<T>(readOne: () => T): T[] {
      const found: T[] = []
      // Lists within lists share this count. The brackets that parseSelect puts round its text are
      // the first level, so `a(b(c(id)))` just fits with 4, and one more embedded table is
      // refused.
      if (++depth > DEEPEST) refuse(what, text)
      reader.expect('(')
      while (!reader.take(')')) {
        if (found.length) reader.expect(',')
        while (reader.take(' '));
        found.push(readOne())
        // Unquoted words are trimmed already, but a space behind a closing quote would otherwise
        // be taken for a missing comma.
        while (reader.take(' '));
      }
      depth--
      return found
    },
    refuse: () => refuse(what, text),
  }
  return reader
}

type Reader = ReturnType<typeof createReader>

/**
 * `settings->sound->>voice` gives the column `settings` and the steps `sound` as JSON and `voice`
 * as text. An empty column or step is refused, which also catches a stray comma in a select list.
 */
function readField(reader: Reader, marks: string): Field {
  const column = reader.name(marks)
  const path: Field['path'] = []
  while (reader.take('->')) {
    const asText = reader.take('>')
    path.push({ key: reader.name(marks), asText })
  }
  if (!column || path.some((step) => !step.key)) reader.refuse()
  return { column, path }
}

function parseSelect(text: string): Item[] {
  // The added brackets let the same list reader serve the outermost level. A text like `id)`
  // closes them too early, which the check of `done` below notices.
  const reader = createReader(`(${text || '*'})`, 'list of columns')
  const items = reader.list(() => readItem(reader))
  if (countEmbeds(items) > MOST_EMBEDS) refuse('list of columns', text)
  return reader.done ? items : reader.refuse()
}

const countEmbeds = (items: Item[]): number =>
  items.reduce((sum, item) => sum + (item.kind === 'embed' ? 1 + countEmbeds(item.query.items) : 0), 0)

const AGGREGATE = /^(count|.*\.(count|sum|avg|min|max))$/s

function readItem(reader: Reader): Item {
  if (reader.take('*')) return { kind: 'all' }
  const marks = ':!(),'
  let field = readField(reader, marks)
  let alias: string | null = null
  // A single colon means that the name just read was an alias; a double one begins a cast and is
  // left for later.
  if (reader.sees(':') && !reader.sees('::')) {
    reader.take(':')
    alias = field.column
    field = readField(reader, marks)
  }
  let hint: string | null = null
  let inner = false
  // `boss:players!writer!inner(name)` gives the name `boss`, the target `players`, the hint
  // `writer` and inner true. `left` changes nothing, since inner is false to begin with.
  while (reader.take('!')) {
    const word = reader.word(marks)
    if (word === 'inner') inner = true
    else if (word !== 'left') hint = word
  }
  if (reader.sees('(')) {
    const items = reader.list(() => readItem(reader))
    // A dot doesn't end a name here, so `amount.sum()` arrives as one column called `amount.sum`.
    // With something in the brackets, the same name counts as an embedded table.
    if (!items.length && AGGREGATE.test(field.column))
      throw refusal(400, 'PGRST123', 'Use of aggregate functions is not allowed')
    const query: Query = { items, conditions: [], order: [], limit: null, offset: null }
    return { kind: 'embed', target: field.column, hint, inner, name: alias ?? field.column, query }
  }
  const cast = reader.take('::') ? reader.word(marks) : null
  return { kind: 'field', field, name: alias ?? lastName(field), cast }
}

/** `settings->sound->>voice` is called `voice`; a place in a list has no name of its own. */
function lastName({ column, path }: Field): string {
  return path.findLast((step) => !/^\d+$/.test(step.key))?.key ?? column
}

/** `players.order=name` belongs to the embedded players, `order=name` to the row itself. */
function applyParameter(root: Query, key: string, value: string) {
  const reader = createReader(key, 'filter')
  let query = root
  for (;;) {
    const negated = reader.take('not.')
    const field = readField(reader, '.')
    if (reader.take('.')) {
      // The name under which a table is embedded goes before the table's own, so that one table
      // embedded twice under two aliases can be told apart.
      const embed = query.items.find((item) => item.kind === 'embed' && item.name === field.column)
      const target =
        embed ?? query.items.find((item) => item.kind === 'embed' && item.target === field.column)
      if (target?.kind !== 'embed') return refuseEmbed(field.column)
      query = target.query
      continue
    }
    // Only text behind a closing quote can be left over here, as in `"a"b`.
    if (!reader.done) reader.refuse()
    const word = field.column
    if (word === 'and' || word === 'or') query.conditions.push(parseGroup(value, word === 'and', negated))
    else if (word === 'order') query.order.push(...parseOrder(value))
    else if (word === 'limit' || word === 'offset') query[word] = parseCount(value)
    else query.conditions.push(parseTest(field, value))
    return
  }
}

function refuseEmbed(name: string): never {
  const hint = `Verify that '${name}' is included in the 'select' query parameter.`
  throw refusal(400, 'PGRST108', `'${name}' is not an embedded resource in this request`, null, hint)
}

function parseCount(value: string): number {
  // Fifteen digits stay below 2^53, so the number is exact. Signs, fractions and an empty value
  // are refused.
  return /^\d{1,15}$/.test(value) ? Number(value) : refuse('number of rows', value)
}

function parseTest(field: Field, value: string): Condition {
  const reader = createReader(value, 'filter')
  const { negated, operator } = readOperator(reader)
  // Outside a group the value is taken as it stands, with its commas, quotes and spaces. For
  // `not.eq.a.b` the search begins at 4, behind `not.`, finds the dot at 6 and leaves `a.b`.
  const rest = value.slice(value.indexOf('.', negated ? 4 : 0) + 1)
  if (operator !== 'in') return { kind: 'test', field, negated, operator, value: rest }
  const values = reader.list(() => reader.word(',)'))
  return reader.done ? { kind: 'test', field, negated, operator, value: values } : reader.refuse()
}

function readOperator(reader: Reader) {
  const negated = reader.take('not.')
  const operator = reader.word('.')
  if (!operators.has(operator) || !reader.take('.')) reader.refuse()
  return { negated, operator }
}

function parseGroup(text: string, every: boolean, negated: boolean): Condition {
  const reader = createReader(text, 'filter')
  const parts = reader.list(() => readCondition(reader))
  return reader.done ? { kind: 'group', every, negated, parts } : reader.refuse()
}

function readCondition(reader: Reader): Condition {
  const outside = reader.take('not.')
  for (const word of ['and', 'or']) {
    // The bracket belongs to the check, so that a column called `order` or `android` isn't
    // mistaken for a group.
    if (!reader.sees(`${word}(`)) continue
    reader.take(word)
    const parts = reader.list(() => readCondition(reader))
    return { kind: 'group', every: word === 'and', negated: outside, parts }
  }
  const field = readField(reader, '.,)')
  reader.expect('.')
  const { negated, operator } = readOperator(reader)
  const value = operator === 'in' ? reader.list(() => reader.word(',)')) : readValue(reader)
  // A `not.` may stand before the column and before the operator; two of them cancel out, so
  // `not.a.not.eq.1` is the same as `a.eq.1`.
  return { kind: 'test', field, negated: negated !== outside, operator, value }
}

/** In a group a comma or bracket ends the value, unless it stands in quotes or inside `{…}`. */
function readValue(reader: Reader): string {
  if (!reader.take('{')) return reader.word(',)')
  const inside = reader.word('}')
  reader.expect('}')
  return `{${inside}}`
}

function parseOrder(text: string): OrderTerm[] {
  const reader = createReader(`(${text})`, 'order')
  const terms = reader.list((): OrderTerm => {
    let field = readField(reader, '.,()')
    let embed: string | null = null
    if (reader.take('(')) {
      embed = field.column
      field = readField(reader, ')')
      reader.expect(')')
    }
    // The direction must come before the place of the nulls: `name.desc.nullslast` is read,
    // `name.nullslast.desc` is refused.
    const descending = reader.take('.desc')
    if (!descending) reader.take('.asc')
    const nulls = reader.take('.nullsfirst') ? 'first' : reader.take('.nullslast') ? 'last' : null
    // Catches words that only begin like a known one: `.descending` would leave `ending` behind.
    if (!reader.sees(',') && !reader.sees(')')) reader.refuse()
    return { embed, field, descending, nulls }
  })
  return reader.done ? terms : reader.refuse()
}
