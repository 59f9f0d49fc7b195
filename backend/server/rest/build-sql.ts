import type { Catalogue, Link, Relation, Routine } from './catalogue.ts'
import { refusal } from './errors.ts'
import type { Condition, Field, Item, OrderTerm, Query } from './parse-query.ts'

/** A statement that gives one row of three texts: the rows in the form asked for, their number, and the total. */
export interface Statement {
  sql: string
  values: (string | null)[]
  /** The name of a change that is done once, however often it comes. */
  request?: string
  /** Whether the answer is the same for everybody who has the role. */
  isOpenTo?(role: string): boolean
}

/** Where rows come from: a table, what a write changed, or what a function gave. */
interface Source {
  alias: string
  name: string
  from: string
  columns: { has(name: string): boolean }
  /** Columns that were asked for; `*` for all. A write returns just these, as the caller may not see the rest. */
  used: Set<string>
  /** The table itself and those in whose rows it is embedded. */
  line: string[]
}

type Embed = Extract<Item, { kind: 'embed' }>

/** An answer has room for so many rows, and so has each list embedded in it. Who wants more asks again for the next. */
export const MOST_ROWS = 1000

/** In bytes. Nobody reads as much, and passing it on would keep everybody else waiting. */
const LARGEST_ANSWER = 8 * 1024 * 1024

/** How the rows are written down. */
const forms = {
  json: `coalesce(json_agg(r), '[]')::text`,
  stripped: `coalesce(json_strip_nulls(json_agg(r)), '[]')::text`,
  csv: `coalesce((select string_agg(name, ',') from json_object_keys(json_agg(r) -> 0) name) || E'\\n'
    || string_agg(substr(r::text, 2, length(r::text) - 2), E'\\n'), '')`,
}
export type Form = keyof typeof forms

const infix: Record<string, string> = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  like: 'like',
  ilike: 'ilike',
  isdistinct: 'is distinct from',
  cs: '@>',
  cd: '<@',
  ov: '&&',
}
const states = new Set(['null', 'not_null', 'true', 'false', 'unknown'])
const castTypes = new Set(
  'text int int4 integer int8 bigint numeric float8 bool boolean date time timestamp timestamptz uuid json jsonb'.split(
    ' ',
  ),
)

export const quote = (name: string) => `"${name.replaceAll('"', '""')}"`
const literal = (text: string) => `'${text.replaceAll("'", "''")}'`

function refuse(status: number, code: string, message: string, hint: string | null = null): never {
  throw refusal(status, code, message, null, hint)
}

/** A name for a column of the answer. Such names come from outside, so only plain ones are let through. */
function outputName(name: string): string {
  const isPlain = /^[\p{L}_][\p{L}\p{N}_ -]*$/u.test(name) && Buffer.byteLength(name) < 64
  return isPlain ? quote(name) : refuse(400, 'PGRST100', `A column can't be called ${name.slice(0, 70)}`)
}

const arrayLiteral = (values: string[]) =>
  `{${values.map((value) => `"${value.replace(/[\\"]/g, '\\$&')}"`).join(',')}}`

