/*
 * Runs the SQL statements given as arguments, in their order, on a test database filled from the
 * released schema, and prints each one's rows. The argument UPGRADE calls prepareDatabase at that
 * point instead.
 */
import { gunzipSync } from 'node:zlib'
import { readFile } from 'node:fs/promises'
import { startTestServer, SERVER_VARIABLE, openCopy } from './backend/server/testing-database.ts'
const server = await startTestServer()
process.env[SERVER_VARIABLE] = server.address
const db = await openCopy('template0')
await db.script(gunzipSync(await readFile('backend/schema/released.sql.gz')).toString())
const sql = process.argv.slice(2)
for (const s of sql) { if (s === 'UPGRADE') { await (await import('./backend/server/database/prepare.ts')).prepareDatabase(db); continue } console.log(s.slice(0,80)); for (const r of (await db.run(s)).rows) console.log('  ', JSON.stringify(r)) }
await db.close(); await server.stop()
