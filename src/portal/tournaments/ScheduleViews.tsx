/*
 * Shows one schedule in three tabs: grouped cards in a chosen order, finished tournaments, and a
 * month. The open tab comes from the address through `useTabInAddress`, and filters, order and
 * search come from the page's `choice`, so switching tabs keeps them. The schedule and the month
 * draw `shown` through the same `cards` function, while the results pass only the club and the
 * search text to `FinishedView`. Changes made in any tab go back through `choice.change`.
 */
import { type ReactNode, Suspense } from 'react'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { TournamentCard } from '@/tournament/schedule/cards/TournamentCard.tsx'
import { ClubChoices } from '@/tournament/schedule/filters/ClubChoices.tsx'
import { ScheduleFilters } from '@/tournament/schedule/filters/ScheduleFilters.tsx'
import type { ListedTournament } from '@/tournament/schedule/queries.ts'
import { TournamentGroups } from '@/tournament/schedule/TournamentGroups.tsx'
import { ViewSwitch } from '@/tournament/schedule/ViewSwitch.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { PlainSelect } from '@/ui/inputs/PlainSelect.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { ORDERS, orderTournaments } from './order.ts'
import classes from './ScheduleViews.module.css'
import type { ScheduleChoice } from './use-schedule-choice.ts'
import { SHARED_BY_VIEWS, VIEWS } from './views.ts'

/** On phones players read the word that their chats use. */
const PHONE_FORMAT_LABELS = { freezeout: 'Freezeout' }

/**
 * Both views are imported on demand, so each is rendered inside a Suspense that shows waiting rows
 * until its code is there.
 */
const FinishedView = lazyPart(() => import('./FinishedView.tsx'))
const TournamentMonth = lazyPart(() => import('@/tournament/schedule/TournamentMonth.tsx'))

interface ScheduleViewsProps {
  /**
   * The unfiltered list, which the filters and the club choices need: built from `shown`, they
   * would lose the options that the current choice hides.
   */
  tournaments: readonly ListedTournament[]
  /** Those that the filters have left. */
  shown: readonly ListedTournament[]
  mine: number | undefined
  choice: ScheduleChoice
  onOpen: (tournament: ListedTournament) => void
}

/** The same tournaments as a list and in a month, and those that are over; narrowed by the same choices. */
export function ScheduleViews({ tournaments, shown, mine, choice, onOpen }: ScheduleViewsProps) {
  // The two questions are asked separately: the format labels and the card detail depend on the
  // desktop, the view switch on the phone.
  const isWide = useScreen('desktop')
  const isPhone = useScreen('phone')
  const openTab = useTabInAddress(VIEWS, { around: SHARED_BY_VIEWS })
  const { filter, order, chooseOrder, sought, change } = choice
  const formatLabels = isWide ? undefined : PHONE_FORMAT_LABELS
  // Passed as the child of both `TournamentGroups` and `TournamentMonth`, which call it with their
  // own rows. `isFirst` compares by identity with `rows[0]`, so it marks the first card of each
  // set of rows, not of the whole schedule.
  const cards = (rows: readonly ListedTournament[]) => (
    <CardGrid items={rows}>
      {(tournament) => (
        <TournamentCard
          tournament={tournament}
          formatLabels={formatLabels}
          isFirst={tournament === rows[0]}
          isDetailed={isWide}
          onClick={() => onOpen(tournament)}
        />
      )}
    </CardGrid>
  )
  // Shows `filter.sought`, which follows each keystroke. The `sought` taken from `choice` waits
  // for a pause in the typing, and a field bound to it would lag behind the keys. The empty string
  // keeps the input controlled while nothing is sought.
  const search = (what = 'Поиск турнира') => (
    <SearchField
      label={what}
      placeholder={`${what}...`}
      value={filter.sought ?? ''}
      onChange={(sought) => change({ sought })}
    />
  )
  // False on other screens, which React renders as nothing, so it can be placed in the filters and
  // the results without another check.
  const viewSwitch = isPhone && (
    <ViewSwitch
      views={VIEWS.map(({ id, label, icon }) => ({ value: id, label, icon }))}
      value={openTab.tab.id}
      onChange={openTab.open}
    />
  )
  // The parameter hides the outer `order`: here it is the control to show, not the chosen value.
  // The calendar calls this without it, as days arrange its tournaments and the sort isn't applied
  // there.
  const filters = (order?: ReactNode) => (
    <div className={classes.filters}>
      <ScheduleFilters
        tournaments={tournaments}
        mine={mine}
        filter={filter}
        onChange={change}
        formatLabels={formatLabels}
        search={search()}
        order={order}
      >
        {viewSwitch}
      </ScheduleFilters>
    </div>
  )
  // The keys have to match the ids in `VIEWS`, because each tab looks up its content by id. A new
  // view needs an entry in both.
  const content = {
    schedule: (
      <>
        {filters(<PlainSelect label="Порядок" options={ORDERS} value={order} onChange={chooseOrder} />)}
        <TournamentGroups tournaments={orderTournaments(shown, order)} filter={filter} onChange={change}>
          {cards}
        </TournamentGroups>
      </>
    ),
    results: (
      <>
        <div className={classes.filters}>
          <div className={classes.find}>
            {search('Поиск турнира или игрока')}
            {viewSwitch}
          </div>
          <ClubChoices
            tournaments={tournaments}
            clubId={filter.clubId ?? null}
            onChange={(clubId) => change({ clubId })}
          />
        </div>
        <Suspense fallback={<WaitingRows />}>
          <FinishedView clubId={filter.clubId ?? undefined} sought={sought} />
        </Suspense>
      </>
    ),
    calendar: (
      <>
        {filters()}
        <Suspense fallback={<WaitingRows />}>
          <TournamentMonth tournaments={shown}>{cards}</TournamentMonth>
        </Suspense>
      </>
    ),
  }
  return (
    <div className={classes.views}>
      <PanelTabs
        label="Вид"
        value={openTab.tab.id}
        onChange={(id) => openTab.open(id as keyof typeof content)}
        tabs={VIEWS.map(({ id, label, icon }) => ({ id, label, icon, content: content[id] }))}
      />
    </div>
  )
}
