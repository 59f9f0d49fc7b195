import { DecimalInput, type DecimalInputProps } from './DecimalInput.tsx'
import { readWholeNumber } from './typed-number.ts'

/** For counts, chips and points. */
export const WholeNumberInput = (props: Omit<DecimalInputProps, 'parse'>) => (
  <DecimalInput inputMode="numeric" allowDecimal={false} {...props} parse={readWholeNumber} />
)
