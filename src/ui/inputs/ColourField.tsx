import { ColorInput, type ColorInputProps, convertHsvaTo, isColorValid, parseColor } from '@mantine/core'
import { useState } from 'react'
import { isColour } from '../theme/colour.ts'

interface ColourFieldProps extends Omit<ColorInputProps, 'value' | 'onChange'> {
  /** `#rrggbb`, or empty for none. */
  value: string
  onChange: (colour: string) => void
}

/** The colour that a text names in the form in which colours are stored. */
function readColour(text: string): string | undefined {
  const typed = text.trim()
  if (!typed || isColour(typed)) return typed
  return isColorValid(typed) ? convertHsvaTo('hex', parseColor(typed)) : undefined
}

/** A colour that is picked or typed. Half of one stays in the field: it can't be stored. */
export function ColourField({ value, onChange, ...input }: ColourFieldProps) {
  const [text, setText] = useState(value)
  const [seen, setSeen] = useState(value)
  // Something else than the typing has changed it.
  if (value !== seen) {
    setSeen(value)
    if (readColour(text) !== value) setText(value)
  }
  const change = (next: string) => {
    setText(next)
    const colour = readColour(next)
    if (colour !== undefined) onChange(colour)
  }
  return <ColorInput {...input} value={text} onChange={change} />
}
