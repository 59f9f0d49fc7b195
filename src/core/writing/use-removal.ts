import type { QueryKey } from '@tanstack/react-query'
import { backendClient } from '../backend/backend-client.ts'
import type { Database, TablesInsert } from '../backend/database.types.ts'
import { useOfferBack } from './use-offer-back.ts'
import { useWrite } from './use-write.ts'
import { Refused, unwrap } from './write.ts'

interface RemovalOptions {
  reloads: readonly QueryKey[]
  /** Followed by what people call the row, so that of several they know which one they get back. */
  done: string | [title: string, text: string]
  failed: string
}

const LONGEST_NAME = 60

function nameOf(row: object) {
  const { name, title, content_value } = row as Record<string, unknown>
  const known = [name, title, content_value].find((one) => typeof one === 'string' && one.trim())
  return String(known ?? '').slice(0, LONGEST_NAME)
}

/** Deletes a row of a table. Whoever didn't mean it gets the row back as it was, from the message that says so. */
export function useRemoval(
  table: keyof Database['public']['Tables'],
  { reloads, done, failed }: RemovalOptions,
) {
  // All tables are written alike; the client can't know that of one chosen at run time.
  const rows = () => backendClient.from(table as 'cms_content')
  const offerBack = useOfferBack(
    // Where somebody else has just saved it again, that stays.
    (row: TablesInsert<'cms_content'>) => unwrap(rows().upsert(row, { ignoreDuplicates: true })),
    { reloads, done: 'Возвращено', failed: 'Не удалось вернуть' },
  )
  return useWrite(
    async ({ id }: { id: string }) => {
      const [row] = await unwrap(rows().delete().eq('id', id).select('*'))
      if (!row) throw new Refused()
      return row
    },
    {
      reloads,
      isUndoable: true,
      done(row) {
        const [title = '', text] = [done].flat()
        return [title, [text, nameOf(row)].filter(Boolean).join(': '), offerBack(row)]
      },
      failed,
    },
  )
}
