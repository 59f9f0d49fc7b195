import { type ChildProcess, execFile, type SpawnOptions, spawn } from 'node:child_process'
import { chmod, chown, readdir, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { promisify } from 'node:util'

/** Under which account PostgreSQL's programs run, and what has to stand before them. */
export interface Account {
  before: string[]
  options: { uid?: number; gid?: number }
}

/** An account that exists everywhere and owns nothing. */
const NOBODY = 65_534

const endsWithUs = ['setpriv', '--pdeathsig', 'INT']

/**
 * PostgreSQL refuses to run as root, which containers are. Then it runs as the owner of its folder. That
 * account may be unable to pass the folders above, such as root's home, so it is allowed to where that works.
 */
export async function chooseAccount(folder: string, program: string): Promise<Account> {
  if (process.getuid?.() !== 0) {
    const plain = { before: [], options: {} }
    const tied = { before: endsWithUs, options: {} }
    return process.platform === 'linux' && (await canRun(tied, program)) ? tied : plain
  }
  const { uid, gid } = await findOwner(folder)
  const person = [`--reuid=${uid}`, `--regid=${gid}`, '--clear-groups']
  const passes = ['--securebits=+no_setuid_fixup', '--inh-caps=+dac_override', '--ambient-caps=+dac_override']
  const passing = { before: [...endsWithUs, ...passes, ...person], options: {} }
  if (await canRun(passing, program)) return passing
  await chmod(dirname(folder), 0o711)
  for (const before of [[...endsWithUs, ...person], []]) {
    const account = { before, options: before.length ? {} : { uid, gid } }
    if ((await canRun(account, program)) && (await canRun(account, 'ls', folder))) return account
  }
  throw new Error(
    `PostgreSQL does not run as root, and other accounts cannot reach ${program} and ${folder}. ` +
      'Start Tavrello as an ordinary user, or name a server in DATABASE_URL',
  )
}

async function canRun(account: Account, program: string, ...options: string[]): Promise<boolean> {
  const [command = '', ...rest] = [...account.before, program, ...(options.length ? options : ['--version'])]
  return promisify(execFile)(command, rest, account.options).then(
    () => true,
    () => false,
  )
}

export function runAs(account: Account, program: string, options: string[], how: SpawnOptions): ChildProcess {
  const [command = '', ...rest] = [...account.before, program, ...options]
  return spawn(command, rest, { ...how, ...account.options })
}

/** What root made, or put back from a copy, is handed over. */
async function findOwner(folder: string): Promise<{ uid: number; gid: number }> {
  const { uid, gid } = await stat(folder)
  if (uid) return { uid, gid }
  const entries = await readdir(folder, { recursive: true })
  await Promise.all(
    [folder, ...entries.map((entry) => join(folder, entry))].map((path) => chown(path, NOBODY, NOBODY)),
  )
  return { uid: NOBODY, gid: NOBODY }
}
