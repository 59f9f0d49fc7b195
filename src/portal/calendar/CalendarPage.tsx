/*
 * Puts the calendar together: it reads a month of events and the clubs, narrows the events by the
 * filter and groups them by day. Grid, side panel and caption draw on that same narrowed list, so
 * their counts agree, while the filter panel gets the full one. Month and chosen day come from the
 * address, and `turn` and `choose` change them for the grid and the panel alike. The side panel is
 * left out when there are neither data nor a read under way.
 */
import { Button, Collapse } from '@mantine/core'
import dayjs from 'dayjs'
import { SlidersHorizontal } from 'lucide-react'
import { useId, useMemo, useState } from 'react'
import { isClubGone } from '@/club/gone-clubs.ts'
import { useToday } from '@/core/device/use-now.ts'
import { groupBy } from '@/core/group-by.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useGoneFromAddress } from '@/core/site/in-address.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { TournamentInAddress } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import { dayOf } from '@/tournament/schedule/filters/filters.ts'
import { useMonthInAddress } from '@/tournament/schedule/month-in-address.ts'
import { MonthGrid } from '@/ui/calendar/MonthGrid.tsx'
import { toDateKey } from '@/ui/calendar/month.ts'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { ColourDots } from '@/ui/marks/ColourDots.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber, TOURNAMENTS } from '@/ui/text/format.ts'
import { CalendarAside } from './CalendarAside.tsx'
import { CalendarDayCell } from './CalendarDayCell.tsx'
import { CalendarFilters } from './CalendarFilters.tsx'
import classes from './CalendarPage.module.css'
import { countFilters, filterEvents } from './events.ts'
import { type CalendarClub, type CalendarEvent, useCalendarClubs, useCalendarMonth } from './queries.ts'
import { useCalendarFilter } from './use-calendar-filter.ts'

/**
 * Stands in until the month is read, so the filtering and grouping below need no case of their own
 * for missing data.
 */
const NO_EVENTS: readonly CalendarEvent[] = []
/**
 * One lasting array: a new `[]` on each render would change the dependency of the club map below
 * and rebuild it every time.
 */
const NO_CLUBS: readonly CalendarClub[] = []

/** The tournaments of all clubs, month by month. */
export default function CalendarPage() {
  const { t } = useTranslation()
  // `ofDay` is a ref here and goes to the panel's heading. The panel's own `ofDay` prop is
  // something else: the list of the chosen day's events.
  const { month, day, ofDay, turn, choose } = useMonthInAddress()
  const query = useCalendarMonth(month)
  const events = query.data ?? NO_EVENTS
  const clubsQuery = useCalendarClubs()
  const { data: knownClubs } = clubsQuery
  // Covers the time before the clubs are read; the caption looks at `knownClubs` instead, so it
  // doesn't report zero clubs too early.
  const clubs = knownClubs ?? NO_CLUBS
  const { filter, change } = useCalendarFilter()
  // Takes the chosen ids, not the known clubs, since a club that is gone can be found only in the
  // filter. It gets the whole query and not just the list of clubs.
  const gone = [...filter.clubs].filter((id) => isClubGone(clubsQuery, id))
  // Takes out the gone clubs and leaves the other choices alone: {a, b} with b gone becomes {a}.
  // The new set is built from the filter, which isn't altered in place.
  useGoneFromAddress(gone.length > 0, t('clubs.gone'), () =>
    change({ clubs: new Set([...filter.clubs].filter((id) => !gone.includes(id))) }),
  )
  const today = useToday()
  // Only says whether the panel is unfolded. Filters stay in force while it is closed, so the
  // button shows their number and stays highlighted.
  const [isFiltering, setIsFiltering] = useState(false)
  const filtersId = useId()

  // Filtering comes before grouping, so a day whose events are all filtered out has no entry in
  // `byDay` and gets no marks in the grid.
  const shown = filterEvents(events, filter)
  // The keys from `dayOf` have to be written the same way as those from `toDateKey`, which the
  // grid and the panel use for lookup; otherwise each day would seem empty.
  const byDay = groupBy(shown, dayOf)
  // Built once per list of clubs, because `clubOf` is called for every event in the cells and
  // cards.
  const clubById = useMemo(() => new Map(clubs.map((club) => [club.id, club])), [clubs])
  // Undefined for an event whose club isn't in the map, also while the clubs are still being read.
  // Cells and cards then go without a colour.
  const clubOf = ({ clan_id }: CalendarEvent) => clubById.get(clan_id ?? '')
  const filters = countFilters(filter)
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'calendar' }}
      top={
        <>
          <SectionHeading
            level={1}
            title={t('calendar.title')}
            caption={
              query.data && knownClubs
                ? `${t('common.tournaments')}: ${formatNumber(shown.length)} · ${t('common.clubs')}: ${formatNumber(clubs.length)}`
                : '\u00A0'
            }
          >
            <Button
              variant={isFiltering || filters ? 'light' : 'default'}
              leftSection={<SlidersHorizontal size={18} aria-hidden />}
              aria-expanded={isFiltering}
              aria-controls={filtersId}
              onClick={() => setIsFiltering(!isFiltering)}
            >
              {t('calendar.filters')} {filters > 0 && `(${filters})`}
            </Button>
            <Button variant="default" onClick={() => turn(dayjs())}>
              {t('calendar.todayBtn')}
            </Button>
          </SectionHeading>
          <Collapse id={filtersId} expanded={isFiltering} keepMounted={false}>
            <CalendarFilters events={events} clubs={clubs} filter={filter} onChange={change} />
          </Collapse>
        </>
      }
      aside={
        (query.data || query.isFetching) && (
          <CalendarAside
            isRead={Boolean(query.data)}
            events={shown}
            month={month}
            onTurn={turn}
            day={day}
            ofDay={day && (byDay.get(toDateKey(day)) ?? [])}
            onDay={choose}
            clubOf={clubOf}
            headingRef={ofDay}
          />
        )
      }
    >
      {!query.data && <Unread query={query} waiting={null} />}
      <MonthGrid
        today={today}
        isLarge
        month={month}
        onTurn={turn}
        selected={day}
        onSelect={choose}
        names={{
          months: t('calendar.months'),
          weekdays: t('calendar.weekdays'),
        }}
        marksOf={(date) => {
          // Undefined on a day without events, and the cell gets no marks at all. With events, the
          // cell gets a spoken count, a hint with one name per line, and the dots and names to
          // draw.
          const held = byDay.get(toDateKey(date))
          return (
            held && {
              about: counted(held.length, TOURNAMENTS),
              hint: held.map(({ name }) => name).join('\n'),
              marks: <CalendarDayCell events={held} colourOf={(event) => clubOf(event)?.primary_color} />,
            }
          )
        }}
      />
      {clubs.length > 0 && (
        <p className={classes.legend}>
          Клубы:
          {clubs.map(({ id, name, primary_color }) => (
            <span key={id}>
              <ColourDots colours={[primary_color]} /> {name}
            </span>
          ))}
        </p>
      )}
      <TournamentInAddress />
    </PublicPage>
  )
}
