import { NumberInput, type NumberInputProps } from '@mantine/core'
import { useState } from 'react'

/** The largest number that a column of the database holds. */
const LARGEST = 2_147_483_647

export interface DecimalInputProps extends Omit<NumberInputProps, 'value' | 'onChange'> {
  value: number | '' | null
  /** An emptied field is 0. */
  onChange: (value: number) => void
  /** What a typed text is worth. */
  parse?: (typed: string | number) => number
}

/**
 * Shows what is being typed as it was typed; the value that was made of it, say the usual one for an emptied
 * field, appears on leaving. The range only guides the spin buttons.
 */
export function DecimalInput({ value, onChange, parse = Number, ...props }: DecimalInputProps) {
  const [typed, setTyped] = useState<string | number>()
  const take = (next: string | number) => {
    setTyped(next)
    onChange(parse(next) || 0)
  }
  return (
    <NumberInput
      inputMode="decimal"
      allowedDecimalSeparators={['.', ',']}
      allowNegative={false}
      clampBehavior="none"
      thousandSeparator=" "
      isAllowed={({ floatValue = 0 }) => Math.abs(floatValue) <= LARGEST}
      {...props}
      value={typed ?? value ?? ''}
      onChange={take}
      onPaste={(event) => {
        // The kit would take the comma of a copied 0,25 for nothing, and make 25 of it.
        const copied = Number(event.clipboardData.getData('text').replace(/\s/g, '').replace(',', '.'))
        event.preventDefault()
        if (Number.isFinite(copied)) take(parse(copied))
      }}
      onFocus={(event) => event.currentTarget.select()}
      onBlur={() => setTyped(undefined)}
    />
  )
}
