import { randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** File contents on disk, each under the id of its row: no name from outside becomes a path. */
export function createContents(folder: string) {
  const place = (id: string) => join(folder, id)
  return {
    /** Writes the content aside; `settle` then puts it in its place at one stroke. */
    async stage(content: Buffer): Promise<string> {
      const part = `${randomUUID()}.part`
      await mkdir(folder, { recursive: true })
      await writeFile(place(part), content)
      return part
    },
    settle: (part: string, id: string) => rename(place(part), place(id)),
    read: (id: string) => readFile(place(id)).catch(() => null),
    remove: (id: string) => rm(place(id), { force: true }),
  }
}
