import { UnstyledButton } from '@mantine/core'
import type { ReactNode } from 'react'
import { useCurrentInView } from '../scrolling/use-current-in-view.ts'
import { formatNumber } from '../text/format.ts'
import classes from './Choices.module.css'

export interface ChoicesProps<Value> {
  /** What is chosen here, for screen readers. */
  label: string
  options: readonly { value: Value; label: ReactNode; count?: number; icon?: ReactNode }[]
  /** A set where several may be chosen at once. */
  value: Value | ReadonlySet<Value>
  onChange: (value: Value) => void
}

/** What leaves nothing out is no filter, so it doesn't stand out as one. */
const isAll = (value: string | number | null) => !value || value === 'all'

/** One of a few, in a single line that scrolls sideways where it is too long: the usual filter above a list. */
export function Choices<Value extends string | number | null>(props: ChoicesProps<Value>) {
  const { label, options, value: chosen, onChange } = props
  const isChosen = (value: Value) => (chosen instanceof Set ? chosen.has(value) : value === chosen)
  const strip = useCurrentInView<HTMLFieldSetElement>(chosen instanceof Set ? undefined : String(chosen))
  return (
    <fieldset ref={strip} className={classes.choices} aria-label={label}>
      {options.map(({ value, label, count, icon }) => (
        <UnstyledButton
          key={value}
          aria-pressed={isChosen(value)}
          data-all={isAll(value) || undefined}
          onClick={() => onChange(value)}
        >
          {icon}
          {label} {count !== undefined && <span className="figures">{formatNumber(count)}</span>}
        </UnstyledButton>
      ))}
    </fieldset>
  )
}
