import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import type { Run } from './database/database.ts'
import { openServer } from './database/server-database.ts'
import { readCatalogue } from './rest/catalogue.ts'
import { startTestServer } from './testing-database.ts'

/**
 * Writes the types of all tables, views and functions as the backend client takes them.
 * With `--check` it writes nothing and fails when the checked-in file is not current.
 */

const typesFile = fileURLToPath(new URL('../../src/core/backend/database.types.ts', import.meta.url))

interface Column {
  name: string
  type: string
  required: boolean
  hasDefault: boolean
}

interface Relation {
  name: string
  /** The table that a view shows: columns of the same name have its types. */
  shows: string | null
  columns: Column[]
  /** Functions of a row: they come only when they are asked for. */
  computed: Column[]
}

interface Routine {
  name: string
  arguments: { name: string; type: string; isResult: boolean; standard: string | null }[]
  returns: string
  returnsRowsOf: string | null
  returnsSet: boolean
}

const RELATIONS = `
  select relation.relname as name,
    (select source.relname
      from pg_rewrite rule
      join pg_depend used on used.classid = 'pg_rewrite'::regclass and used.objid = rule.oid
      join pg_class source on source.oid = used.refobjid and source.relkind = 'r'
      join pg_attribute on attrelid = source.oid and attnum = used.refobjsubid
      where rule.ev_class = relation.oid and used.refobjsubid > 0
      group by source.oid order by count(distinct attnum) desc, bool_or(attname = 'id') desc, source.relname limit 1
    ) as shows,
    json_agg(json_build_object(
      'name', attname, 'type', typname, 'required', attnotnull, 'hasDefault', atthasdef
    ) order by attnum) as columns,
    (select coalesce(json_agg(json_build_object('name', proname, 'type', returned.typname) order by proname), '[]')
      from pg_proc join pg_type returned on returned.oid = prorettype
      where pronamespace = relnamespace and pronargs = 1 and proargtypes[0] = reltype and not proretset) as computed
  from pg_class relation
  join pg_attribute on attrelid = relation.oid and attnum > 0 and not attisdropped
  join pg_type on pg_type.oid = atttypid
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')
  group by relation.oid order by relation.relname collate "C"`

const CHECKS = `
  select relname || '.' || attname as column, pg_get_constraintdef(pg_constraint.oid) as definition
  from pg_constraint join pg_class on pg_class.oid = conrelid
  join pg_attribute on attrelid = conrelid and attnum = conkey[1]
  where contype = 'c' and cardinality(conkey) = 1 and relnamespace = 'public'::regnamespace`

const ROUTINES = `
  select proname as name, returned.typname as returns, proretset as "returnsSet",
    (select relname from pg_class where pg_class.oid = returned.typrelid) as "returnsRowsOf",
    (select coalesce(json_agg(json_build_object(
        'name', argument.name, 'type', typname, 'isResult', coalesce(mode in ('o', 't'), false),
        'standard', pg_get_function_arg_default(pg_proc.oid, place::integer)) order by place), '[]')
      from unnest(coalesce(proallargtypes, proargtypes::oid[]), proargmodes, proargnames)
        with ordinality as argument (type, mode, name, place)
      join pg_type on pg_type.oid = argument.type) as arguments
  from pg_proc join pg_type returned on returned.oid = prorettype
  where pronamespace = 'public'::regnamespace and prokind = 'f' and returned.typname <> 'trigger'
    and not exists (select from pg_type where pg_type.oid = proargtypes[0] and typtype = 'c')
  order by proname collate "C"`

/** The words that a check like `status in ('open', 'closed')` allows, as a type, by `table.column`. */
async function readWords(run: Run) {
  const checks = await run<{ column: string; definition: string }>(CHECKS)
  const words = new Map<string, string>()
  for (const { column, definition } of checks.rows) {
    const allowed = /^CHECK \(\(\w+ = (ANY \(ARRAY\[[^\]]*\]\)|'.*'::text)\)\)$/.exec(definition)?.[1]
    const found = allowed?.match(/'(?:[^']|'')*'/g)
    if (found)
      words.set(column, found.map((word) => quote(word.slice(1, -1).replace(/''/g, "'"))).join(' | '))
  }
  return words
}

const quote = (text: string) => `'${text.replace(/'/g, "\\'")}'`
const tuple = (names: string[]) => `[${names.map(quote).join(', ')}]`

type Field = [name: string, type: string]

function object(fields: Field[]): string {
  if (!fields.length) return 'Record<never, never>'
  return `{\n${fields.map(([name, type]) => `${name}: ${type}`.replace(/^/gm, '  ')).join('\n')}\n}`
}

const NUMBERS = ['int2', 'int4', 'int8', 'float4', 'float8', 'numeric']

function typeOf(name: string): string {
  if (name.startsWith('_')) return `${typeOf(name.slice(1))}[]`
  if (NUMBERS.includes(name)) return 'number'
  if (name === 'bool') return 'boolean'
  if (name === 'json' || name === 'jsonb') return 'Json'
  return 'string'
}

