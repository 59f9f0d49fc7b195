import { demoAccounts, LARGE_CLUB_OWNER, playerId } from '../demo/people.ts'
import { type Account, changeAccount } from '../server/auth/accounts.ts'
import { isPassword } from '../server/auth/passwords.ts'
import { endProofs } from '../server/auth/proofs.ts'
import { endSessions } from '../server/auth/sessions.ts'
import type { Database, Run } from '../server/database/database.ts'
import { PUBLISHED_PASSWORD, type Settings } from '../server/settings.ts'

/** By their players, too: whoever took one over may have given it his own address. */
async function findDemoAccounts(run: Run) {
  const { rows } = await run<Pick<Account, 'id' | 'email' | 'encrypted_password'>>(
    `select id, email, encrypted_password from auth.users
     where email = any($1) or id in (select user_id from players where id = any($2::uuid[]))`,
    [
      [...demoAccounts.map(({ email }) => email), LARGE_CLUB_OWNER],
      demoAccounts.map(({ name }) => playerId(name)),
    ],
  )
  return rows
}

/** One start without `DEMO=off` is enough to make them, and everybody knows their password. */
async function lockDemoAccounts(database: Database) {
  const locked: string[] = []
  for (const { id, email, encrypted_password: stored } of await findDemoAccounts(database.run)) {
    if (!(await isPassword(PUBLISHED_PASSWORD, stored))) continue
    await database.transaction(async (run) => {
      await changeAccount(run, id, { passwordHash: '' })
      await endSessions(run, id, 'global')
      await endProofs(run, id)
    })
    locked.push(email ?? id)
  }
  if (locked.length)
    console.warn(
      `DEMO=off: accounts of the demo still had its published password and are locked now: ${locked.join(', ')}. ` +
        'Its clubs, contacts and free diamonds are still there: SERVER.md says how to begin without them',
    )
}

/** The accounts keep the password that they were made with, whatever the settings say by now. */
async function describePassword({ run }: Database, password: string): Promise<string | null> {
  const { rows } = await run<{ encrypted_password: string }>(
    'select encrypted_password from auth.users where email = $1',
    [demoAccounts[0]?.email],
  )
  if (!rows[0]) return null
  if (!rows[0].encrypted_password) return 'locked since a start with DEMO=off; `npm run reset` makes new ones'
  return (await isPassword(password, rows[0].encrypted_password))
    ? `all with the password ${password}`
    : 'with the password that was set at their first start'
}

/** What there is to say about the demo accounts' password; null where nobody is to use them. */
export async function tendDemoAccounts(database: Database, { demo, demoPassword }: Settings) {
  if (demo) return describePassword(database, demoPassword)
  await lockDemoAccounts(database)
  return null
}
