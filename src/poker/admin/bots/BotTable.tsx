/*
 * Draws one poker table as a card: its name, a mark while a hand is on, how many seats are taken,
 * and a row for each player. The table data says who sits where, and `view` adds what this
 * manager's bots know: whose turn it is and who is connected, both looked up by player id. The
 * caller decides who may be removed and what removal does, so cash tables and tournaments share
 * the same card.
 */
import { ActionIcon, Badge } from '@mantine/core'
import { PlugZap, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { type ConsoleSeatRow, type ConsoleTableRow, isLeaving } from '../queries.ts'
import classes from './BotTable.module.css'
import type { BotView } from './bot-runtime.ts'

interface BotTableProps {
  table: ConsoleTableRow
  view: BotView
  caption?: ReactNode
  /** What a stack is called, and what follows each. */
  stack: readonly [heading: string, unit: string]
  /** What the cross at the end of a row does. */
  removal: string
  /**
   * Asked for seats whose player isn't already leaving. A leaving player gets a note in place of
   * the cross, so removal can't be asked for twice from here.
   */
  isRemovable: (seat: ConsoleSeatRow) => boolean
  onRemove: (seat: ConsoleSeatRow) => void
  /** For tables of which one is chosen. */
  isSelected?: boolean
  onClick?: () => void
}

/** A table with its players; marks whose turn it is, and whom a bot of this manager plays. */
export function BotTable(props: BotTableProps) {
  // What remains in `press` is `isSelected` and `onClick`, which go straight to the card. A caller
  // that gives neither gets a card that is just read.
  const { table, view, caption, stack, removal, isRemovable, onRemove, ...press } = props
  const { name, seats, max_players } = table
  // Seats count from zero in the data and from one on the screen, so seat 0 is drawn as 1.
  // `data-acting` becomes `undefined` when it isn't the player's turn, because React would write
  // out `false` as text and a style that asks whether the attribute exists would still match.
  return (
    <Card
      title={name}
      caption={caption}
      actions={
        <>
          {table.current_hand_id && (
            <Badge color="live" leftSection={<LiveDot />}>
              Игра
            </Badge>
          )}
          <span className="figures">
            {seats.length}/{max_players}
          </span>
        </>
      }
      {...press}
    >
      {seats.length ? (
        <PlainTable>
          <thead>
            <tr>
              <th>#</th>
              <th>Игрок</th>
              <th data-figure>{stack[0]}</th>
              <th aria-label={removal} />
            </tr>
          </thead>
          <tbody className={classes.seats}>
            {seats.map((seat) => (
              <tr key={seat.id} data-acting={view.acting.has(seat.player_id) || undefined}>
                <td>{seat.seat_number + 1}</td>
                <td>
                  {seat.player.name} {view.connected.has(seat.player_id) && <Connected />}
                </td>
                <td data-figure>
                  {formatNumber(seat.stack)}
                  {stack[1]}
                </td>
                <td data-figure>
                  {isLeaving(table, seat.player_id) ? (
                    <small>после раздачи</small>
                  ) : (
                    isRemovable(seat) && (
                      <ActionIcon
                        title={removal}
                        aria-label={`${removal}: ${seat.player.name}`}
                        onClick={() => onRemove(seat)}
                      >
                        <X size={18} />
                      </ActionIcon>
                    )
                  )}
                </td>
              </tr>
            ))}
          </tbody>
        </PlainTable>
      ) : (
        <p className={classes.empty}>Нет игроков за столом</p>
      )}
    </Card>
  )
}

/** Marks a player whom a bot of this manager plays. */
export const Connected = () => (
  <PlugZap size={14} className={classes.connected} role="img" aria-label="Бот подключён" />
)
