/*
 * Shows the published tournaments in two sections, the live ones above the rest, each under its
 * own heading. The query's state decides whether waiting rows, the empty notice or the sections
 * appear. Pressing a line opens its id through the address hook, and the details component at the
 * end reads the same address to show the dialog.
 */
import { CalendarDays } from 'lucide-react'
import { useTranslation } from '@/core/texts/texts.ts'
import { isLive } from '@/tournament/record/statuses.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import classes from './PublishedTournaments.module.css'
import { useTournaments } from './queries.ts'
import { TournamentInAddress } from './TournamentInAddress.tsx'
import { TournamentLine } from './TournamentLine.tsx'
import { useTournamentInAddress } from './tournament-address.ts'

/** What is being played and what comes next; of one club when it is named. */
export function PublishedTournaments({ clubId }: { clubId?: string }) {
  const { t } = useTranslation()
  const query = useTournaments(clubId)
  // Only `open` is used here; closing is left to the details component, which calls the same hook.
  const details = useTournamentInAddress()
  const none = (
    <EmptyState icon={CalendarDays} title={t('start.noTournaments')} text={t('start.noTournamentsHint')} />
  )
  // Both filters ask `isLive`, one negated, so a tournament stands in exactly one section. A
  // section without rows drops out together with its heading.
  return (
    <QueryState query={query} empty={none} waiting={<WaitingRows />}>
      {(tournaments) => (
        <>
          {[
            { title: t('start.live'), rows: tournaments.filter(({ status }) => isLive(status)) },
            { title: t('start.upcoming'), rows: tournaments.filter(({ status }) => !isLive(status)) },
          ]
            .filter(({ rows }) => rows.length)
            .map(({ title, rows }) => (
              <section key={title} className={classes.group}>
                <SectionHeading title={title} />
                <ul>
                  {rows.map((tournament) => (
                    <TournamentLine
                      key={tournament.id}
                      tournament={tournament}
                      hidesClub={Boolean(clubId)}
                      onClick={() => details.open(tournament.id)}
                    />
                  ))}
                </ul>
              </section>
            ))}
          <TournamentInAddress tournaments={tournaments} />
        </>
      )}
    </QueryState>
  )
}
