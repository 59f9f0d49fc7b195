/*
 * Lets the player set an amount of chips by buttons, slider or presets, and shows it in diamonds
 * and in big blinds. It keeps no state: the parent passes the amount in and gets each new one
 * through onChange.
 */
import { ActionIcon, Slider, UnstyledButton } from '@mantine/core'
import { Minus, Plus } from 'lucide-react'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { Preset, Range } from './amounts.ts'
import classes from './Seating.module.css'

interface ChipAmountProps {
  amount: number
  onChange: (amount: number) => void
  range: Range
  presets: readonly Preset[]
  /** The step, and what the amount is compared with. */
  bigBlind: number
  /** Stands before it: what is added to a stack. */
  sign?: string
}

/** A balance that isn't known yet limits nothing, and isn't named. */
export const diamonds = (amount: number) => `${Number.isFinite(amount) ? formatNumber(amount) : '…'} 💎`

/** How many diamonds become chips. */
export function ChipAmount({ amount, onChange, range, presets, bigBlind, sign = '' }: ChipAmountProps) {
  // The maximum can lie at or below the minimum, when too little can be added or paid. The slider
  // is then disabled and its end is set to min + 1, so that its track still has a length.
  const { min, max } = range
  // At least 1, because the slider steps by it and the amount is divided by it. The result is
  // rounded: 250 with a big blind of 20 shows 13 BB.
  const step = Math.max(1, bigBlind)
  // A step that would leave the range is dropped, not shortened: at 995 with a step of 10 and a
  // maximum of 1000, the plus button does nothing.
  const move = (next: number) => next >= min && next <= max && onChange(next)
  return (
    <div className={classes.amount}>
      <div className={classes.steps}>
        <ActionIcon variant="default" aria-label="Меньше" data-stepper onClick={() => move(amount - step)}>
          <Minus size={18} aria-hidden />
        </ActionIcon>
        <output>
          <b>
            {sign}
            {diamonds(amount)}
          </b>
          {formatNumber(Math.round(amount / step))} BB
        </output>
        <ActionIcon variant="default" aria-label="Больше" data-stepper onClick={() => move(amount + step)}>
          <Plus size={18} aria-hidden />
        </ActionIcon>
      </div>
      <Slider
        {...byHandle}
        thumbLabel="Сумма"
        label={null}
        size="lg"
        thumbSize={24}
        min={min}
        max={Math.max(min + 1, max)}
        step={step}
        disabled={max <= min}
        value={amount}
        onChange={onChange}
      />
      <div className={classes.ends}>
        <span>{diamonds(min)}</span>
        <span>{diamonds(max)}</span>
      </div>
      {presets.length > 0 && (
        <div className={classes.presets}>
          {presets.map((preset) => (
            <UnstyledButton
              key={preset.label}
              aria-pressed={preset.amount === amount}
              onClick={() => onChange(preset.amount)}
            >
              {preset.label}
            </UnstyledButton>
          ))}
        </div>
      )}
    </div>
  )
}
