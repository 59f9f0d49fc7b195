/*
 * Leads a player to a seat in two views of one dialog: a list of seats, then the amount to bring.
 * A seat pressed at the table skips the list, and a seat that somebody else takes in the meantime
 * brings it back. Limits and presets come from the helpers in amounts.ts, and onConfirm receives
 * the seat and the amount. The choices are kept here and set anew at each opening.
 */
import { Button, UnstyledButton } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { type BuyInLimits, buyInPresets, buyInRange, usualBuyIn } from './amounts.ts'
import { ChipAmount, diamonds } from './ChipAmount.tsx'
import classes from './Seating.module.css'

interface SeatBuyInDialogProps extends BuyInLimits {
  isOpen: boolean
  onClose: () => void
  onConfirm: (seat: number, amount: number) => void
  /** The one that was pressed at the table. */
  selectedSeat: number | null
  /**
   * Seats are counted from 0 here and in onConfirm; the texts add 1.
   */
  occupiedSeats: readonly number[]
  maxSeats?: number
  /** The seats of the button and both blinds, in this order. */
  positions?: readonly (number | null)[]
  /** What somebody can do who has too few diamonds. */
  ways?: ReactNode
}

/**
 * In the same order as positions, so an index in one fits the other. With positions [3, 4, 5],
 * seat 4 is found at 1 and marked "SB". A seat listed twice gets the first name, and one that
 * isn't listed gets none.
 */
const POSITIONS = ['BTN', 'SB', 'BB']

/** Where to sit down, and with how many chips. */
export function SeatBuyInDialog(props: SeatBuyInDialogProps) {
  const { isOpen, onClose, onConfirm, selectedSeat, occupiedSeats, maxSeats = 6, positions = [] } = props
  const [wasOpen, setWasOpen] = useState(false)
  const [seat, setSeat] = useState(selectedSeat)
  const [isChoosing, setIsChoosing] = useState(false)
  const [chosen, setChosen] = useState(0)
  // Each opening begins with what is so now, not with what was chosen last time.
  if (isOpen !== wasOpen) {
    // Has to follow isOpen on closing as well, or the next opening would go unnoticed.
    setWasOpen(isOpen)
    if (isOpen) {
      setSeat(selectedSeat)
      // Compared with null because seat 0 is a real seat.
      setIsChoosing(selectedSeat === null)
      setChosen(props.minBuyIn)
    }
  }

  /** Somebody else was quicker. */
  const isLost = isOpen && seat !== null && occupiedSeats.includes(seat)
  const range = buyInRange(props)
  const isShort = props.playerBalance < props.minBuyIn
  // With too few diamonds the button still names the minimum, but stays disabled because that
  // exceeds the balance. Otherwise the balance is the cap: 2000 chosen with 1500 at hand gives
  // 1500.
  const amount = isShort ? props.minBuyIn : Math.min(chosen, props.playerBalance)
  // Choosing from the list also sets the amount back to the usual one. "Продолжить" keeps both the
  // seat and the amount.
  const take = (free: number) => {
    setSeat(free)
    setChosen(usualBuyIn(props))
    setIsChoosing(false)
  }
  // isLost is worked out on each render, so this also interrupts a player who is already setting
  // the amount. Past this point seat is a number, which the second view and onConfirm rely on.
  if (isChoosing || seat === null || isLost)
    return (
      <Modal opened={isOpen} onClose={onClose} size="24rem" title="Выберите место">
        <div className={classes.dialog}>
          {isLost && (
            <p role="alert" className={classes.refusal}>
              Место #{seat + 1} уже занято
            </p>
          )}
          <p>Выберите свободное место за столом</p>
          <div className={classes.seats}>
            {Array.from({ length: maxSeats }, (_, one) => {
              // Taken seats stay in the list but can't be pressed, so take is called with free
              // ones.
              const isTaken = occupiedSeats.includes(one)
              return (
                <UnstyledButton
                  // biome-ignore lint/suspicious/noArrayIndexKey: seats are numbers
                  key={one}
                  disabled={isTaken}
                  aria-pressed={one === seat}
                  onClick={() => take(one)}
                >
                  {isTaken ? 'Занято' : `Место ${one + 1}`}
                  <small>{POSITIONS[positions.indexOf(one)]}</small>
                </UnstyledButton>
              )
            })}
          </div>
          <p>
            {maxSeats - occupiedSeats.length} из {maxSeats} мест свободно
          </p>
          <Button disabled={seat === null || isLost} onClick={() => setIsChoosing(false)}>
            Продолжить
          </Button>
        </div>
      </Modal>
    )
  return (
    <Modal opened={isOpen} onClose={onClose} size="24rem" title="Сумма входа">
      <div className={classes.dialog}>
        <div className={classes.line}>
          <span>
            Место <b>#{seat + 1}</b>
          </span>
          <Button variant="subtle" size="sm" onClick={() => setIsChoosing(true)}>
            Изменить
          </Button>
        </div>
        {!isShort && (
          <ChipAmount
            amount={amount}
            onChange={setChosen}
            range={range}
            presets={buyInPresets(props)}
            bigBlind={props.bigBlind}
          />
        )}
        <div className={classes.line}>
          <span>Ваш баланс</span>
          <b>{diamonds(props.playerBalance)}</b>
        </div>
        {isShort && (
          <>
            <p role="alert" className={classes.refusal}>
              Недостаточно алмазов для входа
            </p>
            {props.ways}
          </>
        )}
        <Button
          size="lg"
          disabled={amount < range.min || amount > props.playerBalance}
          onClick={() => onConfirm(seat, amount)}
        >
          Сесть за стол • {diamonds(amount)}
        </Button>
      </div>
    </Modal>
  )
}
