import { NumberInput, type NumberInputProps } from '@mantine/core'
import { type SyntheticEvent, useRef, useState } from 'react'
import { readNumber } from './typed-number.ts'

/** The largest number that a column of the database holds. */
const LARGEST = 2_147_483_647

export interface DecimalInputProps extends Omit<NumberInputProps, 'value' | 'onChange'> {
  value: number | '' | null
  /** An emptied field is 0. */
  onChange: (value: number) => void
  /** What a typed text is worth; undefined when it says no number. */
  parse?: (typed: string | number) => number | undefined
}

/**
 * Shows what is being typed as it was typed; the value that was made of it, say the usual one for an emptied
 * field, appears on leaving. The range only guides the spin buttons.
 */
export function DecimalInput({ value, onChange, parse = readNumber, ...props }: DecimalInputProps) {
  const [typed, setTyped] = useState<string | number>()
  /** Phones' keyboards put a number together and insert the whole of it again with each digit: nothing may move meanwhile. */
  const [isComposing, setIsComposing] = useState(false)
  const found = useRef('')
  /** What is typed replaces the number, unless a first digit has done so already, or the person is in the next field by now. */
  const selectFound = (field: HTMLInputElement) =>
    setTimeout(() => document.activeElement === field && field.value === found.current && field.select())
  const take = (next: string | number) => {
    setTyped(next)
    onChange(parse(next) ?? 0)
  }
  /** The kit would take the comma of 0,25 that comes in one piece for nothing, and make 25 of it. */
  const takeWhole = (event: SyntheticEvent, text: string) => {
    const number = parse(text)
    event.preventDefault()
    if (number !== undefined) take(number)
  }
  return (
    <NumberInput
      inputMode="decimal"
      allowedDecimalSeparators={['.', ',']}
      allowNegative={false}
      clampBehavior="none"
      // What was typed has been read already; the kit would make 55 of 55,000.
      trimLeadingZeroesOnBlur={false}
      thousandSeparator={isComposing ? '' : ' '}
      isAllowed={({ floatValue = 0 }) => Math.abs(floatValue) <= LARGEST}
      {...props}
      value={typed ?? value ?? ''}
      onChange={take}
      onCompositionStart={() => setIsComposing(true)}
      onCompositionEnd={() => setIsComposing(false)}
      onPaste={(event) => takeWhole(event, event.clipboardData.getData('text'))}
      onBeforeInput={(event) => {
        // Dictated, or offered by the keyboard.
        if (event.data && event.data.length > 1) takeWhole(event, event.data)
      }}
      // The kit calls `onFocus` a moment later, and after a tap on the unit it sets the cursor before that once more.
      onFocusCapture={({ currentTarget }) => {
        found.current = currentTarget.value
        selectFound(currentTarget)
      }}
      onFocus={({ currentTarget }) => selectFound(currentTarget)}
      onBlur={() => {
        setTyped(undefined)
        setIsComposing(false)
      }}
    />
  )
}
