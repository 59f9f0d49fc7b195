/*
 * Puts a whole schedule page together: figures, filters with the view switch beside them, and the
 * tournaments as grouped cards or as a month. The filter and the view come from hooks, and
 * `useNarrowed` turns the full list into the part that both views draw. The same card function
 * serves both, so a tournament looks alike in either.
 */
import { Stack } from '@mantine/core'
import { CalendarDays, LayoutList } from 'lucide-react'
import { type ReactNode, Suspense } from 'react'
import { useChoiceInAddress } from '@/core/site/filter-in-address.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { TournamentCard } from './cards/TournamentCard.tsx'
import { ScheduleFilters } from './filters/ScheduleFilters.tsx'
import { useNarrowed } from './filters/use-narrowed.ts'
import { useScheduleFilter } from './filters/use-schedule-filter.ts'
import type { ListedTournament } from './queries.ts'
import { ScheduleFigures } from './ScheduleFigures.tsx'
import { TournamentGroups } from './TournamentGroups.tsx'
import { ViewSwitch } from './ViewSwitch.tsx'

/**
 * The month's code is loaded when the calendar is first drawn, hence the `Suspense` around it
 * below.
 */
const TournamentMonth = lazyPart(() => import('./TournamentMonth.tsx'))

const VIEWS = [
  { value: 'list', label: 'Список', icon: LayoutList },
  { value: 'calendar', label: 'Календарь', icon: CalendarDays },
] as const

/**
 * The order counts: first the word for the running ones, then the one for the players.
 */
const WIDE_WORDS = ['LIVE', 'Участников'] as const

interface TournamentListProps {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
  /** The club whose own page it is: there everybody knows whose tournaments they are. */
  clubId?: string
  /** How this page calls the formats, where it has words of its own. */
  formatLabels?: Record<string, string>
  /** Between the figures and the choices. */
  children?: ReactNode
}

/** A schedule to choose from: all or one's own, by format, as cards or in a month. */
export function TournamentList(props: TournamentListProps) {
  const { tournaments, onOpen, clubId, formatLabels, children } = props
  const { filter, change } = useScheduleFilter()
  const [view, chooseView] = useChoiceInAddress('view', VIEWS)
  // The filters get the full list, not `shown`, or choosing one format would remove the others
  // from the choices.
  const { shown, mine } = useNarrowed(tournaments, filter, clubId)
  // On a wide screen the running ones are counted among the narrowed list, elsewhere among all.
  // With 3 live of 10 and a filter that leaves 4, 1 of them live, the figure is 1 when wide and 3
  // otherwise; the total stays 10.
  const isWide = useScreen('desktop')
  // Called once for each group or chosen day, so `isFirst` marks the first card of every such set,
  // not of the page.
  const cards = (rows: readonly ListedTournament[]) => (
    <CardGrid items={rows}>
      {(tournament) => (
        <TournamentCard
          tournament={tournament}
          hidesClub={Boolean(clubId)}
          formatLabels={formatLabels}
          isFirst={tournament === rows[0]}
          onClick={() => onOpen(tournament)}
        />
      )}
    </CardGrid>
  )
  return (
    <Stack gap="lg">
      <ScheduleFigures
        all={tournaments}
        live={isWide ? shown : tournaments}
        played={shown}
        mine={mine}
        words={isWide ? WIDE_WORDS : undefined}
      />
      {children}
      <ScheduleFilters
        tournaments={tournaments}
        mine={mine}
        filter={filter}
        onChange={change}
        formatLabels={formatLabels}
      >
        <ViewSwitch views={VIEWS} value={view} onChange={chooseView} />
      </ScheduleFilters>
      {view === 'calendar' ? (
        <Suspense fallback={<WaitingRows />}>
          <TournamentMonth tournaments={shown}>{cards}</TournamentMonth>
        </Suspense>
      ) : (
        <TournamentGroups tournaments={shown} filter={filter} onChange={change}>
          {cards}
        </TournamentGroups>
      )}
    </Stack>
  )
}
