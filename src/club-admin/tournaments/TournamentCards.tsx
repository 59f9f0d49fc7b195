/*
 * The club's list of tournaments with its filter, view and editor. The query gives the rows, the
 * filter picks and sorts them, and each card gets callbacks bound to its id. Editing and copying
 * read fresh data before the editor opens, and a shared ref remembers which reading is still
 * wanted, so a later press wins over an earlier one.
 */
import { ActionIcon, Button, Group, Stack } from '@mantine/core'
import { LayoutGrid, List, Plus, Trophy } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { failureText } from '@/core/writing/write.ts'
import { readTournament } from '@/tournament/record/queries.ts'
import { TOURNAMENT_STATUS_FILTERS, type TournamentStatusFilter } from '@/tournament/record/status-filters.ts'
import type { EditedTournament } from '@/tournament/structures/editor/tournament-form.ts'
import { readLevels, type StructureLevel } from '@/tournament/structures/levels/levels.ts'
import { readBlindLevels } from '@/tournament/structures/queries.ts'
import { notePress, whenAtRest } from '@/ui/dialogs/hands.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, TOURNAMENTS } from '@/ui/text/format.ts'
import { useOpenClub } from '../club-context.tsx'
import { useClubTournamentList } from '../queries.ts'
import { ClubTournamentCard } from './ClubTournamentCard.tsx'

/**
 * Used twice: by the lazy component and by the effect that loads it early. A module is evaluated
 * once, so the second import gets what the first has loaded.
 */
const fetchEditor = async () =>
  (await import('@/tournament/structures/editor/TournamentModal.tsx')).TournamentModal
const TournamentModal = optional(fetchEditor)

/**
 * The first view is the one shown at the start. The pressed button is found by comparing objects,
 * so the state has to hold an entry of this array and not a copy.
 */
const VIEWS = [
  { id: 'list', label: 'Список', icon: List, minWidth: '18rem', gap: 'md' },
  { id: 'grid', label: 'Сетка', icon: LayoutGrid, minWidth: '25rem', gap: 'xl' },
] as const

/** What the editor is opened on: a stored tournament, or a copy with the structure that it had. */
interface Edited {
  tournament: EditedTournament
  levels?: StructureLevel[]
}

async function readStored(id: string) {
  const stored = await readTournament(id)
  // Without this the editor would get no tournament, which is how it is opened for a new one. The
  // error ends as a toast in edit.
  if (!stored) throw new Error('Турнир не найден')
  return stored
}

const openTournament = async (id: string): Promise<Edited> => ({ tournament: await readStored(id) })

async function copyTournament(id: string): Promise<Edited> {
  // Both readings run side by side, and a failure of either stops the copy. The id is taken out so
  // that the copy can't be mistaken for the stored row.
  const [{ id: _, ...stored }, levels] = await Promise.all([readStored(id), readBlindLevels(id)])
  // The overrides stand after the spread, or the stored values would win. A finished, archived
  // "Вечер" becomes "Вечер (копия)", scheduled, hidden and outside the archive, with its start
  // still to be chosen.
  const tournament = {
    ...stored,
    copied_from: id,
    name: `${stored.name} (копия)`,
    start_time: '',
    status: 'scheduled' as const,
    is_published: false,
    is_archived: false,
  }
  return { tournament, levels: readLevels(levels) }
}

