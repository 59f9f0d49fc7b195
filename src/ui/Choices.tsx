import { UnstyledButton } from '@mantine/core'
import classes from './Choices.module.css'

interface ChoicesProps<Value> {
  /** What is chosen here, for screen readers. */
  label: string
  options: readonly { value: Value; label: string; count?: number }[]
  value: Value
  onChange: (value: Value) => void
}

/** One of a few, in a single line that scrolls sideways where it is too long: the usual filter above a list. */
export const Choices = <Value extends string | number | null>(props: ChoicesProps<Value>) => (
  <fieldset className={classes.choices} aria-label={props.label}>
    {props.options.map(({ value, label, count }) => (
      <UnstyledButton key={value} aria-pressed={value === props.value} onClick={() => props.onChange(value)}>
        {label}
        {count !== undefined && <span className="figures"> {count}</span>}
      </UnstyledButton>
    ))}
  </fieldset>
)
