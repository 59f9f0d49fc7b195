import { createHash, randomBytes, randomUUID } from 'node:crypto'
import { mkdir, open, readFile, realpath, rename, rm, writeFile } from 'node:fs/promises'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Two processes writing to one data folder would destroy it. The holder listens on a local socket named
 * after the folder: the system lets only one do so, and frees the name when that process is gone.
 */
export async function holdDataFolder(folder: string, address: string): Promise<() => Promise<void>> {
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const name = `tavrello-${createHash('sha256')
    .update(await realpath(folder))
    .digest('hex')
    .slice(0, 20)}`
  const socket = socketPaths[process.platform]?.(name) ?? join(tmpdir(), `${name}.sock`)
  const server = createServer((asking) =>
    asking.on('error', () => {}).end(`process ${process.pid}, ${address}`),
  )
  const listen = () =>
    new Promise<void>((ready, failed) => {
      server.once('error', failed)
      server.listen(socket, ready)
    })
  try {
    await listen()
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
    const holder = await askHolder(socket)
    if (holder !== null) throw new Error(`The data folder ${folder} is in use by another start (${holder})`)
    // Only where sockets are files does the name of a dead process stay behind.
    await rm(socket, { force: true })
    await listen()
  }
  server.unref()
  return () => new Promise((done) => server.close(() => done()))
}

const socketPaths: Partial<Record<NodeJS.Platform, (name: string) => string>> = {
  linux: (name) => `\0${name}`,
  win32: (name) => `\\\\.\\pipe\\${name}`,
}

/** What the holder says about himself; null when nobody is there. */
function askHolder(socket: string): Promise<string | null> {
  return new Promise((done) => {
    let said = ''
    const asking = connect(socket)
    // A busy holder may take a while, but he is there.
    asking.setTimeout(2000, () => done('busy'))
    asking.on('data', (chunk) => {
      said += chunk
    })
    asking.on('end', () => done(said))
    asking.on('error', () => done(null))
  })
}

/** The secret that signs access tokens: made at the first start, readable by this account alone. */
export async function readSecret(folder: string): Promise<string> {
  const file = join(folder, 'secret')
  const known = await readFile(file, 'utf8').catch(() => '')
  if (known) return known
  const secret = randomBytes(48).toString('base64url')
  const unfinished = `${file}-${randomUUID()}`
  await writeLasting(unfinished, secret)
  await rename(unfinished, file)
  return secret
}

/** Writes a new file for this account alone, and answers when it is on the disk. */
export async function writeLasting(path: string, content: string | AsyncIterable<Buffer>) {
  const file = await open(path, 'wx', 0o600)
  try {
    await writeFile(file, content)
    await file.sync()
  } finally {
    await file.close()
  }
}

/** Makes sure that the names in a folder are on the disk, and not only the contents of its files. */
export async function syncFolder(folder: string) {
  // Windows neither needs this nor lets one do it.
  if (process.platform === 'win32') return
  const opened = await open(folder)
  await opened.sync().finally(() => opened.close())
}
