/*
 * Shows the online tournaments with their totals, a search and pages, and opens the dialogs that
 * belong to them. The sought text and the page decide which tournaments are queried. Which dialog
 * is open is kept through useInAddress under four separate keys, and a row of the list opens one
 * by passing its tournament id. The dialogs sit beside the list and not in its rows, so they do
 * not depend on the row staying on the page.
 */
import { Button, Stack } from '@mantine/core'
import { Bot } from 'lucide-react'
import { useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import { useOnlineTournament } from '../../tournaments/queries.ts'
import { PAGE } from '../queries.ts'
import { CreateTournament } from './create/CreateTournament.tsx'
import { useHeldTournaments, useTournamentTotals } from './queries.ts'
import { TournamentEntriesDialog } from './TournamentEntriesDialog.tsx'
import { TournamentLevelsDialog } from './TournamentLevelsDialog.tsx'
import { TournamentList } from './TournamentList.tsx'

/**
 * Both bot tools are imported on demand, which keeps their code out of this screen's own chunk.
 * Each module's default export is unpacked because optional is given a function that yields the
 * component itself.
 */
const CashBotManager = optional(async () => (await import('../bots/CashBotManager.tsx')).default)
const TournamentTestMode = optional(async () => (await import('../bots/TournamentTestMode.tsx')).default)

/** All online tournaments: made, started, led and paid out here. */
export default function OnlineTournamentsAdmin() {
  const search = useSearchInAddress()
  // The page is tied to the sought text and not to what is being typed, the same text that the
  // query below uses.
  const [page, turnTo] = usePage(search.sought)
  const tournaments = useHeldTournaments(search.sought, page)
  const totals = useTournamentTotals()
  // For entries, levels and test the value is a tournament id, and null means closed.
  const entries = useInAddress('entries')
  const levels = useInAddress('levels')
  const test = useInAddress('test')
  // The hook has to run on every render, so it gets a string even while no test is open. Test mode
  // waits while the data is undefined, that is not yet loaded, but does open on null, when there
  // is no such tournament, and then has no name to show.
  const tested = useOnlineTournament(test.value ?? '')
  // Holds the fixed word 'cash' and not an id, as the manager of cash bots belongs to no single
  // tournament.
  const cashBots = useInAddress('manager')
  // Until the totals arrive all four are undefined, and formatKnown is left to show that.
  const { total, running, open, prize_pool } = totals.data ?? {}
  // The refresh button gets a promise that covers the list and the totals together. The list's
  // staysPut joins text and page, such as 'spring 2', so it changes when either of them does.
  return (
    <Stack gap="lg">
      <SectionHeading title="Онлайн турниры" caption="Создание и управление турнирами">
        <Button
          variant="default"
          leftSection={<Bot size={18} aria-hidden />}
          onClick={() => cashBots.open('cash')}
        >
          Кэш-боты
        </Button>
        <RefreshButton onClick={() => Promise.all([tournaments.refetch(), totals.refetch()])} />
        <CreateTournament />
      </SectionHeading>
      <Figures
        isAboveList
        items={[
          ['Всего', formatKnown(total)],
          ['Активных', formatKnown(running)],
          ['На регистрации', formatKnown(open)],
          ['Призовой фонд 💎', formatKnown(prize_pool)],
        ]}
      />
      <PagedList found={tournaments.data?.found} size={PAGE} page={page} onPage={turnTo}>
        <SectionHeading level={3} title="Список турниров" />
        <SearchField
          label="Поиск турнира"
          placeholder="Поиск турнира..."
          value={search.typed}
          onChange={search.type}
        />
        <TournamentList
          query={tournaments}
          staysPut={`${search.sought} ${page}`}
          onEntries={entries.open}
          onLevels={levels.open}
          onTest={test.open}
        />
      </PagedList>
      <TournamentEntriesDialog tournamentId={entries.value} onClose={entries.close} />
      <TournamentLevelsDialog tournamentId={levels.value} onClose={levels.close} />
      <OnceOpen isOpen={cashBots.value !== null} onClose={cashBots.close}>
        {cashBots.value && <CashBotManager onClose={cashBots.close} />}
      </OnceOpen>
      <OnceOpen isOpen={test.value !== null} onClose={test.close}>
        {test.value && tested.data !== undefined && (
          <TournamentTestMode
            tournamentId={test.value}
            tournamentName={tested.data?.name ?? ''}
            onClose={test.close}
          />
        )}
      </OnceOpen>
    </Stack>
  )
}
