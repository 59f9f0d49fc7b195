import type { Database } from '../../server/database/database.ts'

/** What changes or is counted anew all the time, and what the schema's own files write. */
const PASSING = /^(live_changes|own_changes|app\.(changed_clubs|repairs|cross_rat\w+)|storage\.buckets)$/

/** Ratings are counted from them, and people told by them; in which version's way doesn't matter as long as that stays right. */
const MEANS = ['updated_at', 'rated_since', 'played_since', 'announced_at', 'announced_start']

/**
 * A player whom several clubs have noted may have one record for all of them or one for each. So of people without an account
 * only this is compared: who is called so, and what each club knows of him.
 */
const PEOPLE: Record<string, string> = {
  players: `
    select to_jsonb(players) as row from players where user_id is not null or bot_kind is not null
    union select jsonb_build_object('id', name, 'name', name, 'manual_rank', manual_rank)
      from players where user_id is null and bot_kind is null`,
  clan_members: `select to_jsonb(member) - 'shares_contacts' as row from clan_members as member`,
  club_contacts: `
    select jsonb_build_object('id', concat_ws(' knows ', known.clan_id, player_id), 'email', coalesce(card.email, own.email),
      'phone', coalesce(card.phone, own.phone), 'telegram', coalesce(card.telegram, own.telegram),
      'username', coalesce(card.telegram_username, own.telegram_username)) as row
    from clan_members as member full join club_contacts as card using (clan_id, player_id) as known
      left join players as own on own.id = player_id and shares_contacts`,
}

/** Whoever has several records is one person for visitors. */
const RANKING = 'select name as id, elo_rating, wins, manual_rank from get_leaderboard(p_limit => 1000)'

type Row = Record<string, unknown>
export type Facts = Map<string, Row[]>

const nameIds = (text: string, names: Map<unknown, unknown>) =>
  text.replaceAll(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/g, (id) => String(names.get(id) ?? id))

/** All rows of all tables, with people who have no account by their names in place of their ids. */
export async function readFacts({ run, transaction }: Database): Promise<Facts> {
  const { rows: players } = await run<{ id: string; name: string }>(
    'select id, name from players where user_id is null and bot_kind is null',
  )
  const names = new Map(players.map(({ id, name }) => [id, name]))
  const tellNames = (text: string) => nameIds(text, names).replaceAll('\u200b', '')
  const { rows: tables } = await run<{ name: string }>(`
    select oid::regclass::text as name from pg_class
    where relkind = 'r' and relnamespace::regnamespace::text !~ '^(pg_|information_schema|platform)'`)
  const facts: Facts = new Map()
  const note = (place: string, rows: Row[]) => facts.set(place, JSON.parse(tellNames(JSON.stringify(rows))))
  for (const { name } of tables) {
    if (PASSING.test(name)) continue
    const { rows } = await run<{ row: Row }>(
      PEOPLE[name] ?? `select to_jsonb(stored) as row from ${name} as stored`,
    )
    note(
      name,
      rows.map(({ row }) => row),
    )
  }
  const visitor = { role: 'anon', claims: {} } as const
  note('ranking', (await transaction((ask) => ask<Row>(RANKING), visitor)).rows)
  return facts
}

const columnsOf = (rows: Row[]) => new Set(rows.flatMap(Object.keys))

/** What of the tables and columns that there were before is gone, new or different. */
export function compareFacts(before: Facts, after: Facts): string[] {
  const clubs = new Map(before.get('clans')?.map(({ id, name }) => [id, name]))
  const differences = [...before].flatMap(([table, rows]) => {
    const later = after.get(table)
    if (!later) return `${table} is gone`
    const known = columnsOf(later)
    const columns = [...columnsOf(rows)].filter(
      (column) => !MEANS.includes(column) && (known.has(column) || !later.length),
    )
    const tell = (row: Row) =>
      JSON.stringify(Object.fromEntries(columns.map((column) => [column, row[column]])))
    const keyOf = (row: Row) => String(row.id ?? tell(row))
    const had = new Map(rows.map((row) => [keyOf(row), row]))
    const has = new Map(later.map((row) => [keyOf(row), row]))
    return [...new Set([...had.keys(), ...has.keys()])].flatMap((key) => {
      const [one, other] = [had.get(key), has.get(key)]
      if (!one || !other) return `${table}: ${other ? 'new' : 'gone'} ${tell((one ?? other) as Row)}`
      return columns
        .filter((column) => JSON.stringify(one[column]) !== JSON.stringify(other[column]))
        .map(
          (column) =>
            `${table} ${one.name ?? key}: ${column} ${JSON.stringify([one[column], other[column]])}`,
        )
    })
  })
  return differences.map((difference) => nameIds(difference, clubs))
}
