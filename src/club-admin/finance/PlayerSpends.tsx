/*
 * Shows what each player spent on a tournament, one row per player, with standing, re-entries and
 * add-ons. COLUMNS describes the table and hands the whole row to Standing for the status cell;
 * DataTable does the drawing. In the columns that give both, value is the bare figure and cell is
 * what the reader sees.
 */
import { Badge } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatRubles } from '@/ui/text/format.ts'
import type { PlayerSpend } from './tournament-finance.ts'

/**
 * The key winner is not a stored status: Standing picks it by place.
 */
const STATUSES: Record<string, readonly [label: string, color: string]> = {
  playing: ['В игре', 'live'],
  eliminated: ['Выбыл', 'danger'],
  registered: ['Зарегистрирован', 'blue'],
  winner: ['Победитель', 'warning'],
}

/**
 * Place 1 overrides the status, so an eliminated player in first place is shown as Победитель. A
 * status missing from STATUSES gives no badge, but place and ticket are still written.
 */
function Standing({ status, position, hasTicket }: PlayerSpend) {
  // The winner is stored as eliminated, too, with place 1.
  const [label, color] = STATUSES[position === 1 ? 'winner' : status] ?? []
  return (
    <>
      {label && <Badge color={color}>{label}</Badge>}
      {position && ` #${position}`}
      {hasTicket && ' по билету'}
    </>
  )
}

const COLUMNS: Column<PlayerSpend>[] = [
  { id: 'player', heading: 'Игрок', value: ({ nickname }) => nickname },
  {
    id: 'standing',
    heading: 'Статус',
    // The place stands for the standing, not the status text.
    value: ({ position }) => position,
    cell: (spend) => <Standing {...spend} />,
  },
  { id: 'entries', heading: 'Входы', cell: () => 1, isFigure: true, isHiddenOnPhone: true },
  {
    id: 'reentries',
    heading: 'RE',
    isFigure: true,
    value: ({ reentries }) => reentries,
    // Zero becomes a dash for the eye, while the value above stays 0.
    cell: ({ reentries }) => reentries || '—',
  },
  {
    id: 'addons',
    heading: 'Add',
    isFigure: true,
    value: ({ additionalSets }) => additionalSets,
    cell: ({ additionalSets }) => additionalSets || '—',
  },
  {
    id: 'spent',
    heading: 'Потрачено',
    isFigure: true,
    isMain: true,
    value: ({ totalSpent }) => totalSpent,
    cell: ({ totalSpent }) => formatRubles(totalSpent),
  },
]

/** What each player has spent on the tournament. */
export const PlayerSpends = ({ spends }: { spends: PlayerSpend[] }) => (
  <DataTable
    label="Траты игроков"
    rows={spends}
    columns={COLUMNS}
    leading={({ player }) => <PlayerAvatar player={player} size={32} />}
    empty={<EmptyState title="Нет зарегистрированных игроков" />}
  />
)
