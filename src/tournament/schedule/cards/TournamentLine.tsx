/*
 * Lays one tournament out as a list item in three parts: start, name with fee and fill, and the
 * entry button. The name is what opens the details, while `EntryButton` works out its own step, so
 * the two presses stay apart.
 */
import { useToday } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { formatRubles, formatTime } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { formatField } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { nameDay } from '../start-time.ts'
import { EntryButton } from './EntryButton.tsx'
import { FieldBar } from './FieldBar.tsx'
import classes from './TournamentLine.module.css'

interface TournamentLineProps {
  tournament: ListedTournament
  /** Opens the details. */
  onClick: () => void
}

/** A tournament that takes entries: when first, then what and how full it is, the order in which a player decides. */
export function TournamentLine({ tournament, onClick }: TournamentLineProps) {
  const { i18n } = useTranslation()
  const today = useToday()
  // The percentage below is rounded and capped at 100, but `FieldBar` compares the unrounded
  // share. 62 entries of 69 read as 90%, while the bar, at 89.86, hasn't turned red yet. Without a
  // limit neither is drawn.
  const { name, start_time, max_players, counts } = tournament
  const start = new Date(start_time)
  return (
    <li className={classes.row}>
      <div className={classes.when}>
        <span className="display">{formatTime(start)}</span>
        <small>{nameDay(start, i18n.language, today)}</small>
      </div>
      <div className={classes.what}>
        <h3>
          <PressArea onClick={onClick}>{name}</PressArea>
        </h3>
        <p>
          <b>{formatRubles(entryFee(tournament))}</b>
          <span>{formatField(tournament)}</span>
          {max_players ? (
            <span>{Math.min(100, Math.round((100 * counts.entries) / max_players))}%</span>
          ) : null}
        </p>
        <FieldBar tournament={tournament} />
      </div>
      <div className={classes.entry}>
        <EntryButton tournament={tournament} isInList />
      </div>
    </li>
  )
}
