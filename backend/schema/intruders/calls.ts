/*
 * Turns what an account is offered, procedures and tables, into concrete calls with made-up
 * values. listDeeds gives one deed for each procedure that changes something and for each kind of
 * write that a table allows; make then draws new values from the material every time. Each call
 * comes in two forms built from the same values, an SQL statement with its parameters and a REST
 * request, so that either can be sent and both mean the same.
 */
import type { Caller } from '../../server/database/database.ts'
import type { Argument, Column, Offers, Procedure, Table } from './offers.ts'
import { kindOf, type Material, makeValue, takeArguments } from './values.ts'

/** To the REST interface. */
interface Request {
  method: string
  path: string
  query?: Record<string, string>
  body?: object
}

/** One statement as an account sends it. */
export interface Call {
  /** The procedure, or what is done to which table. */
  name: string
  sql: string
  values: unknown[]
  /** Who sends it, where that isn't whoever wants it. */
  caller?: Caller
}

/** The same as a page sends it. */
export interface SentCall extends Call {
  request: Request
}

/**
 * Arguments go by name, so those that were not given are simply left out. One uuid argument p_id
 * of a procedure f becomes "public.f(p_id => $1::uuid)", and the body of the request is { p_id:
 * value }.
 */
export function callProcedure(procedure: Procedure, material: Material, offers: Offers): SentCall {
  const given = takeArguments(procedure, material, offers)
  const typeOf = (name: string) => {
    // The cast holds as long as takeArguments gives only names that the procedure takes.
    const { type, isList } = procedure.takes.find((argument) => argument.name === name) as Argument
    return type + (isList ? '[]' : '')
  }
  return {
    name: procedure.name,
    sql: `select to_jsonb(answer) as answer from public.${procedure.name}(${given.map(
      ([name], at) => `${name} => $${at + 1}::${typeOf(name)}`,
    )}) as answer`,
    values: given.map(([name, value]) => (typeOf(name) === 'jsonb' ? JSON.stringify(value) : value)),
    request: { method: 'POST', path: `rpc/${procedure.name}`, body: Object.fromEntries(given) },
  }
}

/**
 * A jsonb parameter goes as JSON text, while the body of a request keeps the plain value. null
 * stays null, as its JSON text would be stored as a JSON null and not as an SQL one.
 */
const toSent = ({ type }: Column, value: unknown) =>
  type === 'jsonb' && value !== null ? JSON.stringify(value) : value

/** A new row, or one like another with something else in it. */
function insertRow(table: Table, material: Material): SentCall {
  const { chance } = material
  const like = chance.is(40) ? material.row(table.name) : undefined
  // Columns that may not be inserted are left out. Of the others, required ones, clan_id and
  // whatever the model row has filled are always there; the rest come by chance, those that hold
  // ids more often (40 in 100) than plain ones (15).
  const columns = table.columns.filter(
    ({ isInserted, isRequired, kind, name }) =>
      isInserted && (isRequired || name === 'clan_id' || like?.[name] != null || chance.is(kind ? 40 : 15)),
  )
  const names = columns.map(({ name }) => name)
  const changed = columns.filter(({ isUpdated }) => isUpdated).map(({ name }) => `${name} = excluded.${name}`)
  // Without an id there is nothing to conflict on, and without a changeable column "do update set"
  // would be followed by nothing.
  const isUpsert = names.includes('id') && changed.length > 0 && chance.is(40)
  // Plain columns are nearly always copied from the model row and ids only half of the time, so
  // the new row tends to look real but belong elsewhere.
  const values = columns.map((column) =>
    like && chance.is(column.kind ? 50 : 95) ? like[column.name] : makeValue(column, material),
  )
  return {
    name: `insert ${table.name}`,
    sql: names.length
      ? `insert into public.${table.name} (${names}) values (${names.map((_, at) => `$${at + 1}`)})
         ${isUpsert ? `on conflict (id) do update set ${changed}` : ''}`
      : `insert into public.${table.name} default values`,
    values: columns.map((column, at) => toSent(column, values[at])),
    request: {
      method: 'POST',
      path: table.name,
      query: isUpsert ? { on_conflict: 'id' } : {},
      body: Object.fromEntries(names.map((name, at) => [name, values[at]])),
    },
  }
}

/** Rows are named by their own id or by what they belong to. */
function nameRows(table: Table, material: Material, place: number) {
  const ids = table.columns.filter(({ kind }) => kind)
  // Mostly the row's own id. Otherwise any column that holds ids, which can be id again; a table
  // without an id column always ends up here.
  const by = (material.chance.is(70) && ids.find(({ name }) => name === 'id')) || material.chance.of(ids)
  if (!by?.kind) throw new Error(`${table.name}: no column names its rows`)
  const value = material.id(by.kind)
  // The place of the parameter is handed in because an update puts its new values first: with two
  // columns set, the id is $3.
  return { where: `where ${by.name} = $${place}`, value, query: { [by.name]: `eq.${value}` } }
}

function updateRows(table: Table, material: Material): SentCall {
  const writable = table.columns.filter(({ isUpdated }) => isUpdated)
  // some() can draw a column twice, and PostgreSQL refuses two assignments to one column in an
  // update. What is left is one to three columns.
  const columns = [...new Set(material.chance.some(writable, 3))]
  const { where, value, query } = nameRows(table, material, columns.length + 1)
  const values = columns.map((column) => makeValue(column, material))
  return {
    name: `update ${table.name}`,
    sql: `update public.${table.name} set ${columns.map(({ name }, at) => `${name} = $${at + 1}`)} ${where}`,
    values: [...columns.map((column, at) => toSent(column, values[at])), value],
    request: {
      method: 'PATCH',
      path: table.name,
      query,
      body: Object.fromEntries(columns.map(({ name }, at) => [name, values[at]])),
    },
  }
}

function deleteRows(table: Table, material: Material): SentCall {
  const { where, value, query } = nameRows(table, material, 1)
  return {
    name: `delete ${table.name}`,
    sql: `delete from public.${table.name} ${where}`,
    values: [value],
    request: { method: 'DELETE', path: table.name, query },
  }
}

export interface Deed {
  /** What it can be about, by the kinds of ids that it takes. */
  kinds: string[]
  make(material: Material): SentCall
}

/** All ways in which an account can ask for a change. */
export function listDeeds(offers: Offers): Deed[] {
  // Only uuid arguments tell what a procedure can be about; one without them has no kinds but is
  // still a deed.
  const procedures = offers.procedures
    .filter(({ isDeed }) => isDeed)
    .map((procedure) => ({
      kinds: procedure.takes.flatMap((one) => (one.type === 'uuid' ? kindOf(procedure.name, one) : [])),
      make: (material: Material) => callProcedure(procedure, material, offers),
    }))
  // A write that the table doesn't allow is false in this list and drops out in the flatMap below.
  // A table with all three gives three deeds with the same kinds.
  const writes = offers.tables.flatMap((table) =>
    [
      table.columns.some(({ isInserted }) => isInserted) && insertRow,
      table.columns.some(({ isUpdated }) => isUpdated) && updateRows,
      table.isErasable && deleteRows,
    ].flatMap((write) =>
      write
        ? {
            kinds: table.columns.flatMap(({ kind }) => kind ?? []),
            make: (material: Material) => write(table, material),
          }
        : [],
    ),
  )
  return [...procedures, ...writes]
}
