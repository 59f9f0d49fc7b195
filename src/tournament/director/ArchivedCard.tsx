import { Badge } from '@mantine/core'
import { formatDate, formatMoney } from '@/ui/format.ts'
import { entryFee } from '../record/fields.ts'
import { isFinished } from '../record/statuses.ts'
import type { Tournament } from './queries.ts'
import classes from './TournamentCard.module.css'

export function ArchivedCard({ tournament }: { tournament: Tournament }) {
  return (
    <article className={classes.card} data-archived>
      <div className={classes.top}>
        <Badge variant="default">Архив</Badge>
      </div>
      <div>
        <div className={classes.name}>{tournament.name}</div>
        <div className={classes.when}>{formatDate(tournament.start_time)}</div>
      </div>
      <dl className={classes.figures}>
        <div>
          <dt>Взнос</dt>
          <dd>{formatMoney(entryFee(tournament))}</dd>
        </div>
        <div>
          <dt>Статус</dt>
          <dd>{isFinished(tournament.status) ? 'Завершён' : tournament.status}</dd>
        </div>
      </dl>
    </article>
  )
}
