/*
 * Reads the last import of a club or of the platform and takes it back in steps. One query
 * supplies the import and one write undoes it; both use the same scope, and the write names the
 * query's key among its reloads.
 */
import { useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { backendClient } from '../backend/backend-client.ts'
import { useLiveQuery } from '../reading/use-live-query.ts'
import { useWrite } from '../writing/use-write.ts'
import { unwrap } from '../writing/write.ts'

/** What the last list of players has done in a club or, without one, on the platform. */
interface LastImport {
  import: string
  added: number
  changed: number
  at: string
}

/**
 * A missing club becomes null, so the platform has a key of its own.
 */
export const lastImportKey = (clubId?: string) => ['last import', clubId ?? null]

export function useLastImport(clubId?: string) {
  const scope = { p_clan_id: clubId ?? null }
  const [share, setShare] = useState(0)
  const { data, isFetching } = useLiveQuery({
    queryKey: lastImportKey(clubId),
    queryFn: async () =>
      (await unwrap(backendClient.rpc('get_last_import', scope))) as unknown as LastImport | null,
    follows: [],
  })

  const [takeBack, isTakingBack] = useWrite(
    async ({ import: p_import, added, changed }: LastImport) => {
      const all = added + changed
      let stay = 0
      // Each call answers how many entries are left, and the loop goes on until none are. With 250
      // entries and 150 left after the first call, the share goes from 0 to 1 - 150 / 250 = 0.4.
      // An import of no entries makes no call and returns 0.
      for (let left = all; left > 0; ) {
        setShare(1 - left / all)
        const done = await unwrap(backendClient.rpc('take_back_import', { ...scope, p_import }))
        const answer = done as unknown as { left: number; kept: number }
        // Each answer counts only its own step, so the kept ones are summed up for the message at
        // the end.
        stay += answer.kept
        left = answer.left
      }
      return stay
    },
    {
      done: (stay) =>
        stay > 0
          ? [
              'Импорт отменён',
              `Остались как есть: ${stay}. Они уже играли в клубе, или их изменили после импорта`,
            ]
          : 'Импорт отменён',
      failed: 'Не удалось отменить импорт',
      reloads: [lastImportKey(clubId)],
    },
  )
  useUnsavedWork(isTakingBack)
  // What is still being read may be the import before.
  return { last: isFetching ? undefined : data, takeBack, isTakingBack, share }
}