export function TournamentCards({ onManage }: { onManage: (id: string) => void }) {
  const { club, isAdmin } = useOpenClub()
  const query = useClubTournamentList(club.id)
  const { data: tournaments = [] } = query
  // Tells a list not read yet from a club without tournaments, since both give an empty array
  // above.
  const isRead = query.data !== undefined
  const [filter, setFilter] = useState<TournamentStatusFilter>('all')
  const [view, setView] = useState<(typeof VIEWS)[number]>(VIEWS[0])
  const editor = useDialog<Edited>('tournament')
  // Beside the list, which needn't wait for it.
  useEffect(() => {
    // A failure is dropped here because nobody has asked for the editor yet.
    fetchEditor().catch(() => {})
  }, [])
  /** What the editor is to open on. Whoever presses something else doesn't wait for it any more. */
  const awaited = useRef<{ id: string; read: typeof openTournament }>(undefined)
  const edit = async (id: string, read: typeof openTournament) => {
    // A second press of the same item is ignored while its reading runs. The functions are
    // compared by identity, so callers must pass the module's own openTournament or
    // copyTournament, not a new arrow function.
    if (awaited.current?.id === id && awaited.current.read === read) return
    // A new object for each press serves as its token. If A is pressed and then B, A's late answer
    // finds B's token and opens nothing.
    const wanted = { id, read }
    awaited.current = wanted
    const hasCome = notePress()
    try {
      const edited = await read(id)
      await whenAtRest()
      if (awaited.current === wanted) editor.open(edited)
    } catch (failure) {
      toast.error('Не удалось открыть турнир', failureText(failure))
    } finally {
      // Only the reading that is still wanted clears the ref; an overtaken one would otherwise
      // cancel its successor.
      if (awaited.current === wanted) awaited.current = undefined
      hasCome()
    }
  }

  const [current] = TOURNAMENT_STATUS_FILTERS
  const selects = TOURNAMENT_STATUS_FILTERS.find(({ id }) => id === filter)?.selects
  // The filter makes a new array, so sorting in place leaves the query's data untouched. The
  // latest start comes first.
  const shown = tournaments
    .filter((tournament) => selects?.(tournament))
    .sort((one, other) => Date.parse(other.start_time) - Date.parse(one.start_time))
  const create = (label: string) => (
    <Button
      leftSection={<Plus size={18} />}
      onClick={() => {
        // Drops a reading under way, which would otherwise replace the blank editor when it
        // arrived.
        awaited.current = undefined
        editor.open()
      }}
    >
      {label}
    </Button>
  )

  const list = () => {
    if (!isRead) return <Unread query={query} waiting={<WaitingRows />} />
    if (shown.length)
      return (
        <CardGrid items={shown} minWidth={view.minWidth} gap={view.gap}>
          {(tournament) => (
            <ClubTournamentCard
              tournament={tournament}
              index={shown.indexOf(tournament)}
              canChange={isAdmin || Boolean(tournament.is_own)}
              onManage={() => {
                // Leaving for the tournament also gives up a pending editor, so that it doesn't
                // open over the managed one.
                awaited.current = undefined
                onManage(tournament.id)
              }}
              onEdit={() => edit(tournament.id, openTournament)}
              onClone={() => edit(tournament.id, copyTournament)}
            />
          )}
        </CardGrid>
      )
    return filter === 'all' ? (
      <EmptyState icon={Trophy} title="Нет турниров" text="Создайте первый турнир для клуба">
        {create('Создать турнир')}
      </EmptyState>
    ) : (
      <EmptyState icon={Trophy} title="Нет турниров с таким статусом" text="Попробуйте другой фильтр" />
    )
  }
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Турниры клуба"
        caption={isRead && counted(tournaments.filter((one) => current?.selects(one)).length, TOURNAMENTS)}
      >
        <Group gap={0} visibleFrom="md">
          {VIEWS.map((one) => (
            <ActionIcon
              key={one.id}
              aria-label={one.label}
              aria-pressed={one === view}
              variant={one === view ? 'light' : 'subtle'}
              color={one === view ? 'accent' : 'gray'}
              onClick={() => setView(one)}
            >
              <one.icon size={20} />
            </ActionIcon>
          ))}
        </Group>
        {create('Новый турнир')}
      </SectionHeading>
      <Choices
        label="Какие турниры показать"
        options={TOURNAMENT_STATUS_FILTERS.map(({ id, label, selects }) => ({
          value: id,
          label,
          count: isRead ? tournaments.filter(selects).length : undefined,
        }))}
        value={filter}
        onChange={setFilter}
      />
      {list()}
      <OnceOpen isOpen={editor.isOpen} onClose={editor.close}>
        <TournamentModal
          open={editor.isOpen}
          onOpenChange={editor.close}
          tournament={editor.subject?.tournament ?? null}
          levels={editor.subject?.levels}
          clubId={club.id}
          onTournamentUpdate={query.refetch}
        />
      </OnceOpen>
    </Stack>
  )
}
