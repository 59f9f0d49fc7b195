import { Checkbox } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { tellFailure } from '@/core/writing/messages.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { findAbsent, findField } from '../../record/attendance.ts'
import { nameEntries } from '../entries/entry-names.ts'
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
 * and stored as the director has counted them. Who never came is taken out, unless the director wants him to have paid.
 * `more` is what else follows from the end.
 */
export async function confirmEnd(
  { id, name, status, players_per_table }: EndingTournament,
  entries: readonly Entry[],
  more = '',
): Promise<boolean> {
  const left = findField(status, entries).filter((entry) => entry.status !== 'eliminated')
  const absent = findAbsent(status, entries)
  const stacks = new Map<Entry, number>()
  let takesOut = true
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
        {absent.length > 0 && (
          <Checkbox
            my="md"
            label={`Убрать тех, кто не пришёл: ${absent.map(nameEntries(entries, players_per_table)).join(', ')}`}
            description="Иначе их взносы войдут в фонд, который делят призёры"
            defaultChecked
            onChange={(event) => {
              takesOut = event.currentTarget.checked
            }}
          />
        )}
        Продолжить «{name}» будет нельзя. {more}
      </>
    ),
    action: 'Завершить',
    danger: true,
  })
  if (!isSure) return false
  try {
    await storeStacks(id, stacks)
    if (takesOut) await takeOut(id, status, absent)
    return true
  } catch (error) {
    tellFailure({ failed: 'Турнир продолжается' }, error)
    return false
  }
}

async function storeStacks(tournamentId: string, stacks: ReadonlyMap<Entry, number>) {
  const changes = [...stacks].filter(([entry, chips]) => chips !== entry.chips)
  if (!changes.length) return
  const p_changes = changes.map(([entry, chips]) => ({
    id: entry.id,
    seen: { status: entry.status },
    changes: { chips },
  }))
  const stored = await unwrap(
    backendClient.rpc('change_entries', { p_tournament_id: tournamentId, p_changes }),
  )
  if (stored.length < changes.length)
    throw new Refused('Кто-то из игроков успел выбыть. Сверьте места ещё раз')
}

/** Whoever has come while the director was asked stays. */
async function takeOut(tournamentId: string, status: string, absent: readonly Entry[]) {
  if (!absent.length) return
  const still = findAbsent(status, await readEntries(tournamentId)).map(({ id }) => id)
  const p_entry_ids = absent.map(({ id }) => id).filter((id) => still.includes(id))
  if (p_entry_ids.length)
    await unwrap(backendClient.rpc('remove_entries', { p_tournament_id: tournamentId, p_entry_ids }))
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