export function createBuilder(catalogue: Catalogue, form: Form = 'json', request?: string) {
  const values: (string | null)[] = []
  let aliases = 0
  let isWrite = false
  const bind = (value: string) => `$${values.push(value)}`

  const read = new Set<Relation>()

  function tableSource(relation: Relation, above: string[] = []): Source {
    const { name, computed } = relation
    const columns = { has: (one: string) => relation.columns.has(one) || computed.includes(one) }
    read.add(relation)
    if (above.includes(name))
      refuse(400, 'PGRST100', `Rows of '${name}' can't be embedded in rows of the same table`)
    const from = `public.${quote(name)}`
    return { alias: `t${++aliases}`, name, from, columns, used: new Set(), line: [...above, name] }
  }

  function columnSql(source: Source, name: string): string {
    if (!source.columns.has(name)) refuse(400, '42703', `column ${source.name}.${name} does not exist`)
    source.used.add(name)
    return `${source.alias}.${quote(name)}`
  }

  function fieldSql(source: Source, { column, path }: Field): string {
    const steps = path.map(({ key, asText }) => {
      const place = /^\d{1,9}$/.test(key) ? Number(key) : `${bind(key)}::text`
      return `${asText ? '->>' : '->'} ${place}`
    })
    const whole = columnSql(source, column)
    return steps.length ? `(${whole} ${steps.join(' ')})` : whole
  }

  function conditionSql(source: Source, condition: Condition): string {
    if (condition.kind === 'group') {
      const parts = condition.parts.map((part) => conditionSql(source, part))
      return `${condition.negated ? 'not ' : ''}(${parts.join(condition.every ? ' and ' : ' or ')})`
    }
    const test = testSql(source, condition)
    return condition.negated ? `not (${test})` : test
  }

  function testSql(source: Source, test: Extract<Condition, { kind: 'test' }>): string {
    const { field, operator, value } = test
    const left = fieldSql(source, field)
    if (typeof value !== 'string') return `${left} = any(${bind(arrayLiteral(value))})`
    if (operator === 'is') {
      const state = value.toLowerCase()
      if (!states.has(state)) refuse(400, 'PGRST100', `"is" can't be followed by ${value.slice(0, 70)}`)
      return `${left} is ${state.replace('_', ' ')}`
    }
    // In an address a percent sign is awkward to write, so an asterisk stands for it.
    const isPattern = operator === 'like' || operator === 'ilike'
    return `${left} ${infix[operator]} ${bind(isPattern ? value.replaceAll('*', '%') : value)}`
  }

  /** How an embedded table hangs on this one, and whether there is at most one such row. */
  function findLink(
    source: Source,
    { target, hint }: Embed,
  ): { link: Link; forward: boolean; single: boolean } {
    const isCalled = (link: Link, word: string) =>
      link.name === word || (link.fromColumns.length === 1 && link.fromColumns[0] === word)
    const forward = catalogue.links.filter((link) => link.from === source.name)
    const backward = catalogue.links.filter((link) => link.to === source.name)
    const isHinted = (link: Link) => !hint || isCalled(link, hint)
    const named = [
      ...forward.filter((link) => link.to === target && isHinted(link)),
      ...backward.filter((link) => link.from === target && isHinted(link)),
    ]
    const byKey = forward.find((link) => isCalled(link, target))
    const link = named[0] ?? byKey
    if (!link) {
      return refuse(
        400,
        'PGRST200',
        `Could not find a relationship between '${source.name}' and '${target}' in the schema cache`,
      )
    }
    if (named.length > 1 && !(hint && link.from === link.to)) {
      const ways = named.map((way) => `${target}!${way.name}`).join(', ')
      refuse(
        300,
        'PGRST201',
        `Could not embed because more than one relationship was found for '${source.name}' and '${target}'`,
        `Try one of these: ${ways}`,
      )
    }
    const isForward = link.from === source.name
    return { link, forward: isForward, single: isForward || link.unique }
  }

  /** The embedded table and the condition that ties its rows to one row of the source. */
  function joinEmbed(source: Source, embed: Embed) {
    const { link, forward, single } = findLink(source, embed)
    const relation = catalogue.relations.get(forward ? link.to : link.from) as Relation
    const inner = tableSource(relation, source.line)
    const [here, there] = forward ? [link.fromColumns, link.toColumns] : [link.toColumns, link.fromColumns]
    const tie = here.map(
      (name, at) => `${columnSql(inner, there[at] as string)} = ${columnSql(source, name)}`,
    )
    return { inner, single, tie: tie.join(' and ') }
  }

  function embedSql(source: Source, embed: Embed): string {
    const { inner, single, tie } = joinEmbed(source, embed)
    // While a write's answer is put together, others wait for the rows that it has changed.
    if (!single && isWrite)
      refuse(400, 'PGRST100', `The answer to a change holds no lists such as '${embed.name}'`)
    const rows = rowsSql(inner, embed.query, tie)
    return single
      ? `(select row_to_json(r) from (${rows} limit 1) r)`
      : `(select coalesce(json_agg(r), '[]') from (${rows}${pageSql(embed.query)}) r)`
  }

  function itemsSql(source: Source, items: Item[]): string {
    const shown = items.filter((item) => item.kind !== 'embed' || item.query.items.length)
    const parts = shown.map((item) => {
      if (item.kind === 'all') {
        source.used.add('*')
        return `${source.alias}.*`
      }
      const isCount = item.kind === 'field' && item.field.column === 'count' && !source.columns.has('count')
      if (isCount) return `count(*) as ${outputName(item.name)}`
      if (item.kind === 'embed') return `${embedSql(source, item)} as ${outputName(item.name)}`
      if (item.cast && !castTypes.has(item.cast))
        refuse(400, '42704', `type ${item.cast.slice(0, 70)} is not offered`)
      const cast = item.cast ? `::${item.cast}` : ''
      return `${fieldSql(source, item.field)}${cast} as ${outputName(item.name)}`
    })
    return parts.join(', ')
  }

  function whereSql(source: Source, query: Query, tie?: string): string {
    const inner = query.items.flatMap((item) => {
      if (item.kind !== 'embed' || !item.inner) return []
      const joined = joinEmbed(source, item)
      return `exists (select from ${joined.inner.from} ${joined.inner.alias}${whereSql(joined.inner, item.query, joined.tie)})`
    })
    const conditions = query.conditions.map((condition) => conditionSql(source, condition))
    const all = [...(tie ? [tie] : []), ...conditions, ...inner]
    return all.length ? ` where ${all.join(' and ')}` : ''
  }

  function orderSql(source: Source, query: Query): string {
    const terms = query.order.map((term) => {
      const direction = term.descending ? ' desc' : ''
      return `${orderKeySql(source, query, term)}${direction}${term.nulls ? ` nulls ${term.nulls}` : ''}`
    })
    return terms.length ? ` order by ${terms.join(', ')}` : ''
  }

  function orderKeySql(source: Source, query: Query, { embed, field }: OrderTerm): string {
    if (!embed) return fieldSql(source, field)
    const item = query.items.find(
      (one) => one.kind === 'embed' && (one.name === embed || one.target === embed),
    )
    if (item?.kind !== 'embed') return refuse(400, 'PGRST108', `'${embed}' is not embedded in this request`)
    const { inner, single, tie } = joinEmbed(source, item)
    if (!single)
      refuse(
        400,
        'PGRST118',
        `A related order on '${embed}' is not possible`,
        'There may be several such rows',
      )
    return `(select ${fieldSql(inner, field)} from ${inner.from} ${inner.alias} where ${tie} limit 1)`
  }

  const rowsSql = (source: Source, query: Query, tie?: string) =>
    `select ${itemsSql(source, query.items)} from ${source.from} ${source.alias}` +
    whereSql(source, query, tie) +
    orderSql(source, query)

  // The limit stands in the text: for one that is still unknown, a plan would expect a tenth of the table.
  const pageSql = ({ limit, offset }: Query) =>
    ` limit ${Math.min(limit ?? MOST_ROWS, MOST_ROWS)}` +
    (offset === null ? '' : ` offset ${bind(String(offset))}::bigint`)

  /** An answer that is too large comes without its size. */
  const answerSql = (page: string, total = 'null') =>
    `select case when fits then body end as body, case when fits then size end as size, total
     from (select ${forms[form]} as body, count(*)::text as size, ${total} as total from (${page}) r) a,
       lateral (select octet_length(body) <= ${LARGEST_ANSWER} as fits) b`

  /** One page of the rows, how many they are, and how many there would be without a limit. */
  function pageAnswerSql(source: Source, query: Query, wantsTotal: boolean): string {
    const page = `${rowsSql(source, query)}${pageSql(query)}`
    if (!wantsTotal) return answerSql(page)
    // A first page that isn't full holds them all: then nothing is counted twice.
    const isWhole = `count(*) < ${Math.min(query.limit ?? MOST_ROWS, MOST_ROWS)}`
    const total = totalSql(source, query)
    return answerSql(
      page,
      query.offset ? total : `case when ${isWhole} then count(*)::text else ${total} end`,
    )
  }

  const totalSql = (source: Source, query: Query) =>
    `(select count(*)::text from ${source.from} ${source.alias}${whereSql(source, query)})`

  /** `common` is what the answer reads from. The answer to a change that may come again is kept together with it. */
  function finish(answer: string, common?: string): Statement {
    if (!request) return { sql: `${common ? `with ${common} ` : ''}${answer}`, values }
    const kept = `app.end_request(${bind(request)}::uuid, body, size, total)`
    const parts = [common, `answer (body, size, total) as materialized (${answer})`].filter(Boolean)
    return { sql: `with ${parts.join(', ')} select answer.*, ${kept} from answer`, values, request }
  }

  /** Runs a write and answers with what it changed: as rows, or only their number. */
  function finishChange(table: Source, change: string, query: Query, wantsRows: boolean): Statement {
    isWrite = true
    if (!wantsRows)
      return finish(
        'select null as body, count(*)::text as size, null from changed',
        `changed as (${change} returning 1)`,
      )
    const changed: Source = { ...table, from: 'changed', used: new Set() }
    const answer = answerSql(rowsSql(changed, { ...query, conditions: [] }))
    const columns = changed.used.has('*') ? ['*'] : [...changed.used].map(quote)
    const returning = columns.map((column) => `${table.alias}.${column}`).join(', ') || '1'
    return finish(answer, `changed as (${change} returning ${returning})`)
  }

  /** The columns as a record that the database reads out of JSON, each in its own type. */
  function recordSql(relation: Relation, names: string[]): string {
    return names
      .map((name) => {
        const column = relation.columns.get(name)
        if (!column) {
          const message = `Could not find the '${name.slice(0, 70)}' column of '${relation.name}' in the schema cache`
          return refuse(400, 'PGRST204', message)
        }
        return `${quote(name)} ${column.type}`
      })
      .join(', ')
  }

  return {
    read(relation: Relation, query: Query, wants: { rows: boolean; total: boolean }): Statement {
      const source = tableSource(relation)
      const sql = wants.rows
        ? pageAnswerSql(source, query, wants.total)
        : `select null, null, ${totalSql(source, query)}`
      return { sql, values, isOpenTo: (role) => [...read].every(({ openTo }) => openTo.includes(role)) }
    },

    insert(relation: Relation, query: Query, rows: string, options: InsertOptions): Statement {
      const table = tableSource(relation)
      const record = recordSql(relation, options.columns)
      const names = options.columns.map(quote).join(', ')
      const body = bind(rows)
      const fresh = options.columns.map((name) => {
        const standard = relation.columns.get(name)?.standard
        if (!options.standards || !standard) return `r.${quote(name)}`
        return `case when e.item ? ${literal(name)} then r.${quote(name)} else ${standard} end`
      })
      const given = options.standards
        ? `jsonb_array_elements(${body}::jsonb) e (item), jsonb_to_record(e.item) r (${record})`
        : `json_to_recordset(${body}::json) r (${record})`
      const change = options.columns.length
        ? `insert into ${table.from} as ${table.alias} (${names}) select ${fresh.join(', ')} from ${given}`
        : `insert into ${table.from} as ${table.alias} select from json_array_elements(${body}::json)`
      return finishChange(table, change + conflictSql(relation, options), query, options.wantsRows)
    },

    update(relation: Relation, query: Query, row: string, columns: string[], wantsRows: boolean): Statement {
      const table = tableSource(relation)
      const record = recordSql(relation, columns)
      const sets = columns.map((name) => `${quote(name)} = r.${quote(name)}`).join(', ')
      const rows = `${table.from} ${table.alias}`
      const wanted = whereSql(table, { ...query, items: [] })
      const key = relation.key.map((name) => `${table.alias}.${quote(name)}`).join(', ')
      // They are locked in the order in which everybody takes them, or two such changes could wait for each other.
      const held =
        key && ` where (${key}) in (select ${key} from ${rows}${wanted} order by ${key} for no key update)`
      const change = `update ${rows} set ${sets} from json_to_record(${bind(row)}::json) r (${record})${held || wanted}`
      return finishChange(table, change, query, wantsRows)
    },

    remove(relation: Relation, query: Query, wantsRows: boolean): Statement {
      const table = tableSource(relation)
      const change = `delete from ${table.from} ${table.alias}${whereSql(table, { ...query, items: [] })}`
      return finishChange(table, change, query, wantsRows)
    },

    call(routine: Routine, given: string[], body: string, query: Query, wantsTotal: boolean): Statement {
      const used = routine.arguments.filter(({ name }) => given.includes(name))
      const record = used.map(({ name, type }) => `${quote(name)} ${type}`).join(', ')
      const named = used.map(({ name }) => `${quote(name)} => a.${quote(name)}`).join(', ')
      const call = `public.${quote(routine.name)}(${named})`
      const from = used.length ? `json_to_record(${bind(body)}::json) a (${record}), ${call}` : call
      if (routine.result === 'nothing') return finish(`select null, count(*)::text, null from ${from} f`)
      if (routine.result === 'value') {
        const all = `select f.value from ${from} f (value)`
        const sql = routine.many
          ? `select coalesce(json_agg(value), '[]')::text, count(*)::text, null from (${all}${pageSql(query)}) f`
          : `select to_json(value)::text, '1', null from (${all}) f`
        return finish(sql)
      }
      const columns = catalogue.relations.get(routine.table ?? '')?.columns ?? new Set(routine.columns)
      const name = routine.table ?? routine.name
      const alias = `t${++aliases}`
      const source: Source = { alias, name, from: 'given', columns, used: new Set(), line: [name] }
      return finish(pageAnswerSql(source, query, wantsTotal), `given as (select f.* from ${from} f)`)
    },
  }
}

export interface InsertOptions {
  columns: string[]
  /** Columns whose value decides whether a row exists already; the primary key when empty. */
  conflict: string[]
  duplicates: 'refuse' | 'merge' | 'ignore'
  /** Whether a value that is missing in a row becomes the column's standard instead of null. */
  standards: boolean
  wantsRows: boolean
}

function conflictSql(relation: Relation, options: InsertOptions): string {
  const { duplicates, columns } = options
  const keys = options.conflict.length ? options.conflict : relation.key
  const unknown = keys.find((name) => !relation.columns.has(name))
  if (unknown) refuse(400, '42703', `column ${relation.name}.${unknown} does not exist`)
  if (duplicates === 'refuse' || !keys.length) return ''
  const target = ` on conflict (${keys.map(quote).join(', ')}) do`
  const sets = columns.map((name) => `${quote(name)} = excluded.${quote(name)}`)
  return duplicates === 'ignore' || !sets.length
    ? `${target} nothing`
    : `${target} update set ${sets.join(', ')}`
}
