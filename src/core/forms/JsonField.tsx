import { JsonInput } from '@mantine/core'
import { useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'

interface JsonFieldProps {
  label: string
  placeholder?: string
  description?: string
  rows?: number
  value: object | null
  /** The last object that could be read; null when the field is empty. */
  onChange: (value: object | null) => void
}

const write = (value: object | null) => (value ? JSON.stringify(value, null, 2) : '')

function read(text: string): object | null | undefined {
  if (!text.trim()) return null
  try {
    const value = JSON.parse(text)
    return value && typeof value === 'object' && !Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}

/** A JSON object typed by hand: half-finished text stays as it is and is marked, and nothing is sent meanwhile. */
export function JsonField({ value, onChange, rows = 6, ...input }: JsonFieldProps) {
  const [text, setText] = useState(() => write(value))
  const [seen, setSeen] = useState(value)
  // Something else than the typing has changed it.
  if (value !== seen) {
    setSeen(value)
    if (write(value) !== write(read(text) ?? null)) setText(write(value))
  }
  const isReadable = read(text) !== undefined
  useUnsavedWork(!isReadable)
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
      data-unread={!isReadable || undefined}
      error={!isReadable && 'Это ещё не объект JSON: проверьте скобки, кавычки и запятые'}
    />
  )
}
