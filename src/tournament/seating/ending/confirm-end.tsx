import { backendClient } from '@/core/backend/backend-client.ts'
import { tellFailure } from '@/core/writing/messages.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { findField } from '../../record/attendance.ts'
import { type Entry, readEntries } from '../queries.ts'
import { LastStacks } from './LastStacks.tsx'

interface EndingTournament {
  id: string
  name: string
  status: string
  players_per_table: number | null
}

/**
 * Asks before a tournament ends; true when it may. Where several are left, their stacks decide who wins: they are shown
 * and stored as the director has counted them. `more` is what else follows from the end.
 */
export async function confirmEnd(
  { id, name, status, players_per_table }: EndingTournament,
  entries: readonly Entry[],
  more = '',
): Promise<boolean> {
  const left = findField(status, entries).filter((entry) => entry.status !== 'eliminated')
  const stacks = new Map<Entry, number>()
  const isSure = await confirm({
    title: 'Завершить турнир?',
    text: (
      <>
        {left.length > 1 && (
          <>
            Ещё в игре {counted(left.length, PLAYERS)}. Места они получат по стекам, сверьте их со столом:
            <LastStacks
              entries={left}
              playersPerTable={players_per_table}
              onCount={(entry, chips) => stacks.set(entry, chips)}
            />
          </>
        )}
        Продолжить «{name}» будет нельзя. {more}
      </>
    ),
    action: 'Завершить',
    danger: true,
  })
  const changes = [...stacks].filter(([entry, chips]) => chips !== entry.chips)
  if (!isSure || !changes.length) return isSure
  try {
    const p_changes = changes.map(([entry, chips]) => ({
      id: entry.id,
      seen: { status: entry.status },
      changes: { chips },
    }))
    const stored = await unwrap(backendClient.rpc('change_entries', { p_tournament_id: id, p_changes }))
    if (stored.length < changes.length)
      throw new Refused('Кто-то из игроков успел выбыть. Сверьте места ещё раз')
    return true
  } catch (error) {
    tellFailure({ failed: 'Стеки не сохранены, турнир продолжается' }, error)
    return false
  }
}

/** The same for whoever has only said it, and may have been misheard. */
export async function confirmSpokenEnd(id: string): Promise<boolean> {
  const record = backendClient
    .from('tournaments')
    .select('id, name, status, players_per_table')
    .eq('id', id)
    .single()
  const [tournament, entries] = await Promise.all([unwrap(record), readEntries(id)])
  return confirmEnd(tournament, entries)
}
