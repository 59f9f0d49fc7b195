import type { Caller, Database, Run } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'
import type { Contents } from './contents.ts'

interface Changed<T> {
  value: T
  /** Contents that no row names any more once this is committed. */
  outdated: string[]
}

const SOON = 60_000

/** Changes rows and contents together: whatever is cut off in between, each row finds the content it names. */
export type ChangeFiles = <T>(
  caller: Caller,
  added: string[],
  work: (run: Run) => Promise<Changed<T>>,
) => Promise<T>

export async function createChanges(database: Database, contents: Contents): Promise<ChangeFiles> {
  await settle(await contents.listUnsettled())

  /** The rows tell which of these contents have come to stay. */
  async function settle(unsettled: string[]) {
    if (!unsettled.length) return
    const { rows } = await database.run<{ version: string }>(
      'select version from storage.objects where version = any($1)',
      [unsettled],
    )
    const named = new Set(rows.map((row) => row.version))
    await Promise.all(unsettled.map((id) => (named.has(id) ? contents.settle(id) : contents.remove(id))))
  }

  return async (caller, added, work) => {
    let outdated: string[] = []
    const change = async (run: Run) => {
      const changed = await work(run)
      outdated = changed.outdated
      await Promise.all(outdated.map(contents.unsettle))
      return changed.value
    }
    const value = await database.transaction(change, caller).catch(async (error) => {
      const isUncertain = error instanceof Refusal && error.status === 503
      if (!isUncertain) await Promise.all([...added.map(contents.remove), ...outdated.map(contents.settle)])
      // The database went away, perhaps after it had made the change. What can't be found out soon, the next start does.
      else setTimeout(() => settle([...added, ...outdated]).catch(() => {}), SOON).unref()
      throw error
    })
    await Promise.all([...added.map(contents.settle), ...outdated.map(contents.remove)])
    return value
  }
}
