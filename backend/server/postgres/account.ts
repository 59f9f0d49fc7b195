import { type ChildProcess, execFile, type SpawnOptions, spawn } from 'node:child_process'
import { chmod, chown, readdir, stat } from 'node:fs/promises'
import { userInfo } from 'node:os'
import { dirname, join } from 'node:path'
import { promisify } from 'node:util'

/** Under which account PostgreSQL's programs run, and what has to stand before them. */
export interface Account {
  before: string[]
  options: { uid?: number; gid?: number }
}

/** An account that exists everywhere and owns nothing. */
const NOBODY = 65_534

const plain: Account = { before: [], options: {} }
const tied: Account = { before: ['setpriv', '--pdeathsig', 'INT'], options: {} }

/** To PostgreSQL this looks like another account, though it is the same. */
const disguised: Account = {
  before: ['unshare', '--user', `--map-user=${NOBODY}`, `--map-group=${NOBODY}`, ...tied.before],
  options: {},
}

/** As somebody else, who is let through all folders: he could not pass root's home, for example. */
const changed = (uid: number, gid: number): Account => ({
  before: [
    ...tied.before,
    ...['--securebits=+no_setuid_fixup', '--inh-caps=+dac_override', '--ambient-caps=+dac_override'],
    ...[`--reuid=${uid}`, `--regid=${gid}`, '--clear-groups'],
  ],
  options: {},
})

export async function chooseAccount(folder: string, program: string): Promise<Account> {
  if (process.platform === 'win32') return plain
  if (process.getuid?.() === 0) return chooseForRoot(folder, program)
  // PostgreSQL wants its account to have a name, which one that a container was given may lack.
  if (!hasName() && (await canRun(disguised, program))) return disguised
  return (await canRun(tied, program)) ? tied : plain
}

/** PostgreSQL refuses to run as root, which containers are. Then it runs as the owner of its folder. */
async function chooseForRoot(folder: string, program: string): Promise<Account> {
  const owner = await stat(folder)
  const [uid, gid] = owner.uid ? [owner.uid, owner.gid] : [NOBODY, NOBODY]
  if (await canRun(changed(uid, gid), program)) {
    if (!owner.uid) await handOver(folder)
    return changed(uid, gid)
  }
  // Some containers have no account but root.
  if (!owner.uid && (await canRun(disguised, program))) return disguised

  const other = { before: [], options: { uid, gid } }
  if (await canRun(other, program)) {
    if (!owner.uid) await handOver(folder)
    await chmod(dirname(folder), 0o711)
    if (await canRun(other, 'ls', folder)) return other
  }
  throw new Error(
    `PostgreSQL does not run as root, and no other account can reach ${program} and ${folder}. ` +
      'Start Tavrello as an ordinary user, or name a server in DATABASE_URL',
  )
}

function hasName(): boolean {
  try {
    return Boolean(userInfo())
  } catch {
    return false
  }
}

const canRun = async (account: Account, program: string, options = '--version') =>
  (await tryAs(account, program, options)) === 0

/** The exit code; none where there is no such program. */
export async function tryAs(account: Account, ...words: string[]): Promise<number | undefined> {
  const [command = '', ...rest] = [...account.before, ...words]
  try {
    await promisify(execFile)(command, rest, account.options)
    return 0
  } catch (error) {
    const { code } = error as { code?: unknown }
    return typeof code === 'number' ? code : undefined
  }
}

/** The C library gives memory back as soon as a large piece of it is free, not only when much of it is. */
const frugal = { MALLOC_TRIM_THRESHOLD_: '131072', MALLOC_MMAP_THRESHOLD_: '131072' }

export function runAs(account: Account, program: string, options: string[], how: SpawnOptions): ChildProcess {
  const [command = '', ...rest] = [...account.before, program, ...options]
  return spawn(command, rest, { env: { ...process.env, ...frugal }, ...how, ...account.options })
}

/** What root made, or put back from a copy. */
async function handOver(folder: string) {
  const entries = await readdir(folder, { recursive: true })
  const paths = [folder, ...entries.map((entry) => join(folder, entry))]
  await Promise.all(paths.map((path) => chown(path, NOBODY, NOBODY)))
}
