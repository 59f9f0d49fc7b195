import type { Tournament } from '../record/queries.ts'
import { TournamentStatusBadge } from '../record/TournamentStatusBadge.tsx'
import classes from './ActiveTournament.module.css'

/** Reminds in the sidebar which tournament all tabs are about. */
export const ActiveTournament = ({ tournament: { name, status } }: { tournament: Tournament }) => (
  <div className={classes.tournament}>
    <small>Активный турнир</small>
    <strong>{name}</strong>
    <TournamentStatusBadge status={status} />
  </div>
)
