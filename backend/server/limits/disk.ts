import { statfs } from 'node:fs/promises'
import type { Caller, Database } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'

const MB = 1024 ** 2
const GB = 1024 * MB
const LOOK_EVERY_MS = 5000

const FULL = 'На сервере почти не осталось места. Попробуйте позже'
/** Pages take 503 for a server that is away, and would send it again and again. */
const refusal = new Refusal(507, {
  code: 'PT507',
  error_code: 'disk_full',
  error: 'disk_full',
  message: FULL,
  msg: FULL,
  details: null,
  hint: null,
})

/**
 * The last gigabyte of the disk is kept for those who need it most: a disk that is full stops every tournament. First files,
 * new accounts and guests are refused, for whom nobody is named or who is one, then those whom no club knows, then players;
 * what the staff of clubs press goes on until the end.
 */
export function watchDisk(folder: string, database: Pick<Database, 'run'>) {
  /** Of what is kept; from 1 on there is enough for everybody. */
  let left = 1
  let lookedAt = Number.NEGATIVE_INFINITY
  async function look() {
    if (performance.now() - lookedAt < LOOK_EVERY_MS) return
    lookedAt = performance.now()
    const { bavail, blocks, bsize } = await statfs(folder)
    const wasEnough = left >= 1
    left = bavail / Math.min(GB / bsize, blocks / 10)
    // What it notes of each change then needs no more room than it has: without any, the database ends.
    if (left < 1) database.run('checkpoint').catch(() => {})
    if (left < 1 && wasEnough)
      console.warn(
        `The disk with ${folder} is nearly full: ${Math.round((bavail * bsize) / MB)} MB are left. Files, new accounts and what strangers write are refused until there is room`,
      )
  }

  async function findPart({ role, claims }: Caller): Promise<number> {
    if (role === 'service_role') return 0
    if (role === 'anon' || claims.is_anonymous) return 1
    const { rows } = await database.run<{ part: number }>('select app.disk_kept_from($1) as part', [
      claims.sub,
    ])
    return Number(rows[0]?.part)
  }

  return async (caller?: Caller): Promise<void> => {
    await look()
    if (left < 1 && left < (caller ? await findPart(caller) : 1)) throw refusal
  }
}
