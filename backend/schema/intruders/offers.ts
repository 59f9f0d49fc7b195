/*
 * Asks the Postgres catalogue which functions and tables of the public schema the role
 * authenticated has privileges on. Each query builds its nested lists as JSON inside the database,
 * under keys spelt like the fields of the interfaces, so rows are used as they come, without
 * mapping. A field renamed in an interface must be renamed in the SQL as well.
 */
import type { Run } from '../../server/database/database.ts'

/** What the database offers to accounts, read from its own catalogue, so that nothing new is forgotten. */
export interface Offers {
  procedures: Procedure[]
  tables: Table[]
}

/**
 * Overloads share a name but are separate rows of pg_proc, so one name can occur more than once.
 */
export interface Procedure {
  name: string
  /** It can change something. */
  isDeed: boolean
  takes: Argument[]
}

export interface Argument {
  name: string
  /** Of an array, what it holds. */
  type: string
  isList: boolean
  /**
   * Defaults belong to the last arguments: with five arguments of which two have defaults, places
   * 4 and 5 are optional.
   */
  isOptional: boolean
}

export interface Table {
  name: string
  columns: Column[]
  /** Whether rows may be deleted. */
  isErasable: boolean
}

export interface Column {
  name: string
  type: string
  /** Of an id, the table whose rows it names. */
  kind: string | null
  /** The words that it may hold, where there are only some. */
  words: string[] | null
  /**
   * True for a column that is not null and has no default, so an insert has to give it.
   */
  isRequired: boolean
  /**
   * This and the next two tell of column privileges, which a grant on the whole table also gives;
   * row policies are not looked at.
   */
  isRead: boolean
  isInserted: boolean
  isUpdated: boolean
}

/**
 * Only functions declared volatile count as deeds, whatever their bodies do. The coalesce gives a
 * function without arguments an empty list instead of null.
 */
const PROCEDURES = `
  select proname as name, provolatile = 'v' as "isDeed", (
    select coalesce(jsonb_agg(jsonb_build_object(
        'name', proargnames[place], 'type', coalesce(held.typname, kind.typname), 'isList', held.oid is not null,
        'isOptional', place > pronargs - pronargdefaults) order by place), '[]')
    from unnest(proargtypes) with ordinality as arguments (type, place)
      join pg_type as kind on kind.oid = type
      left join pg_type as held on held.oid = kind.typelem and kind.typcategory = 'A') as takes
  from pg_proc where pronamespace = 'public'::regnamespace and has_function_privilege('authenticated', oid, 'execute')
  order by proname`

/**
 * Only constraints on a single column are used. Words are cut from the printed check: 'new'::text
 * and 'done'::text give new and done, while words with capitals or spaces are passed over. The
 * names in kind come from regclass, which leaves out the schema only if the search path covers it,
 * so public has to be on the path and auth must not be.
 */
const TABLES = `
  with refers as (
    select conrelid, conkey[1] as attnum, confrelid::regclass::text as kind from pg_constraint
    where contype = 'f' and cardinality(conkey) = 1
  ), limited as (
    select conrelid, conkey[1] as attnum, array_agg(word[1]) as words
    from pg_constraint cross join lateral regexp_matches(pg_get_constraintdef(oid), '''([a-z_0-9-]+)''::text', 'g') as word
    where contype = 'c' and cardinality(conkey) = 1 group by 1, 2
  )
  select relname as name, has_table_privilege('authenticated', pg_class.oid, 'delete') as "isErasable",
    jsonb_agg(jsonb_build_object(
      'name', attname, 'type', typname, 'words', words,
      'kind', case when typname <> 'uuid' then null when attname = 'id' then relname::text
        else replace(kind, 'auth.users', 'accounts') end,
      'isRequired', attnotnull and not atthasdef,
      'isRead', has_column_privilege('authenticated', attrelid, pg_attribute.attnum, 'select'),
      'isInserted', has_column_privilege('authenticated', attrelid, pg_attribute.attnum, 'insert'),
      'isUpdated', has_column_privilege('authenticated', attrelid, pg_attribute.attnum, 'update')) order by pg_attribute.attnum)
      as columns
  from pg_class join pg_attribute on attrelid = pg_class.oid join pg_type on pg_type.oid = atttypid
    left join refers on refers.conrelid = attrelid and refers.attnum = pg_attribute.attnum
    left join limited on limited.conrelid = attrelid and limited.attnum = pg_attribute.attnum
  where relnamespace = 'public'::regnamespace and relkind = 'r' and pg_attribute.attnum > 0 and not attisdropped
  group by pg_class.oid, relname order by relname`

export async function readOffers(run: Run): Promise<Offers> {
  const [procedures, tables] = [await run<Procedure>(PROCEDURES), await run<Table>(TABLES)]
  return { procedures: procedures.rows, tables: tables.rows }
}
