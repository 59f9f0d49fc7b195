/*
 * Offers boxes to tick before one's turn and reports the choice to its parent, which holds it. A
 * choice is stored with the hand and the amount it was made for, so that isStillMeant can tell
 * whether it still applies. Ticking another box replaces the last one, and unticking reports null.
 */
import { Check } from 'lucide-react'
import { formatCompactChips } from '../../table-kit/amounts.ts'
import classes from './ActionPanel.module.css'
import { type Due, isStillMeant, type PreAction, type PreChoice } from './pre-action.ts'
import { useReadTime } from './use-read-time.ts'

interface PreActionsProps {
  due: Due
  choice: PreChoice | null
  onChange: (choice: PreChoice | null) => void
}

/** What to do as soon as the turn comes; one thing at most. */
export function PreActions({ due, choice, onChange }: PreActionsProps) {
  const { callAmount, myStack, handId } = due
  // While this is false a press is dropped in onChange, since aria-disabled alone doesn't stop a
  // checkbox.
  const isRead = useReadTime(callAmount)
  // A choice that no longer applies is only drawn as unticked; the parent still holds it.
  const chosen = choice && isStillMeant(choice, due) ? choice.kind : null
  // Call needs an amount the stack can cover: with 300 due and a stack of 200 the box is gone, and
  // Call Any remains. There `satisfies` keeps the pair a tuple.
  const boxes: [PreAction, string][] = [
    ['fold', 'Fold'],
    ['check', 'Check/Fold'],
    ...(callAmount > 0 && callAmount <= myStack
      ? [['call', `Call ${formatCompactChips(callAmount)}`] satisfies [PreAction, string]]
      : []),
    ['callAny', 'Call Any'],
  ]
  return (
    <div className={classes.ahead}>
      {boxes.map(([kind, label]) => (
        <PreActionCheckbox
          key={kind}
          label={label}
          variant={kind}
          checked={kind === chosen}
          // Not `disabled`, which would take the focus away with each raise.
          aria-disabled={!isRead}
          onChange={(isChosen) => isRead && onChange(isChosen ? { kind, handId, callAmount } : null)}
        />
      ))}
    </div>
  )
}

interface PreActionCheckboxProps {
  label: string
  variant: PreAction
  checked: boolean
  'aria-disabled': boolean
  onChange: (isChosen: boolean) => void
}

/**
 * The tick comes from `checked` alone, so after a dropped press the box goes back to what it was.
 */
const PreActionCheckbox = ({ label, variant, onChange, ...input }: PreActionCheckboxProps) => (
  <label className={classes.box} data-variant={variant}>
    <input type="checkbox" {...input} onChange={(event) => onChange(event.currentTarget.checked)} />
    <i aria-hidden>{input.checked && <Check size={12} strokeWidth={3} />}</i>
    {label}
  </label>
)
