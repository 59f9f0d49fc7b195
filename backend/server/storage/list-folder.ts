import type { Run } from '../database/database.ts'

const sortable = new Set(['name', 'created_at', 'updated_at', 'last_accessed_at'])

/** One level of a bucket: its files, and its folders as entries that have only a name. */
export async function listFolder(run: Run, bucketId: string, options: Record<string, unknown>) {
  const prefix = String(options.prefix ?? '').replace(/^\/+|(?<!\/)\/+$/g, '')
  const { column, order } = (options.sortBy ?? {}) as { column?: string; order?: string }
  const sortColumn = column && sortable.has(column) ? column : 'name'
  const { rows } = await run(
    `with below as (
       select *, substr(name, length($2) + 1) as rest from storage.objects
       where bucket_id = $1 and starts_with(name, $2)
     ), entries as (
       select rest as name, id, created_at, updated_at, last_accessed_at, metadata
         from below where position('/' in rest) = 0
       union all
       select distinct split_part(rest, '/', 1), null::uuid, null::timestamptz, null::timestamptz,
         null::timestamptz, null::jsonb
         from below where position('/' in rest) > 0
     )
     select * from entries where starts_with(lower(name), lower($3))
     order by ${sortColumn} ${order === 'desc' ? 'desc' : 'asc'} nulls first, name limit $4 offset $5`,
    [
      bucketId,
      prefix ? `${prefix}/` : '',
      String(options.search ?? ''),
      Math.min(1000, Number(options.limit) || 100),
      Number(options.offset) || 0,
    ],
  )
  return rows
}
