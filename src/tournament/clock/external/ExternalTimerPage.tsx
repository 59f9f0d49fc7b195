/*
 * Turns the tournamentId of the query string into one of four views: a notice that nothing is
 * chosen, the running clock, a notice that the tournament is not found, or a waiting face. The id
 * is checked in the outer component, so the data hook in the inner one is mounted only with a
 * valid id. From there the answer of the hook alone decides the view.
 */
import { Button, Loader } from '@mantine/core'
import { MonitorX } from 'lucide-react'
import { Link, useSearchParams } from 'react-router'
import { isUuid } from '@/core/is-uuid.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import classes from './ExternalTimerPage.module.css'
import { ExternalTimerScreen } from './ExternalTimerScreen.tsx'
import { useExternalTimerData } from './use-external-timer-data.ts'

/** The clock of one tournament on a screen in the hall, named by its address. */
export default function ExternalTimerPage() {
  const [address] = useSearchParams()
  const tournamentId = address.get('tournamentId')
  if (!isUuid(tournamentId))
    return <NoTournament title="Турнир не выбран" text="Откройте часы из списка турниров клуба." />
  // The key remounts the screen when the address names another tournament, so no hook state of the
  // previous one is carried over.
  return <TournamentScreen key={tournamentId} tournamentId={tournamentId} />
}

function TournamentScreen({ tournamentId }: { tournamentId: string }) {
  const { tournament, timer, entries, counts, isUnanswered } = useExternalTimerData(tournamentId)
  if (tournament && timer)
    return <ExternalTimerScreen tournament={tournament} timer={timer} entries={entries} counts={counts} />
  // Only null means not found. An undefined tournament, or one whose timer is not there yet, falls
  // through to the waiting face.
  if (tournament === null)
    return (
      <NoTournament
        title="Турнир не найден"
        text="Его нет, или он ещё не опубликован: до начала его часы видит тот, кто вошёл и проводит его."
      />
    )
  return <Waiting reason={isUnanswered ? 'Турнир не открывается. Проверьте адрес и подключение.' : ''} />
}

const NoTournament = (reason: { title: string; text: string }) => (
  <EmptyState full icon={MonitorX} {...reason}>
    <Button component={Link} to="/club-admin?tab=tournaments">
      К списку турниров
    </Button>
  </EmptyState>
)

/** Stays until the tournament is there; nobody stands at this screen to press anything. */
const Waiting = ({ reason }: { reason: string }) => (
  <div className={classes.waiting} role="status">
    <div className={classes.spinner}>
      <Loader size="5rem" />
      <Loader size="3rem" color="gray" className={classes.inner} />
    </div>
    <h1 className={classes.title}>Загрузка турнира</h1>
    <p className={classes.reason}>{reason}</p>
  </div>
)
