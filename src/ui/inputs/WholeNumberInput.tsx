import { DecimalInput, type DecimalInputProps } from './DecimalInput.tsx'
import { readWholeNumber } from './typed-number.ts'

/** For counts, chips and points. A fraction may be typed, and is gone on leaving: without its comma 500,5 would be 5005. */
export const WholeNumberInput = (props: Omit<DecimalInputProps, 'parse'>) => (
  <DecimalInput inputMode="numeric" {...props} parse={readWholeNumber} />
)
