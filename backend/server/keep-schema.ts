import { writeFile } from 'node:fs/promises'
import { gzipSync } from 'node:zlib'
import { readSqlFiles } from './database/prepare.ts'

/** Keeps the schema as it is now, as one script: `backend/schema/core/upgrade.test.ts` begins with it. */

const parts = (await readSqlFiles()).map(({ name, sql }) => `-- ${name}\n${sql}`)
const script = ['begin;', 'create schema platform;', ...parts, 'commit;'].join('\n')
await writeFile(new URL('../schema/released.sql.gz', import.meta.url), gzipSync(script, { level: 9 }))
