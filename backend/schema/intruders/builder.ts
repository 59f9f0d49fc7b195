import { accounts, type TestDatabase } from '../../server/testing-database.ts'

export interface Person {
  account: string
  player: string
}

export type Builder = ReturnType<typeof createBuilder>

/** What a world for intruders is built with. */
export function createBuilder({ run, as, insert, transaction }: TestDatabase) {
  const add = (table: string, row: object) => {
    const columns = Object.keys(row)
    const values = columns.map((_, at) => `$${at + 1}`)
    return insert(`insert into ${table} (${columns}) values (${values})`, Object.values(row))
  }
  return {
    run,
    as,
    transaction,
    /** Gives the id of the new row. */
    add,
    /** As the product's own functions do it. */
    serve: (sql: string, ...values: unknown[]) =>
      transaction((call) => call(sql, values), { role: 'service_role', claims: {} }),
    /** As the head of the club. */
    direct: (sql: string, ...values: unknown[]) => as<{ id: string }>(accounts.owner, sql, values),
    async signUp(name: string, email: string): Promise<Person> {
      const account = await add('auth.users', { email, email_confirmed_at: 'now' })
      const made = `select player ->> 'id' as id from create_player_safe($1)`
      const [player] = await as<{ id: string }>(account, made, [name])
      return { account, player: String(player?.id) }
    },
  }
}
