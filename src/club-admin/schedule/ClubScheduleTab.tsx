/*
 * Draws the club's schedule from a single plan. The tab reads the live list and the current time,
 * planSchedule sorts the tournaments into groups, and Plan spreads those groups over the figures,
 * the week, the nearest tournament, the undated ones, the upcoming list and the month calendar.
 * The week and the calendar ask the same plan.onDay for their days, so they can't disagree about a
 * date.
 */
import { Alert } from '@mantine/core'
import dayjs from 'dayjs'
import { CalendarX2 } from 'lucide-react'
import { useNow, useToday } from '@/core/device/use-now.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { weekOf } from '@/ui/calendar/month.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { counted, formatDateTime, formatRubles, formatTime, plural, TOURNAMENTS } from '@/ui/text/format.ts'
import { NoTournaments } from '../NoTournaments.tsx'
import type { ClubPanel } from '../panel.ts'
import { useClubTournamentList } from '../queries.ts'
import classes from './ClubScheduleTab.module.css'
import { MonthCalendar } from './MonthCalendar.tsx'
import { ScheduleDayCell } from './ScheduleDayCell.tsx'
import { type DatedTournament, daysUntil, planSchedule, type Schedule } from './schedule.ts'
import { UpcomingTournamentRow } from './UpcomingTournamentRow.tsx'

/** What the club plays now, this week and later; it only shows. */
export default function ClubScheduleTab({ clubId, openTab }: ClubPanel) {
  const list = useClubTournamentList(clubId)
  // The plan is computed anew on each render, so a new value of now moves a tournament that has
  // just started out of the upcoming ones.
  const now = useNow()
  return (
    <div className={classes.tab}>
      <SectionHeading level={1} title="Расписание" caption="Оперативное планирование турниров" />
      <QueryState query={list}>
        {(tournaments) => <Plan plan={planSchedule(tournaments, new Date(now))} openTab={openTab} />}
      </QueryState>
    </div>
  )
}

/**
 * Gives an empty string for an empty list, which lets the caller put its own words there with ||.
 */
const namesOf = (tournaments: readonly { name: string }[]) => tournaments.map(({ name }) => name).join(', ')

/**
 * Expects groups that are already filtered and sorted, and decides just how to show them. The
 * nearest tournament also stays the first row of the upcoming list.
 */
function Plan({ plan, openTab }: { plan: Schedule } & Pick<ClubPanel, 'openTab'>) {
  const week = weekOf(dayjs())
  // Undefined when nothing is upcoming; the accent card is then left out. Since upcoming is sorted
  // by start, its first element is the soonest.
  const [nearest] = plan.upcoming
  const { undated } = plan
  return (
    <>
      <Figures
        items={[
          ['Сейчас идут', plan.running.length, namesOf(plan.running) || 'Нет активных'],
          [
            'Сегодня',
            plan.today.length,
            plan.today.map(({ start_time }) => formatTime(start_time)).join(', ') || 'Нет турниров',
          ],
          ['Ближайшие 7 дней', plan.in7Days, `${plan.in30Days} за 30 дней`],
          ['Ср. в неделю', plan.perWeek.toFixed(1), `${plan.completed} завершено всего`],
        ]}
      />
      <section>
        <SectionHeading
          title="Эта неделя"
          caption={`${week[0]?.format('D MMM')} — ${week[6]?.format('D MMM')}`}
        />
        <ol className={classes.week}>
          {week.map((day) => (
            <ScheduleDayCell key={day.valueOf()} day={day} tournaments={plan.onDay(day)} />
          ))}
        </ol>
      </section>
      {nearest && <NearestTournament tournament={nearest} />}
      {undated.length > 0 && (
        <Alert
          color="warning"
          icon={<CalendarX2 />}
          title={`${counted(undated.length, TOURNAMENTS)} без даты`}
        >
          {namesOf(undated)}
        </Alert>
      )}
      <section>
        <SectionHeading title="Предстоящие турниры" caption={counted(plan.upcoming.length, TOURNAMENTS)} />
        {plan.upcoming.length ? (
          <RowList rows={plan.upcoming}>
            {(tournament) => <UpcomingTournamentRow key={tournament.id} tournament={tournament} />}
          </RowList>
        ) : (
          <NoTournaments openTab={openTab} title="Нет запланированных турниров" />
        )}
      </section>
      <MonthCalendar onDay={plan.onDay} />
    </>
  )
}

const DAYS = ['день', 'дня', 'дней'] as const

/**
 * Counts down in calendar days, not hours: at 23:00 a tournament that starts at 01:00 is one day
 * away.
 */
function NearestTournament({ tournament }: { tournament: DatedTournament }) {
  const { name, start, counts, max_players } = tournament
  // Upcoming tournaments start after now, so the count begins at 0. Zero is falsy and chooses
  // «Сегодня» below instead of a number.
  const days = daysUntil(start.toDate(), new Date(useToday()))
  // The last fact is false until somebody has entered. After that 8 entries read «8/10» with a
  // limit of 10, and plain «8» without one.
  const facts = [
    'Ближайший турнир',
    formatDateTime(start.toDate()),
    formatRubles(entryFee(tournament)),
    counts.entries > 0 && `${counts.entries}${max_players ? `/${max_players}` : ''}`,
  ]
  return (
    <Card
      tone="accent"
      title={name}
      caption={<FactLine facts={facts} />}
      actions={
        <div className={classes.countdown}>
          {days ? (
            <>
              <strong className="display">{days}</strong> {plural(days, DAYS)}
            </>
          ) : (
            <strong className="display">Сегодня</strong>
          )}
        </div>
      }
    />
  )
}
