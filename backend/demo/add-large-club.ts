import { join } from 'node:path'
import { hashPassword } from '../server/auth/passwords.ts'
import { holdDataFolder } from '../server/data-folder.ts'
import type { Run } from '../server/database/database.ts'
import { openEmbedded } from '../server/database/embedded-database.ts'
import { openServer } from '../server/database/server-database.ts'
import { readSettings } from '../server/settings.ts'
import { addCity } from './city.ts'
import { addLargeClub } from './large-club.ts'
import { LARGE_CLUB_OWNER } from './people.ts'

/**
 * Adds a club with two years behind it to a data folder that no server is using, and an account that owns it:
 *
 *     DATA_DIR=… node --import tsx backend/demo/add-large-club.ts
 *
 * With `city` behind it, a hundred clubs with three years behind them, the demo's among them.
 */
const { dataDir, databaseUrl, demoPassword } = readSettings()

async function addClub(run: Run) {
  const { rows } = await run<{ id: string }>(
    `with account as (
       insert into auth.users (email, encrypted_password, email_confirmed_at) values ($1, $2, now()) returning id)
     insert into players (name, email, user_id) select 'Хозяин зала', $1, id from account returning id`,
    [LARGE_CLUB_OWNER, await hashPassword(demoPassword)],
  )
  await addLargeClub(run, String(rows[0]?.id))
  console.log(`Owned by ${LARGE_CLUB_OWNER} with the password ${demoPassword}`)
}

const release = await holdDataFolder(dataDir, 'adding a club')
const database = await (databaseUrl ? openServer(databaseUrl) : openEmbedded(join(dataDir, 'postgres')))
try {
  await database.install((run) => (process.argv.includes('city') ? addCity(run) : addClub(run)))
  await database.script('vacuum (analyze)')
} finally {
  await database.close()
  await release()
}
