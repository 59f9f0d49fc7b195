/*
 * Lists the first prizes and the number of players left. A prize with an amount shows that alone
 * in bold, with its percentage and any points or tickets in small print; without an amount, the
 * bold text holds the rest.
 */
import { formatPrize, type Prize } from '../../../tournaments/prizes.ts'
import { TvPlace } from './TvPlace.tsx'
import classes from './TvPrizes.module.css'

interface TvPrizesProps {
  payoutPositions: readonly Prize[]
  /**
   * Also decides which places are open: with 4 left, places 1 to 4 are marked and 5 and 6 are not.
   */
  playersRemaining: number
}

const SHOWN_PLACES = 6

/** What is still played for; the places that nobody has taken yet stand out. */
export const TvPrizes = ({ payoutPositions, playersRemaining }: TvPrizesProps) => (
  <section className={classes.prizes}>
    <h3>Призовые места</h3>
    <ol>
      {payoutPositions.slice(0, SHOWN_PLACES).map(({ position, percentage, ...won }) => (
        <li key={position} data-open={position <= playersRemaining || undefined}>
          <TvPlace place={position} />
          <span>место</span>
          <b>{formatPrize(won.amount ? { ...won, points: 0, tickets: 0 } : won)}</b>
          {won.amount > 0 && (
            <small>
              {[`${percentage}%`, formatPrize({ ...won, amount: 0 })].filter(Boolean).join(' + ')}
            </small>
          )}
        </li>
      ))}
    </ol>
    <p>
      Осталось игроков: <b className="display">{playersRemaining}</b>
    </p>
  </section>
)
