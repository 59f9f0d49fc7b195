import type { Run } from '../database/database.ts'

export interface Column {
  name: string
  type: string
  /** The expression that fills it when a row brings no value. */
  standard: string | null
}

export interface Relation {
  name: string
  columns: Map<string, Column>
  /** Functions of a row, which are read like columns. */
  computed: string[]
  /** Columns of the primary key. */
  key: string[]
  /** Roles to whose holders all of its rows are the same. */
  openTo: string[]
}

/** A foreign key, also as views show it that pass on the columns of both its ends. */
export interface Link {
  name: string
  from: string
  fromColumns: string[]
  to: string
  toColumns: string[]
  /** At most one row points to the same target. */
  unique: boolean
}

export interface Routine {
  name: string
  arguments: { name: string; type: string; required: boolean }[]
  /** Whether it gives any number of rows. */
  many: boolean
  result: 'nothing' | 'value' | 'row'
  /** Whether it changes nothing. */
  reads: boolean
  /** The table whose rows it gives, so that other tables can be embedded. */
  table: string | null
  columns: string[]
}

/** What the REST interface offers: everything in the schema `public`, and nothing else. */
export interface Catalogue {
  relations: Map<string, Relation>
  links: Link[]
  routines: Map<string, Routine[]>
}

const RELATIONS = `
  select c.relname as name,
    (select json_agg(json_build_object('name', a.attname, 'type', format_type(a.atttypid, a.atttypmod),
        'standard', case when a.attgenerated = '' then pg_get_expr(d.adbin, d.adrelid) end) order by a.attnum)
      from pg_attribute a left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
      where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns,
    (select coalesce(json_agg(p.proname), '[]') from pg_proc p
      where p.pronamespace = c.relnamespace and p.pronargs = 1 and p.proargtypes[0] = c.reltype and not p.proretset) as computed,
    (select json_agg(a.attname order by a.attnum) from pg_index i
      join pg_attribute a on a.attrelid = i.indrelid and a.attnum = any(i.indkey)
      where i.indrelid = c.oid and i.indisprimary) as key,
    case when c.relkind = 'r' then (select json_agg(role) from unnest(array['anon', 'authenticated']) role
      where platform.row_rule(c.oid, role, 'r') = 'true') end as "openTo"
  from pg_class c
  where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p', 'v', 'm', 'f')`

const LINKS = `
  select c.conname as name, f.relname as "from", t.relname as "to",
    (select json_agg(a.attname order by k.at) from unnest(c.conkey) with ordinality k (number, at)
      join pg_attribute a on a.attrelid = c.conrelid and a.attnum = k.number) as "fromColumns",
    (select json_agg(a.attname order by k.at) from unnest(c.confkey) with ordinality k (number, at)
      join pg_attribute a on a.attrelid = c.confrelid and a.attnum = k.number) as "toColumns",
    exists (select from pg_index i where i.indrelid = c.conrelid and i.indisunique and i.indpred is null
      and i.indkey::int2[] @> c.conkey and i.indkey::int2[] <@ c.conkey) as "unique"
  from pg_constraint c join pg_class f on f.oid = c.conrelid join pg_class t on t.oid = c.confrelid
  where c.contype = 'f' and f.relnamespace = 'public'::regnamespace and t.relnamespace = 'public'::regnamespace`

/**
 * Which column of which table a view's column passes on. The database keeps it in the view's parsed
 * form; the view's own list of columns stands behind those of its subqueries, so the last match counts.
 */
const VIEW_COLUMNS = `
  select distinct on (v.oid, a.attnum) v.relname as view, a.attname as "viewColumn",
    s.relname as "table", o.attname as "tableColumn"
  from pg_class v join pg_rewrite r on r.ev_class = v.oid
  cross join lateral regexp_matches(r.ev_action::text,
    ':resno (\\d+) :resname (\\S+) :ressortgroupref \\d+ :resorigtbl (\\d+) :resorigcol (\\d+)', 'g')
    with ordinality m (parts, at)
  join pg_attribute a on a.attrelid = v.oid and a.attnum = m.parts[1]::int and a.attname = m.parts[2]
  join pg_class s on s.oid = m.parts[3]::oid
  join pg_attribute o on o.attrelid = s.oid and o.attnum = m.parts[4]::int
  where v.relkind in ('v', 'm') and v.relnamespace = 'public'::regnamespace
  order by v.oid, a.attnum, m.at desc`

