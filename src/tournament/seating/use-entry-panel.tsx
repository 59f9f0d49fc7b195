import { useCallback, useMemo, useRef, useState } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { confirm } from '@/ui/confirm.tsx'
import { formatNumber } from '@/ui/format.ts'
import { addonChips, addonCount } from '../record/fields.ts'
import { isFinished } from '../record/statuses.ts'
import { usePaidPlaces } from '../structures/queries.ts'
import { useEntryActions } from './actions.ts'
import { MoveDialog } from './board/MoveDialog.tsx'
import type { Act } from './EntryRow.tsx'
import { isInPlay } from './entries.ts'
import type { EntryRules } from './entry-context.ts'
import { groupEntries } from './entry-lists.ts'
import type { Registration } from './queries.ts'
import { encodeSeatNumber, findFreeSeat, getOccupiedTables, type SeatingTable } from './seats.ts'
import { useKnockouts } from './use-knockouts.tsx'

export interface PanelRules extends EntryRules {
  /** What removing an entry means, asked before it is done. */
  removalText?: (name: string, isPlaying: boolean) => string
  removalTitle?: (name: string) => string
  /** After an elimination, with the place and how many there still are. */
  onEliminated?: (entry: Registration, place: number, remaining: number) => void
  /** The panel shows the tables: players move between them, and who comes back gets a seat. */
  tables?: SeatingTable[]
}

/** Who comes back joins a table at play. */
function findSeatToReturn(tables: SeatingTable[] = []) {
  const [table] = tables
  const place = findFreeSeat(getOccupiedTables(tables))
  return table && place ? encodeSeatNumber(place.table, place.seat, table.max_seats) : null
}

/** The lists of a panel that manages entries, and what its rows do. */
export function useEntryPanel(tournament: Tables<'tournaments'>, entries: Registration[], rules: PanelRules) {
  const current = useRef({ tournament, entries, rules })
  current.current = { tournament, entries, rules }
  const actions = useEntryActions(tournament, rules)
  const { eliminate, change, confirmRequests, dialog } = useKnockouts(tournament, entries, actions)
  const lists = useMemo(() => groupEntries(entries), [entries])
  const paidPlaces = usePaidPlaces(tournament.id, lists.playing.length + lists.eliminated.length)
  const [movingId, setMovingId] = useState<string | null>(null)

  const act = useCallback<Act>(
    async (entry, action) => {
      switch (action) {
        case 'confirm':
          return actions.confirm([entry])
        case 'restore':
          return actions.returnPlayerToSeat(entry, findSeatToReturn(current.current.rules.tables))
        case 'move':
          return setMovingId(entry.id)
        case 'eliminate': {
          const others = current.current.entries.filter((one) => one.id !== entry.id)
          const place = await eliminate(entry)
          const remaining = others.filter((one) => one.status !== 'eliminated').length
          return place && current.current.rules.onEliminated?.(entry, place, remaining)
        }
        case 'remove': {
          const { removalTitle, removalText } = current.current.rules
          const name = entry.player?.name ?? ''
          const question = {
            title: removalTitle?.(name) ?? 'Удалить регистрацию?',
            text: removalText?.(name, isInPlay(entry)),
            action: 'Удалить',
            danger: true,
          }
          return (await confirm(question)) && actions.removeRegistrations([entry])
        }
        case 'cancelAddons': {
          const sets = addonCount(entry)
          const chips = formatNumber(sets * addonChips(current.current.tournament))
          const question = {
            title: `Отменить аддон для ${entry.player?.name ?? 'игрока'}?`,
            text: `Будет снято ${sets} доп. набор(ов) и списано ${chips} фишек. После этого можно будет выбрать другое действие.`,
            action: 'Отменить аддон',
            refusal: 'Нет',
            danger: true,
          }
          return (await confirm(question)) && change(entry, action)
        }
        default:
          return change(entry, action)
      }
    },
    [actions, eliminate, change],
  )

  const dialogs = (
    <>
      {dialog}
      {rules.tables && (
        <MoveDialog
          entry={entries.find((entry) => entry.id === movingId && entry.status !== 'eliminated')}
          tables={rules.tables}
          onMove={actions.movePlayer}
          onClose={() => setMovingId(null)}
        />
      )}
    </>
  )
  /** Places stand: nobody comes back into a tournament that is over. */
  const isOver = isFinished(tournament.status)
  return { lists, paidPlaces, actions, act, confirmRequests, dialog: dialogs, isOver }
}
