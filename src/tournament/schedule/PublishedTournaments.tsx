import { CalendarDays } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useTournaments } from '@/tournament/schedule/tournaments-list.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, FailedState, WaitingRows } from '@/ui/States.tsx'
import classes from './PublishedTournaments.module.css'
import { TournamentRow } from './TournamentLine.tsx'

/** What is being played and what comes next; of one club when it is named. */
export function PublishedTournaments({ clubId }: { clubId?: string }) {
  const { t } = useTranslation()
  const { tournaments, loading, error, refetch } = useTournaments()
  const shown = tournaments.filter((tournament) => !clubId || tournament.clan_id === clubId)

  if (loading) return <WaitingRows />
  if (error && !shown.length) return <FailedState onRetry={refetch} />
  if (!shown.length) {
    return (
      <EmptyState icon={CalendarDays} title={t('start.noTournaments')} text={t('start.noTournamentsHint')} />
    )
  }
  const isRunning = ({ status }: { status: string }) => status === 'running'
  const groups = [
    { title: t('start.live'), rows: shown.filter(isRunning) },
    { title: t('start.upcoming'), rows: shown.filter((tournament) => !isRunning(tournament)) },
  ]
  return groups
    .filter(({ rows }) => rows.length)
    .map(({ title, rows }) => (
      <section key={title} className={classes.group}>
        <SectionHeading title={title} />
        <ul>
          {rows.map((tournament) => (
            <TournamentRow key={tournament.id} tournament={tournament} hidesClub={Boolean(clubId)} />
          ))}
        </ul>
      </section>
    ))
}
