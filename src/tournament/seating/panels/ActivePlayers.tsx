/*
 * Lists the players in play, optionally narrowed to one table and optionally ordered by stack. The
 * panel supplies the players and the row actions; the only state held here is the number of the
 * chosen table. Groups by table feed both the filter buttons and the narrowed list, so the two
 * agree on who sits where.
 */
import { Users } from 'lucide-react'
import { useState } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { sortByChips } from '../ending/places.ts'
import type { StackMarks } from '../entries/EntryDetails.tsx'
import { EntryList } from '../entries/EntryList.tsx'
import { groupByTable } from '../entries/entry-lists.ts'
import { useKeptOrder } from '../entries/use-kept-order.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'

interface ActivePlayersProps {
  panel: EntryPanel
  title?: string
  emptyText?: string
  /** One table can be chosen. */
  filtersTables?: boolean
  isNumbered?: boolean
  /** The largest stack first, at one table the first seat; without it, who was entered first. */
  stacks?: StackMarks
}

/** Who is in play. */
export function ActivePlayers(props: ActivePlayersProps) {
  const { panel, title = 'Активные игроки', emptyText, filtersTables, isNumbered, stacks } = props
  const { playing } = panel.lists
  const [chosen, setChosen] = useState<number | null>(null)
  // Drops the group that has no table number: its players appear under all, but get no button of
  // their own.
  const tables = groupByTable(playing, panel.tournament.players_per_table ?? undefined).filter(
    ({ table }) => table,
  )
  // Looked up anew on each render. If the chosen table has broken up, nothing is found and the
  // list falls back to everybody, with the button for all marked.
  const table = filtersTables ? tables.find((one) => one.table === chosen) : undefined
  const byStack = useKeptOrder(playing, sortByChips, table?.table)
  const everybody = stacks ? byStack : playing
  // With stacks the order within the table's group is kept. Without them `playing` is filtered
  // instead, which preserves its own order. Undefined means that no table is chosen.
  const atTable = stacks ? table?.entries : table && playing.filter((entry) => table.entries.includes(entry))
  return (
    <EntryList
      heading={{
        level: 3,
        title,
        caption: stacks ? `${playing.length} чел.` : counted(playing.length, PLAYERS),
      }}
      panel={panel}
      entries={atTable ?? everybody}
      rowActions={panel.rowActions.playing}
      stacks={stacks}
      isNumbered={isNumbered}
      empty={
        <EmptyState
          icon={Users}
          title="Нет активных игроков"
          text={panel.isOver ? 'Турнир завершён' : emptyText}
        />
      }
    >
      {filtersTables && tables.length > 1 && (
        <Choices
          label="Стол"
          value={table?.table ?? null}
          onChange={setChosen}
          options={[
            { value: null, label: 'Все' },
            ...tables.map(({ table, entries }) => ({
              value: table,
              label: `${stacks ? 'С' : 'Стол '}${table} (${entries.length})`,
            })),
          ]}
        />
      )}
    </EntryList>
  )
}
