import { UnstyledButton } from '@mantine/core'
import { Crown, Ticket } from 'lucide-react'
import { memo } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { CONFIRM, ELIMINATE, type EntryAction, MOVE } from '../../entries/row-actions.ts'
import type { SeatingSeat, TakenSeat } from '../../seats/seats.ts'
import classes from './SeatCard.module.css'

interface SeatCardProps {
  table: number
  seat: SeatingSeat
  isDealer?: boolean
  /** He sits here only since the last plan. */
  hasMoved?: boolean
  isLeader?: boolean
  /** What is said of a free seat. */
  free: string
  /** Opens what can be done with the player. */
  onOpen: (seat: TakenSeat) => void
  /** Does what is needed most without opening anything; gets the entry's id. */
  onAct: (id: string, action: EntryAction) => void
}

/** Drawn anew only when its own seat changes: a large hall has a thousand of them. */
export const SeatCard = memo(function SeatCard(props: SeatCardProps) {
  const { table, seat, isDealer, hasMoved, isLeader, free, onOpen, onAct } = props
  const dealer = isDealer && (
    <span className={classes.dealer} title="Дилер">
      D
    </span>
  )
  if (seat.player_id === undefined)
    return (
      <div className={classes.free}>
        {dealer}
        <span className={classes.number}>{seat.seat_number}</span>
        {free}
      </div>
    )
  const { reg_id, player_id, player_name, avatar_url, stack_bb, status, seat_number, has_ticket } = seat
  const isExpected = status === 'registered'
  return (
    <div
      className={classes.card}
      data-player={player_id}
      data-table={table}
      data-seat={seat_number}
      data-moved={hasMoved || undefined}
      data-waiting={isExpected || undefined}
    >
      <UnstyledButton
        className={classes.player}
        title={isExpected ? `${player_name}: ещё не подтверждён` : player_name}
        onClick={() => onOpen(seat)}
      >
        <span className={classes.number}>{seat_number}</span>
        <PlayerAvatar player={{ id: player_id, name: player_name, avatar_url }} size={26} drawn />
        <span className={classes.stack}>
          {stack_bb} <small>BB</small>
        </span>
        <span className={classes.name}>
          {isLeader && <Crown size={13} aria-label="Чиплидер" />}
          {has_ticket && <Ticket size={13} aria-label="Вход по билету" />}
          {player_name}
        </span>
      </UnstyledButton>
      {dealer}
      {/* A short way for the mouse; the card opens the same for everybody. */}
      <span className={classes.actions} aria-hidden>
        {[MOVE, isExpected ? CONFIRM : ELIMINATE].map(({ action, label, icon: Icon, tone }) => (
          <UnstyledButton
            key={action}
            tabIndex={-1}
            title={label}
            data-tone={tone}
            onClick={() => onAct(reg_id, action)}
          >
            {Icon && <Icon size={15} />}
          </UnstyledButton>
        ))}
      </span>
    </div>
  )
})
