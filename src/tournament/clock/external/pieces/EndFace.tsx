/*
 * Draws the closing screen of a tournament. The status picks the title and decides whether places
 * are shown at all; the entries then give the winner and the runners-up, and the counts add a last
 * line if they are there.
 */
import { Trophy } from 'lucide-react'
import type { CSSProperties } from 'react'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { formatRps } from '../../../record/money.ts'
import type { Tournament } from '../../../record/queries.ts'
import { isFinished, isOver } from '../../../record/statuses.ts'
import { getPlace, sortByPlace } from '../../../seating/ending/places.ts'
import type { Entry } from '../../../seating/queries.ts'
import type { Counts } from '../use-external-timer-data.ts'
import classes from './EndFace.module.css'

const SHOWN_PLACES = 3

interface EndFaceProps {
  tournament: Tournament
  entries: readonly Entry[]
  counts: Counts | undefined
}

/** Nobody looks for the time any more, but for who has won. */
export function EndFace({ tournament, entries, counts }: EndFaceProps) {
  const hasWinner = isFinished(tournament.status)
  // The last title is for a status that is neither finished nor over.
  const title = hasWinner ? 'Турнир завершён' : isOver(tournament.status) ? 'Турнир отменён' : 'Турнир прошёл'
  // Entries without a place are dropped before the sorting, and the cut comes after it: five
  // placed entries give one winner and two others. For any other status the list is empty, winner
  // is undefined and the title stands alone.
  const [winner, ...others] = hasWinner ? sortByPlace(entries.filter(getPlace)).slice(0, SHOWN_PLACES) : []
  return (
    <main className={classes.end}>
      <section className={classes.card}>
        <h2>{title}</h2>
        {winner && (
          <>
            <Trophy className={classes.trophy} aria-hidden />
            <p className={classes.winner} style={{ '--length': nameOf(winner).length } as CSSProperties}>
              {nameOf(winner)}
            </p>
            <p className={classes.title}>Победитель</p>
            <ol className={classes.others}>
              {others.map((entry) => (
                <li key={entry.id}>
                  <span>{getPlace(entry)} место</span> {nameOf(entry)}
                </li>
              ))}
            </ol>
            {counts && (
              <p className={classes.field}>
                {counted(counts.eliminated, PLAYERS)} · {formatRps(counts.rpsPool)}
              </p>
            )}
          </>
        )}
      </section>
    </main>
  )
}

/**
 * Serves both the text and its --length, so a player without a name is measured by the 9
 * characters of the substitute.
 */
const nameOf = ({ player }: Entry) => player?.name ?? 'Без имени'
