/*
 * Fills a database with the whole demo in one go. Accounts come first, because players and
 * messages need the ids that the database gives them. `tablesOf` then collects the rows for each
 * table, `insertRows` writes them table by table, and `addUp` finally derives ratings and totals
 * from the results. The order matters throughout, since rows refer to others that have to be there
 * already.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { makeAdministrator } from '../server/administrator.ts'
import { hashPassword } from '../server/auth/passwords.ts'
import type { Database, Run } from '../server/database/database.ts'
import type { Settings } from '../server/settings.ts'
import { banRows } from './bans.ts'
import { botRows } from './bots.ts'
import { clubContentRows, clubSeoRows, legalRows } from './club-pages.ts'
import {
  channelRows,
  clubId,
  clubRows,
  clubs,
  importedRatings,
  invitationRows,
  memberRows,
  staffRows,
} from './clubs.ts'
import { handRows } from './hands.ts'
import { messageRows } from './messages.ts'
import { onlineRows } from './online.ts'
import { accountRows, type ClubName, demoAccounts, playerId, playerRows } from './people.ts'
import { insertRows, type TableName } from './rows.ts'
import { galleryRows, settingRows, siteContentRows, siteSeoRows } from './site-pages.ts'
import { structureRows, templateRows } from './structures.ts'
import { tournamentRows } from './tournaments.ts'
import { creditRows } from './wallets.ts'

export { demoAccounts } from './people.ts'

/**
 * Takes the password already hashed. The result leads from a person's name to the account's id, so
 * names must be unique among the accounts: of two equal ones only the last would be found.
 */
async function addAccounts(run: Run, password: string): Promise<Map<string, string>> {
  const { rows } = await run<{ id: string; name: string }>(
    `insert into auth.users (
       email, phone, encrypted_password, email_confirmed_at, phone_confirmed_at, raw_user_meta_data)
     select email, phone, case when phone is null then $2 else '' end, now(), case when phone is not null then now() end,
       jsonb_build_object('full_name', name)
     from jsonb_to_recordset($1) as account (email text, phone text, name text)
     returning id, raw_user_meta_data ->> 'full_name' as name`,
    [JSON.stringify(accountRows), password],
  )
  // The first of the demo accounts becomes the administrator, so their order carries meaning. It
  // comes after the insert, when an account with that email exists.
  await makeAdministrator(run, String(demoAccounts[0]?.email))
  return new Map(rows.map(({ id, name }) => [name, id]))
}

/** In the order in which they refer to one another. */
const tablesOf = (
  now: Date,
  accounts: Map<string, string>,
): { [Name in TableName]?: TablesInsert<Name>[] } => ({
  clans: clubRows(now),
  players: [...playerRows(now, accounts), ...botRows],
  clan_members: memberRows(now),
  club_staff: staffRows(),
  clan_secrets: channelRows(),
  clan_invitations: invitationRows(),
  club_content: clubContentRows(now),
  clan_legal_documents: legalRows(),
  clan_seo: clubSeoRows(),
  blind_structure_templates: structureRows(),
  tournament_templates: templateRows(),
  ...tournamentRows(now),
  club_ratings: importedRatings,
  ...onlineRows(now),
  ...handRows(now),
  player_balances: creditRows(),
  poker_bans: banRows(now),
  ...messageRows(now, accounts.get('Дина Раевская') as string),
  cms_content: siteContentRows(now),
  cms_seo: siteSeoRows,
  cms_gallery: galleryRows,
  cms_settings: settingRows,
})

/** Ratings and totals follow from the results, as they do after every tournament. */
async function addUp(run: Run) {
  await run('select app.recount_players(array(select id from players))')
  await run('select app.recount_hands()')
  // Clubs are written before players, so the head of a club can be entered only now that the
  // player's row exists.
  for (const [name, { head }] of Object.entries(clubs)) {
    const club = clubId(name as ClubName)
    await run('update clans set don_player_id = $2 where id = $1', [club, playerId(head)])
    // Hands over only those with a result in this club; somebody who has nothing but an imported
    // rating there is not in the list.
    await run(
      'select app.recount_club_players($1, array(select distinct player_id from game_results where clan_id = $1))',
      [club],
    )
  }
}

/** Fills an empty database. All in one transaction: a start that was cut off leaves it empty, and so is repeated. */
export async function seedDemo(database: Database, settings: Settings) {
  // Done before the transaction, which needn't stay open while the password is hashed.
  const password = await hashPassword(settings.demoPassword)
  // Each statement has to go through this `run`; one sent to `database` directly would be outside
  // the transaction.
  await database.install(async (run) => {
    const accounts = await addAccounts(run, password)
    // `Object.entries` keeps the order in which `tablesOf` lists its tables. `new Date()` is taken
    // once, so that all rows agree on what is past and what is to come.
    for (const [table, rows] of Object.entries(tablesOf(new Date(), accounts))) {
      await insertRows(run, table as TableName, rows)
    }
    // Must come last, as it reads the results, hands and players inserted above.
    await addUp(run)
  })
}
