import { randomUUID } from 'node:crypto'
import { type FileHandle, mkdir, open, readdir, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { syncFolder, writeLasting } from '../data-folder.ts'
import type { OpenFile } from '../http/exchange.ts'

const UNSETTLED = '.unsettled'
/** Says that there are no earlier ones any more. */
const TOUCHED_UP = '.blanked'

type TouchUp = (file: FileHandle) => Promise<void>

/**
 * File contents on disk, each under an id that a row names: no name from outside becomes a path. A content
 * never changes; a replaced file gets a new one. While the row that names it is being changed, a content is
 * marked as unsettled, so that a start after a crash knows which ones to ask the database about.
 */
export function createContents(folder: string) {
  const place = (id: string) => join(folder, id)
  const unsettled = (id: string) => join(folder, id + UNSETTLED)
  const isMissing = (error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error
    return null
  }
  const listNames = async () => (await readdir(folder).catch(isMissing)) ?? []
  const change = async (path: string, work: TouchUp) => {
    const file = await open(path, 'r+')
    try {
      await work(file)
      await file.sync()
    } finally {
      await file.close()
    }
  }
  return {
    /** Writes a new content, unsettled, and answers when it is on the disk. */
    async add(content: AsyncIterable<Buffer>): Promise<string> {
      const id = randomUUID()
      await mkdir(folder, { recursive: true, mode: 0o700 })
      await writeLasting(unsettled(id), content).catch(async (error) => {
        await rm(unsettled(id), { force: true })
        throw error
      })
      await syncFolder(folder)
      return id
    },
    /** Changes a new content before anybody reads it, and answers when that is on the disk. */
    touchUp: (id: string, work: TouchUp) => change(unsettled(id), work),
    /** Once, those that earlier versions have stored as they came. It keeps their length, so they can be read meanwhile. */
    async touchUpEarlier(work: TouchUp) {
      await mkdir(folder, { recursive: true, mode: 0o700 })
      const names = await listNames()
      if (names.includes(TOUCHED_UP)) return
      for (const name of names) await change(join(folder, name), work).catch(isMissing)
      await writeFile(join(folder, TOUCHED_UP), '')
    },
    unsettle: (id: string) => rename(place(id), unsettled(id)).catch(isMissing),
    settle: (id: string) => rename(unsettled(id), place(id)).catch(isMissing),
    async remove(id: string) {
      for (const path of [place(id), unsettled(id)]) await rm(path, { force: true })
    },
    /** Once open, it can be read to its end even when it is removed meanwhile. */
    async open(id: string): Promise<OpenFile | null> {
      // It may be settled while this looks for it.
      for (const path of [place(id), unsettled(id), place(id)]) {
        const handle = await open(path).catch(isMissing)
        if (handle) return { handle, size: (await handle.stat()).size }
      }
      return null
    },
    async listUnsettled(): Promise<string[]> {
      const names = await listNames()
      return names.filter((name) => name.endsWith(UNSETTLED)).map((name) => name.slice(0, -UNSETTLED.length))
    },
    /** Of these contents, how many aren't on the disk. */
    async countMissing(ids: string[]): Promise<number> {
      const names = new Set(await listNames())
      return ids.filter((id) => !names.has(id)).length
    },
  }
}

export type Contents = ReturnType<typeof createContents>
