import { ActionIcon, TextInput } from '@mantine/core'
import { Check, Copy } from 'lucide-react'
import { useRef } from 'react'
import { useCopying } from './use-copying.ts'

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
  const [isCopied, copy] = useCopying()
  const press = async () => {
    if (!(await copy(value, done))) field.current?.focus()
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
          onClick={press}
        >
          {isCopied ? <Check size={20} /> : <Copy size={20} />}
        </ActionIcon>
      }
    />
  )
}
