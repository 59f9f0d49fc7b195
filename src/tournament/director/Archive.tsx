/*
 * Lists archived tournaments in a table that can be searched by tournament name and club name. One
 * query result feeds it twice: its data become the rows, and the query itself is handed over
 * beside them. The columns are constant and sit outside the component, while the two row buttons
 * are built inside it because they need onOpen and returnTournament. Opening results is left to
 * the caller; returning a tournament goes through the shared actions.
 */
import { ActionIcon, Badge, Button, Group } from '@mantine/core'
import { Archive as ArchiveIcon, ArchiveRestore } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatDate, formatRubles } from '@/ui/text/format.ts'
import { entryFee } from '../record/fields.ts'
import { isFinished } from '../record/statuses.ts'
import { useTournamentActions } from './actions.ts'
import { ClubPanelLink } from './ClubPanelLink.tsx'
import { type ArchivedTournament, useArchivedTournaments } from './queries.ts'

const COLUMNS: Column<ArchivedTournament>[] = [
  {
    id: 'name',
    heading: 'Турнир',
    // The bare name is the value, so the badge text drawn in the cell is no part of it.
    value: ({ name }) => name,
    cell: ({ name }) => (
      <Group gap="sm">
        {name} <Badge variant="default">Архив</Badge>
      </Group>
    ),
  },
  {
    id: 'club',
    heading: 'Клуб',
    // Undefined for a tournament without a club, although the cell still shows the wording that
    // ClubPanelLink has for that case.
    value: ({ club }) => club?.name,
    cell: ({ club }) => <ClubPanelLink club={club} />,
  },
  {
    id: 'start',
    heading: 'Дата',
    // The raw start time is the value; formatting happens in the cell alone.
    value: ({ start_time }) => start_time,
    cell: ({ start_time }) => formatDate(start_time),
  },
  {
    id: 'fee',
    heading: 'Взнос',
    isFigure: true,
    value: entryFee,
    // Value and cell both go through entryFee, so the number and its text cannot disagree.
    cell: (tournament) => formatRubles(entryFee(tournament)),
  },
  {
    id: 'status',
    heading: 'Статус',
    // A status that isFinished does not accept is shown as its raw code.
    value: ({ status }) => (isFinished(status) ? 'Завершён' : status),
  },
]

/** Tournaments that are put away; they are read when the archive is opened, and each leads to its results. */
export function Archive({ onOpen }: { onOpen: (id: string) => void }) {
  const tournaments = useArchivedTournaments()
  const { returnTournament } = useTournamentActions()
  return (
    <DataTable
      label="Архив турниров"
      rows={tournaments.data}
      query={tournaments}
      columns={COLUMNS}
      searchedBy={({ name, club }) => [name, club?.name]}
      actions={({ id, name }) => (
        <Group gap="sm" wrap="nowrap" justify="flex-end">
          <Button variant="default" size="sm" aria-label={`Результаты: ${name}`} onClick={() => onOpen(id)}>
            Результаты
          </Button>
          <ActionIcon
            title="Вернуть из архива"
            aria-label={`Вернуть из архива: ${name}`}
            onClick={() => returnTournament(id)}
          >
            <ArchiveRestore size={18} />
          </ActionIcon>
        </Group>
      )}
      hasLongActions
      staysPut=""
      empty={<EmptyState icon={ArchiveIcon} title="Архив пуст" text="Завершённые турниры появятся здесь" />}
    />
  )
}
