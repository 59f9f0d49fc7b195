/*
 * Draws two cards from one list of tournaments: the nearest ones to come, and how the list divides
 * among formats. The first depends on the current time, the second counts the whole list whatever
 * its status. A card with nothing to show is left out, so an empty schedule brings no bare
 * headings. A click on a row hands the whole tournament back to the parent, which decides how to
 * open it.
 */
import { Progress, Text } from '@mantine/core'
import { useNow } from '@/core/device/use-now.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { formatName } from '@/tournament/record/formats.ts'
import { isToCome } from '@/tournament/record/play-order.ts'
import { FieldBar } from '@/tournament/schedule/cards/FieldBar.tsx'
import { formatField } from '@/tournament/schedule/facts.ts'
import { formatsOf } from '@/tournament/schedule/filters/filters.ts'
import type { ListedTournament } from '@/tournament/schedule/queries.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'
import { CLUB_DESK_FORMAT_LABELS } from './format-labels.ts'
import classes from './ScheduleAside.module.css'

const NEXT = 5

function Day({ start }: { start: string }) {
  // The short date is taken as day and month parted by a space. The month may be missing from the
  // split, hence the optional call, and loses its first dot: "янв." would become "янв".
  const [day, month] = formatShortDate(start).split(' ')
  return (
    <span className={classes.day}>
      <b>{day}</b>
      {month?.replace('.', '')}
    </span>
  )
}

interface ScheduleAsideProps {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
}

/** What comes next, and what is played how often. */
export function ScheduleAside({ tournaments, onOpen }: ScheduleAsideProps) {
  const now = useNow()
  // The filter keeps the order of the list, so these are the nearest five only if the caller
  // passes tournaments by start time. `slice` comes after the filter; the other way round, games
  // already begun would use up the five places.
  const next = tournaments.filter((one) => isToCome(one, now)).slice(0, NEXT)
  const formats = formatsOf(tournaments)
  return (
    <>
      {next.length > 0 && (
        <Card title="Ближайшие">
          <RowList rows={next}>
            {(tournament) => (
              <Row
                key={tournament.id}
                leading={<Day start={tournament.start_time} />}
                title={tournament.name}
                caption={
                  <>
                    <span>{formatTime(tournament.start_time)}</span>
                    <span className={classes.fee}>{formatRubles(entryFee(tournament))}</span>
                    <div className={classes.field}>
                      <FieldBar tournament={tournament} />
                      {formatField(tournament)} {tournament.max_players ? 'мест' : ''}
                    </div>
                  </>
                }
                onClick={() => onOpen(tournament)}
              />
            )}
          </RowList>
        </Card>
      )}
      {formats.length > 0 && (
        <Card title="Форматы">
          {formats.map((format) => {
            // The bar shows a format's share of the whole list, not of the largest format: 3 of 8
            // tournaments give 37.5, rounded to 38. Since each share is rounded by itself, the
            // bars need not add up to exactly 100.
            const count = tournaments.filter((one) => one.tournament_format === format).length
            return (
              <div key={format}>
                <Text size="sm" display="flex" style={{ justifyContent: 'space-between' }}>
                  <span>{CLUB_DESK_FORMAT_LABELS[format] ?? formatName(format)}</span>
                  <b className="figures">{count}</b>
                </Text>
                <Progress value={Math.round((100 * count) / tournaments.length)} size="sm" aria-hidden />
              </div>
            )
          })}
        </Card>
      )}
    </>
  )
}
