import { join } from 'node:path'
import { hashPassword } from '../server/auth/passwords.ts'
import { holdDataFolder } from '../server/data-folder.ts'
import { openEmbedded } from '../server/database/embedded-database.ts'
import { openServer } from '../server/database/server-database.ts'
import { readSettings } from '../server/settings.ts'
import { addLargeClub } from './large-club.ts'

/**
 * Adds a club with two years behind it to a data folder that no server is using, and an account that owns it:
 *
 *     DATA_DIR=… node --import tsx backend/demo/add-large-club.ts
 */
const EMAIL = 'large@tavrello.local'

const { dataDir, databaseUrl, demoPassword } = readSettings()
const release = await holdDataFolder(dataDir, 'adding a club')
const database = await (databaseUrl ? openServer(databaseUrl) : openEmbedded(join(dataDir, 'postgres')))
try {
  const password = await hashPassword(demoPassword)
  await database.install(async (run) => {
    const { rows } = await run<{ id: string }>(
      `with account as (
         insert into auth.users (email, encrypted_password, email_confirmed_at) values ($1, $2, now()) returning id)
       insert into players (name, email, user_id) select 'Хозяин зала', $1, id from account returning id`,
      [EMAIL, password],
    )
    await addLargeClub(run, String(rows[0]?.id))
  })
  await database.script('analyze')
  console.log(`Owned by ${EMAIL} with the password ${demoPassword}`)
} finally {
  await database.close()
  await release()
}
