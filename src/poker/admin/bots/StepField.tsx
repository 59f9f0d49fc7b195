/*
 * Draws a whole number input between a minus and a plus; the caller owns the value and hears of
 * the next one through `onChange`.
 */
import { ActionIcon } from '@mantine/core'
import { Minus, Plus } from 'lucide-react'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import classes from './Controls.module.css'

interface StepFieldProps {
  label: string
  value: number
  onChange: (value: number) => void
  min: number
  max: number
  step: number
}

/** A number that is typed or moved by steps, which end at its range. */
export function StepField({ label, value, onChange, min, max, step }: StepFieldProps) {
  // `next` is worked out while drawing and already held to the range: from 150 with a step of 100
  // and a minimum of 100, minus gives 100, not 50. At an end the same value is reported again.
  const button = (name: string, Icon: typeof Plus, next: number) => (
    <ActionIcon
      variant="default"
      aria-label={`${label}: ${name}`}
      data-stepper
      onClick={() => onChange(next)}
    >
      <Icon size={18} aria-hidden />
    </ActionIcon>
  )
  return (
    <div className={classes.step}>
      {button('меньше', Minus, Math.max(min, value - step))}
      <WholeNumberInput label={label} hideControls min={min} max={max} value={value} onChange={onChange} />
      {button('больше', Plus, Math.min(max, value + step))}
    </div>
  )
}
