/*
 * Reads tables, open hands and completed hands together and keeps them under one query key, which
 * the monitor tab also names when it reloads.
 */
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { loadPokerTables, selectHands } from '../../queries.ts'

const REFRESH_MS = 5000
const MOST_OPEN = 50
const MOST_COMPLETED = 20

async function readEngine() {
  // The three requests run side by side, and if one is rejected the whole reading fails, so no
  // part is shown without the others.
  const [tables, open, completed] = await Promise.all([
    loadPokerTables(),
    unwrap(selectHands().is('completed_at', null).order('created_at', { ascending: false }).limit(MOST_OPEN)),
    unwrap(
      selectHands()
        .not('completed_at', 'is', null)
        .order('completed_at', { ascending: false })
        .limit(MOST_COMPLETED),
    ),
  ])
  return { tables, open, completed }
}

/** What the game server has stored: one reading, so that all figures are of the same moment. */
export const useEngine = (isAutomatic: boolean) =>
  useLiveQuery({
    queryKey: ['poker engine'],
    queryFn: readEngine,
    follows: isAutomatic ? ['online:tables', 'online:hands'] : [],
    gatherMs: REFRESH_MS,
  })
