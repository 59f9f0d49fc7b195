/*
 * Lists the recorded actions of a hand under the street on which they were made, each heading with
 * the boards for that street. Actions know only a seat, so the player is looked up by seat and
 * then named by nameIn. readHandAction supplies the wording, colour, amount and the tone that
 * picks the icon.
 */
import { ArrowUp, Check, Coins, Equal, Flame, type LucideIcon, X } from 'lucide-react'
import type { CSSProperties } from 'react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { STREETS } from '../../table-kit/table-state.ts'
import { CardRow } from '../CardRow.tsx'
import type { HandHistoryItem } from '../hand-record.ts'
import { nameIn } from '../hand-results.ts'
import { boardsOf } from '../replay/replay.ts'
import { HAND_STREET_LABELS, readHandAction } from '../words.ts'
import classes from './HandDetails.module.css'

/**
 * Keyed by the tone from readHandAction; a tone that is not listed gets the check mark.
 */
const ICONS: Partial<Record<string, LucideIcon>> = {
  fold: X,
  call: Equal,
  bet: Coins,
  raise: ArrowUp,
  'all-in': Flame,
}

/** Everything that was done, street by street. */
export function HandActions({ hand }: { hand: HandHistoryItem }) {
  // The order of STREETS sets the order of the sections, and within a street the actions stay as
  // recorded. Streets without actions are dropped.
  const streets = STREETS.map((street) => ({
    street,
    actions: hand.actions.filter(({ phase }) => phase === street),
  })).filter(({ actions }) => actions.length)
  if (!streets.length) return <EmptyState title="Нет записанных действий" />
  // Gives undefined for a seat that nobody in players holds; nameIn then falls back to "Игрок".
  const playerAt = (seat: number) => hand.players.find(({ seatNumber }) => seatNumber === seat)?.playerId
  return (
    <div className={classes.parts}>
      {streets.map(({ street, actions }) => {
        // Asked for by street, since hand.communityCards holds the board of the whole hand.
        const { communityCards, secondBoard } = boardsOf(hand, street)
        return (
          <section key={street}>
            <h3>
              {HAND_STREET_LABELS[street].toUpperCase()}
              <CardRow cards={communityCards} size="xs" />
              <CardRow cards={secondBoard} size="xs" />
            </h3>
            <ol className={classes.actions}>
              {actions.map((action, index) => {
                const { tone, name, colour, amount } = readHandAction(action)
                const Icon = ICONS[tone] ?? Check
                // Seats count from 0 in the record but from 1 on the screen, so seat 0 reads S1.
                // An amount of 0 is not written.
                return (
                  // biome-ignore lint/suspicious/noArrayIndexKey: what was done stays as it was
                  <li key={index}>
                    <Icon size={18} color={colour} aria-hidden />
                    <small>S{action.seatNumber + 1}</small>
                    <span>{nameIn(hand, playerAt(action.seatNumber))}</span>
                    <b style={{ '--tone': colour } as CSSProperties}>{name}</b>
                    {amount > 0 && <span className="figures">{formatNumber(amount)}</span>}
                  </li>
                )
              })}
            </ol>
          </section>
        )
      })}
    </div>
  )
}
