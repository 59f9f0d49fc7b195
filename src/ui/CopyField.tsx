import { ActionIcon, TextInput } from '@mantine/core'
import { Check, Copy } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { copyText } from './clipboard.ts'

const TICK_MS = 2000

interface CopyFieldProps {
  value: string
  label?: string
  description?: string
  /** What is said once it is copied; `null` leaves that to the tick. */
  done?: string | null
}

/** An address to copy: the button answers with a tick. Where browsers refuse, it is marked for copying by hand. */
export function CopyField({ value, label, description, done }: CopyFieldProps) {
  const field = useRef<HTMLInputElement>(null)
  const [isCopied, setIsCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const end = setTimeout(() => setIsCopied(false), TICK_MS)
    return () => clearTimeout(end)
  }, [isCopied])

  const copy = async () => {
    const hasWorked = await copyText(value, done)
    setIsCopied(hasWorked)
    if (!hasWorked) field.current?.focus()
  }
  return (
    <TextInput
      ref={field}
      label={label}
      description={description}
      value={value}
      readOnly
      onFocus={(event) => event.currentTarget.select()}
      rightSectionWidth={44}
      rightSection={
        <ActionIcon
          aria-label={isCopied ? 'Скопировано' : 'Скопировать'}
          color={isCopied ? 'live' : undefined}
          onClick={copy}
        >
          {isCopied ? <Check size={20} /> : <Copy size={20} />}
        </ActionIcon>
      }
    />
  )
}
