import { JsonInput } from '@mantine/core'
import { useState } from 'react'

interface JsonFieldProps {
  label: string
  placeholder?: string
  description?: string
  rows?: number
  value: object | null
  /** The last text that could be read; null when the field is empty. */
  onChange: (value: object | null) => void
}

const write = (value: object | null) => (value ? JSON.stringify(value, null, 2) : '')

function read(text: string): object | null | undefined {
  if (!text.trim()) return null
  try {
    const value = JSON.parse(text)
    return value && typeof value === 'object' ? value : undefined
  } catch {
    return undefined
  }
}

/** JSON typed by hand: half-finished text stays as it is and is marked, and only what can be read goes on. */
export function JsonField({ value, onChange, rows = 6, ...input }: JsonFieldProps) {
  const [text, setText] = useState(() => write(value))
  const [seen, setSeen] = useState(value)
  // Something else than the typing has changed it.
  if (value !== seen) {
    setSeen(value)
    if (write(value) !== write(read(text) ?? null)) setText(write(value))
  }
  const isReadable = read(text) !== undefined
  const change = (next: string) => {
    setText(next)
    const parsed = read(next)
    if (parsed !== undefined) onChange(parsed)
  }
  return (
    <JsonInput
      {...input}
      rows={rows}
      value={text}
      onChange={change}
      formatOnBlur
      error={!isReadable && 'Это ещё не JSON: проверьте скобки, кавычки и запятые'}
    />
  )
}
