/*
 * Draws the buttons of one's turn and turns presses into acts for onAct. Raising takes two
 * presses: the first opens the sizer, the second confirms the amount shown. The parent holds that
 * amount and the act that was sent, while only the open sizer is remembered here. ProActionPanel
 * gives this component the turn as its key, so each new turn mounts it afresh, with the sizer shut
 * and the focus placed anew.
 */
import { Zap } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { formatCompactChips } from '../../table-kit/amounts.ts'
import classes from './ActionPanel.module.css'
import { PokerActionButton } from './PokerActionButton.tsx'
import { RaiseSizer } from './RaiseSizer.tsx'
import { fitRaise, type RaiseRange } from './raise-sizes.ts'
import { useReadTime } from './use-read-time.ts'
import type { TurnAct } from './use-sent-action.ts'

interface TurnActionsProps {
  canCheck: boolean
  callAmount: number
  currentBet: number
  pot: number
  myStack: number
  range: RaiseRange
  /** The total on the slider, which stays from one turn to the next. */
  raise: number
  onRaiseChange: (total: number) => void
  onAct: (act: TurnAct, total?: number) => void
  /** The button that was pressed and waits for its answer. */
  sent?: TurnAct
  disabled: boolean
  showPotOdds: boolean
}

/**
 * Keys that aren't listed give undefined, which steer takes as nothing to do.
 */
const STEP_BY_KEY: Record<string, number> = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1 }

/** The buttons of one's own turn; each keeps its place, whatever is due. */
export function TurnActions(props: TurnActionsProps) {
  // Call is barred when it costs more than the stack, which leaves All-In. Raise can't be opened
  // when the least raise is above the highest, but once the sizer is open that no longer bars
  // Confirm.
  const { canCheck, callAmount, currentBet, pot, myStack, range, onRaiseChange, onAct, sent } = props
  const [isSizing, setIsSizing] = useState(false)
  const group = useRef<HTMLDivElement>(null)
  const isRead = useReadTime(group)
  // A press is refused while nothing can be sent, while an act waits for its answer, and until
  // useReadTime allows it. The waiting act bars all the buttons, so a second one can't follow the
  // first.
  const disabled = props.disabled || Boolean(sent) || !isRead
  // The total may have been kept from an earlier turn with another range. It is fitted in each
  // render, so the button shows the same amount that confirm sends.
  const raise = fitRaise(props.raise, range)

  // Whoever plays by keyboard is at the buttons when his turn comes, unless he is doing something else.
  useEffect(() => {
    // With nothing focused the active element is usually the body, for which closest finds
    // nothing, and the group takes the focus. Inside a field, a button or a dialog the focus is
    // left alone.
    const isElsewhere = document.activeElement?.closest('a, button, input, select, textarea, [role="dialog"]')
    if (!isElsewhere) group.current?.focus({ preventScroll: true })
  }, [])

  const confirm = () => {
    // Shutting the sizer changes the label back from Confirm; the amount stays on the button for
    // as long as the raise is marked as sent.
    setIsSizing(false)
    onAct('raise', raise)
  }
  const steer = (event: KeyboardEvent) => {
    // With the sizer shut the arrows keep their usual work, and no amount changes unseen.
    if (!isSizing) return
    if (event.key === 'Escape') setIsSizing(false)
    const steps = STEP_BY_KEY[event.key]
    // A key that a control inside has already dealt with arrives with its default prevented;
    // taking it here too would move the amount twice.
    if (!steps || event.defaultPrevented) return
    // Keeps the arrows from scrolling the page as well.
    event.preventDefault()
    onRaiseChange(fitRaise(raise + steps * range.step, range))
  }
  // The share of the pot after the call: 50 to call into 150 is 50 of 200, so 25%. The floor of 1
  // avoids dividing by zero when both are 0.
  const odds = Math.round((100 * callAmount) / Math.max(1, pot + callAmount))
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: arrows change the amount wherever the focus is among the buttons
    <div ref={group} className={classes.turn} tabIndex={-1} onKeyDown={steer}>
      {isSizing ? (
        <RaiseSizer
          amount={raise}
          onChange={onRaiseChange}
          range={range}
          pot={pot}
          onClose={() => setIsSizing(false)}
        />
      ) : (
        <p className={classes.stack}>Стек: {formatCompactChips(myStack)}</p>
      )}
      <fieldset className={classes.row} aria-label="Ваш ход">
        <PokerActionButton
          label="Fold"
          variant="fold"
          disabled={disabled}
          isSent={sent === 'fold'}
          onClick={() => onAct('fold')}
        />
        {canCheck ? (
          <PokerActionButton
            label="Check"
            variant="check"
            disabled={disabled}
            isSent={sent === 'check'}
            onClick={() => onAct('check')}
          />
        ) : (
          <PokerActionButton
            label="Call"
            subLabel={formatCompactChips(callAmount) + (props.showPotOdds ? ` · ${odds}%` : '')}
            variant="call"
            disabled={disabled || callAmount > myStack}
            isSent={sent === 'call'}
            onClick={() => onAct('call')}
          />
        )}
        <PokerActionButton
          label={isSizing ? 'Confirm' : currentBet > 0 ? 'Raise' : 'Bet'}
          subLabel={isSizing || sent === 'raise' ? formatCompactChips(raise) : undefined}
          variant="raise"
          isActive={isSizing}
          disabled={disabled || (!isSizing && range.minRaise > range.maxRaise)}
          isSent={sent === 'raise'}
          onClick={isSizing ? confirm : () => setIsSizing(true)}
        />
        <PokerActionButton
          label="All-In"
          icon={<Zap size={16} aria-hidden />}
          variant="allin"
          flex={0.8}
          disabled={disabled}
          isSent={sent === 'allin'}
          onClick={() => onAct('allin')}
        />
      </fieldset>
    </div>
  )
}