function routineType(routine: Routine, views: string[], isCertain: (column: string) => boolean): string {
  const { returns, returnsRowsOf, returnsSet } = routine
  const taken = routine.arguments.filter((argument) => !argument.isResult)
  const given = routine.arguments.filter((argument) => argument.isResult)
  const args = taken.map(
    ({ name, type, standard }): Field =>
      standard === null
        ? [name, typeOf(type)]
        : [`${name}?`, typeOf(type) + (standard.startsWith('NULL') ? ' | null' : '')],
  )
  const result = () => {
    if (returnsRowsOf) {
      return `Database['public']['${views.includes(returnsRowsOf) ? 'Views' : 'Tables'}']['${returnsRowsOf}']['Row']`
    }
    if (given.length) {
      return object(given.map(({ name, type }) => [name, typeOf(type) + (isCertain(name) ? '' : ' | null')]))
    }
    if (returns === 'void') return 'undefined'
    return typeOf(returns) + (returnsSet ? '' : ' | null')
  }
  const fields: Field[] = [
    ['Args', args.length ? object(args) : 'never'],
    ['Returns', result() + (returnsSet ? '[]' : '')],
  ]
  if (returnsRowsOf) {
    const rows = `{ from: '*'; to: '${returnsRowsOf}'; isOneToOne: ${!returnsSet}; isSetofReturn: ${returnsSet} }`
    fields.push(['SetofOptions', rows])
  }
  return object(fields)
}

async function writeTypes(run: Run): Promise<string> {
  const relations = (await run<Relation>(RELATIONS)).rows
  const routines = (await run<Routine>(ROUTINES)).rows
  const words = await readWords(run)
  const { links } = await readCatalogue(run)
  const tables = relations.filter((relation) => !relation.shows)
  const views = relations.filter((relation) => relation.shows)
  const viewNames = views.map((view) => view.name)

  const columnType = ({ name, shows }: Relation, column: Column) => {
    const original = tables.find((table) => table.name === shows)?.columns.find((c) => c.name === column.name)
    const type = words.get(`${shows ?? name}.${column.name}`) ?? typeOf(column.type)
    return (original ?? column).required ? type : `${type} | null`
  }

  const columnFields = (relation: Relation, isOptional: (column: Column) => boolean) =>
    object(
      relation.columns.map((column) => [
        isOptional(column) ? `${column.name}?` : column.name,
        columnType(relation, column),
      ]),
    )
  const rowFields = (table: Relation) =>
    columnFields({ ...table, columns: [...table.columns, ...table.computed] }, (column) =>
      table.computed.includes(column),
    )

  // What a function gives may be empty, unless the tables have a value wherever they use the name.
  const isCertain = (name: string) => {
    const known = tables.flatMap((table) => table.columns.filter((column) => column.name === name))
    return known.length > 0 && known.every((column) => column.required)
  }

  // The client takes the first that fits, which should be the table and not a view of it.
  const rank = (link: (typeof links)[number]) => `${link.name} ${viewNames.includes(link.to)} ${link.to}`
  const relationships = ({ name }: Relation) => {
    const lines = links
      .filter((link) => link.from === name)
      .sort((a, b) => (rank(a) < rank(b) ? -1 : 1))
      .map(
        (link) =>
          `  { foreignKeyName: '${link.name}'; columns: ${tuple(link.fromColumns)}; isOneToOne: ${link.unique}; ` +
          `referencedRelation: '${link.to}'; referencedColumns: ${tuple(link.toColumns)} },\n`,
      )
    return `[${lines.length ? '\n' : ''}${lines.join('')}]`
  }

  const schema = object([
    [
      'Tables',
      object(
        tables.map((table) => [
          table.name,
          object([
            ['Row', rowFields(table)],
            ['Insert', columnFields(table, (column) => !column.required || column.hasDefault)],
            ['Update', columnFields(table, () => true)],
            ['Relationships', relationships(table)],
          ]),
        ]),
      ),
    ],
    [
      'Views',
      object(
        views.map((view) => [
          view.name,
          object([
            ['Row', columnFields(view, () => false)],
            ['Relationships', relationships(view)],
          ]),
        ]),
      ),
    ],
    [
      'Functions',
      object(routines.map((routine) => [routine.name, routineType(routine, viewNames, isCertain)])),
    ],
    ['Enums', object([])],
    ['CompositeTypes', object([])],
  ])
  return `// Written by backend/server/generate-types.ts from the database's schema. Do not edit.

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[]

export type Database = ${object([['public', schema]])}

type Public = Database['public']
type Relations = Public['Tables'] & Public['Views']

export type Tables<Name extends keyof Relations> = Relations[Name]['Row']
export type TablesInsert<Name extends keyof Public['Tables']> = Public['Tables'][Name]['Insert']
export type TablesUpdate<Name extends keyof Public['Tables']> = Public['Tables'][Name]['Update']
`
}

const server = await startTestServer()
const database = await openServer(server.address)
const types = await writeTypes(database.run)
await database.close()
await server.stop()

if (!process.argv.includes('--check')) {
  await writeFile(typesFile, types)
} else if (types !== (await readFile(typesFile, 'utf8').catch(() => ''))) {
  console.error('src/core/backend/database.types.ts does not match the schema. Run: npm run types')
  process.exitCode = 1
}