const ROUTINES = `
  select p.proname as name, p.proretset as many, p.provolatile <> 'v' as reads,
    case when p.prorettype = 'void'::regtype then 'nothing'
      when t.typtype = 'c' or p.proargmodes && '{o,b,t}' then 'row' else 'value' end as result,
    c.relname as "table",
    (select coalesce(json_agg(json_build_object('name', coalesce(a.name, ''), 'type', format_type(a.type, null),
        'required', a.at <= p.pronargs - p.pronargdefaults) order by a.at), '[]')
      from (select row_number() over (order by n.at) as at, n.type, p.proargnames[n.at] as name
        from unnest(coalesce(p.proallargtypes, p.proargtypes::oid[])) with ordinality n (type, at)
        where coalesce(p.proargmodes[n.at], 'i') in ('i', 'b', 'v')) a) as arguments,
    (select coalesce(json_agg(p.proargnames[m.at]), '[]')
      from unnest(p.proargmodes) with ordinality m (mode, at) where m.mode in ('o', 'b', 't')) as columns
  from pg_proc p join pg_type t on t.oid = p.prorettype
  left join pg_class c on c.oid = t.typrelid and c.relkind <> 'c'
  where p.pronamespace = 'public'::regnamespace and p.prokind = 'f'
    and p.prorettype not in ('trigger'::regtype, 'event_trigger'::regtype)`

interface ViewColumn {
  view: string
  viewColumn: string
  table: string
  tableColumn: string
}

export async function readCatalogue(run: Run): Promise<Catalogue> {
  const relations = await run<{
    name: string
    columns: Column[] | null
    computed: string[]
    key: string[] | null
    openTo: string[] | null
  }>(RELATIONS)
  const links = await run<Link>(LINKS)
  const viewColumns = await run<ViewColumn>(VIEW_COLUMNS)
  const routines = await run<Routine>(ROUTINES)
  const byName = new Map<string, Routine[]>()
  for (const routine of routines.rows) {
    byName.set(routine.name, [...(byName.get(routine.name) ?? []), routine])
  }
  return {
    relations: new Map(
      relations.rows.map(({ name, columns, computed, key, openTo }) => [
        name,
        {
          name,
          columns: new Map((columns ?? []).map((column) => [column.name, column])),
          computed,
          key: key ?? [],
          openTo: openTo ?? [],
        },
      ]),
    ),
    links: linksOfViews(links.rows, viewColumns.rows),
    routines: byName,
  }
}

/** Adds each link as it looks from the views that pass on its columns, also from views of views. */
function linksOfViews(links: Link[], viewColumns: ViewColumn[]): Link[] {
  interface End {
    name: string
    columns: string[]
  }
  const views = [...new Set(viewColumns.map((column) => column.view))]
  const shownAs = (end: End): End[] => [
    end,
    ...views.flatMap((view) => {
      const columns = end.columns.map(
        (name) =>
          viewColumns.find(
            (column) => column.view === view && column.table === end.name && column.tableColumn === name,
          )?.viewColumn,
      )
      return columns.every((name) => name !== undefined) ? shownAs({ name: view, columns }) : []
    }),
  ]
  return links.flatMap((link) =>
    shownAs({ name: link.from, columns: link.fromColumns }).flatMap((from) =>
      shownAs({ name: link.to, columns: link.toColumns }).map((to) => ({
        ...link,
        from: from.name,
        fromColumns: from.columns,
        to: to.name,
        toColumns: to.columns,
      })),
    ),
  )
}
