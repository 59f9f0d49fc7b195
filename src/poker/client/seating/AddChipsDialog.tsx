/*
 * Asks how many chips to add to a seated player's stack. topUpRange works out from the props what
 * may be added, ChipAmount lets the player choose within it, and the button passes the seat and
 * the amount to onConfirm. The choice lives in this component and starts afresh when the dialog
 * opens; closing is left to the parent.
 */
import { Button } from '@mantine/core'
import { useState } from 'react'
import { BuyDiamondsButton } from '@/profile/wallet/PurchaseInAddress.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { topUpPresets, topUpRange } from './amounts.ts'
import { ChipAmount, diamonds } from './ChipAmount.tsx'
import classes from './Seating.module.css'

interface AddChipsDialogProps {
  isOpen: boolean
  onClose: () => void
  onConfirm: (seat: number, amount: number) => void
  currentSeat: number
  currentStack: number
  maxBuyIn: number
  playerBalance: number
  bigBlind: number
}

/**
 * The first offer in big blinds: with a big blind of 10 it is 200 chips, if the range allows as
 * many.
 */
const USUAL_BLINDS = 20

/** More chips for a stack, between two hands. */
export function AddChipsDialog(props: AddChipsDialogProps) {
  const { isOpen, onClose, onConfirm, currentSeat, currentStack, playerBalance, bigBlind } = props
  const range = topUpRange(props)
  const [wasOpen, setWasOpen] = useState(false)
  const [chosen, setChosen] = useState(0)
  // Setting state while rendering makes React render again before it shows anything, so the amount
  // of the last visit never flashes up. The comparison is needed to stop this from looping.
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen)
    setChosen(USUAL_BLINDS * bigBlind)
  }
  // Capped on each render, so the offer follows a balance or stack that changes while the dialog
  // is open. An offer of 200 with room for 150 becomes 150. It isn't raised to the minimum; below
  // that the button is disabled.
  const amount = Math.min(chosen, range.max)
  return (
    <Modal opened={isOpen} onClose={onClose} size="24rem" title="Докупка фишек">
      <div className={classes.dialog}>
        <div className={classes.box}>
          <div className={classes.line}>
            <span>Текущий стек:</span>
            <b>{diamonds(currentStack)}</b>
          </div>
          <div className={classes.line}>
            <span>Ваш баланс:</span>
            <b>{diamonds(playerBalance)}</b>
          </div>
        </div>
        <ChipAmount
          amount={amount}
          onChange={setChosen}
          range={range}
          presets={topUpPresets(bigBlind, range)}
          bigBlind={bigBlind}
          sign="+"
        />
        <div className={classes.line}>
          <span>Новый стек:</span>
          <b>{diamonds(currentStack + amount)}</b>
        </div>
        {range.max < range.min && (
          <p role="alert" className={classes.refusal}>
            {playerBalance < range.min
              ? 'Недостаточно алмазов для докупки'
              : `За этим столом докупают до ${diamonds(props.maxBuyIn)} в стеке`}
          </p>
        )}
        {playerBalance < range.min && <BuyDiamondsButton />}
        <Button
          size="lg"
          disabled={amount < range.min || amount > range.max}
          onClick={() => onConfirm(currentSeat, amount)}
        >
          Докупить +{diamonds(amount)}
        </Button>
      </div>
    </Modal>
  )
}
