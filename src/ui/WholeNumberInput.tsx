import { NumberInput, type NumberInputProps } from '@mantine/core'
import { useState } from 'react'
import { wholeNumber } from './whole-number.ts'

/** The largest number that a column of the database holds. */
const LARGEST = 2_147_483_647

interface WholeNumberInputProps extends Omit<NumberInputProps, 'value' | 'onChange'> {
  value: number | '' | null
  /** An emptied field is 0. */
  onChange: (value: number) => void
}

/**
 * Shows what is being typed as it was typed; the value that was made of it, say the usual one for an emptied
 * field, appears on leaving. The range only guides the spin buttons.
 */
export function WholeNumberInput({ value, onChange, ...props }: WholeNumberInputProps) {
  const [typed, setTyped] = useState<string | number>()
  return (
    <NumberInput
      inputMode="numeric"
      allowDecimal={false}
      allowNegative={false}
      clampBehavior="none"
      thousandSeparator=" "
      isAllowed={({ floatValue = 0 }) => Math.abs(floatValue) <= LARGEST}
      {...props}
      value={typed ?? value ?? ''}
      onChange={(next) => {
        setTyped(next)
        onChange(wholeNumber(next))
      }}
      onFocus={(event) => event.currentTarget.select()}
      onBlur={() => setTyped(undefined)}
    />
  )
}
