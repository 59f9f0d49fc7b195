import { writeFile } from 'node:fs/promises'
import { gzipSync } from 'node:zlib'
import { readSqlFiles } from './prepare.ts'

/** Keeps the schema as it is now, as one script: `backend/schema/upgrade.test.ts` begins with it. */

const files = await readSqlFiles()
const parts = files.map(({ name, sql }) => `-- ${name}\nbegin;\n${sql}\ncommit;\n`)
const script = ['create schema platform;\n', ...parts].join('\n')
await writeFile(new URL('../schema/released.sql.gz', import.meta.url), gzipSync(script, { level: 9 }))
