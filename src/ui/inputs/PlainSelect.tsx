/*
 * Puts the browser's native select into the kit's input frame. The caller holds the state: a
 * choice goes out through `onChange`, and `value` coming back decides what is shown.
 */
import { Input } from '@mantine/core'
import { ChevronsUpDown } from 'lucide-react'

interface PlainSelectProps<Value extends string> {
  label: string
  /**
   * Values double as React keys, so no two options may share one.
   */
  options: readonly { value: Value; label: string }[]
  value: Value
  onChange: (value: Value) => void
}

/** One of several, chosen in the device's own list: nothing more is loaded for it. */
export const PlainSelect = <Value extends string>(props: PlainSelectProps<Value>) => (
  <Input
    component="select"
    size="md"
    pointer
    rightSection={<ChevronsUpDown size={16} aria-hidden />}
    rightSectionPointerEvents="none"
    aria-label={props.label}
    value={props.value}
    onChange={({ target }) => props.onChange(target.value as Value)}
  >
    {props.options.map(({ value, label }) => (
      <option key={value} value={value}>
        {label}
      </option>
    ))}
  </Input>
)
