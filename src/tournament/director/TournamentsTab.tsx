/*
 * Shows active tournaments, the archive and the templates as three inner lists, with one dialog
 * for creating and editing. Which list is open lives in the tab's details, and the selection and
 * clock come from the page, so the dialog is the main state held here. The cards report back
 * through callbacks: selecting, editing, leaving and starting are settled in this component.
 * Opening an archived tournament moves to the results tab with its id in the details.
 */
import { Button, Stack } from '@mantine/core'
import { Plus, Trophy } from 'lucide-react'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { forgetMirror } from '../clock/engine/tournament-clock.ts'
import { DIRECTOR_PAGE } from '../clock/screens.ts'
import type { Tournament } from '../record/queries.ts'
import { TournamentModal } from '../structures/editor/TournamentModal.tsx'
import { TemplatesTab } from '../structures/templates/TemplatesTab.tsx'
import { Archive } from './Archive.tsx'
import { DirectorTournamentCard } from './DirectorTournamentCard.tsx'
import { useArchiveSize, useTournamentList } from './queries.ts'
import type { DirectorPanel } from './tabs.ts'

export default function TournamentsTab(panel: DirectorPanel) {
  const { tournaments, selectedTournament, selectTournament, clock, openTab } = panel
  const { data: archiveSize } = useArchiveSize()
  // Handed to the dialog, which can have the list read again after a change.
  const { refetch: loadTournaments } = useTournamentList()
  // The subject tells the two uses apart: a tournament means editing, none becomes null and means
  // a new one.
  const editor = useDialog<Tournament>('tournament')
  const create = () => {
    // Sets details without a list before the dialog opens.
    openTab.setDetails({})
    editor.open()
  }
  // Cleans up after a tournament was archived or deleted.
  const leave = (id: string) => {
    // The selection is dropped only when it is this tournament; removing another card leaves the
    // director's current one in place.
    if (id === selectedTournament?.id) selectTournament(null)
    // Runs for a tournament that was not selected too, under the same screen constant with which
    // the page builds its clock.
    forgetMirror(id, DIRECTOR_PAGE)
  }
  // One element placed twice: in the heading, and in the empty state when there are no active
  // tournaments.
  const newTournament = (
    <Button leftSection={<Plus size={18} />} onClick={create}>
      Новый турнир
    </Button>
  )
  // The archive size is compared with undefined rather than tested for truth, so an empty archive
  // reads «Архив (0)» while an unknown size shows no number. A card's start reaches the clock only
  // if that card is the selected one, since the clock belongs to the selection.
  const tabs = [
    {
      id: 'active',
      label: `Активные (${tournaments.length})`,
      content: tournaments.length ? (
        <CardGrid items={tournaments}>
          {(tournament) => (
            <DirectorTournamentCard
              tournament={tournament}
              isSelected={tournament.id === selectedTournament?.id}
              onSelect={() => selectTournament(tournament.id)}
              onEdit={() => editor.open(tournament)}
              onGone={() => leave(tournament.id)}
              onStarted={() =>
                tournament.id === selectedTournament?.id && clock?.dispatch({ type: 'started' })
              }
            />
          )}
        </CardGrid>
      ) : (
        <EmptyState
          icon={Trophy}
          title="Нет активных турниров"
          text="Создайте первый турнир для начала работы"
        >
          {newTournament}
        </EmptyState>
      ),
    },
    {
      id: 'archive',
      label: archiveSize === undefined ? 'Архив' : `Архив (${archiveSize})`,
      content: <Archive onOpen={(id) => openTab.open('results', { tournament: id })} />,
    },
    { id: 'templates', label: 'Шаблоны', content: <TemplatesTab /> },
  ]
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Турниры" caption="Управление турнирами клуба">
        {newTournament}
      </SectionHeading>
      <PanelTabs
        tabs={tabs}
        label="Турниры"
        value={openTab.details.list}
        onChange={(list) => openTab.setDetails({ list })}
      />
      <TournamentModal
        open={editor.isOpen}
        onOpenChange={editor.close}
        tournament={editor.subject ?? null}
        onTournamentUpdate={loadTournaments}
      />
    </Stack>
  )
}
