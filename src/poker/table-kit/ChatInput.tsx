import { ActionIcon, TextInput } from '@mantine/core'
import { Send } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './ChatInput.module.css'

const LONGEST = 200

interface ChatInputProps {
  typed: string
  onType: (text: string) => void
  onSend: (text: string) => void
  /** Why the last message was not taken. */
  refusal?: ReactNode
  /** How long the next one has to wait. */
  secondsLeft?: number
}

/** Where something is said at a table. Its room decides what becomes of the words; the next ones can be written meanwhile. */
export const ChatInput = ({ typed, onType, onSend, refusal, secondsLeft = 0 }: ChatInputProps) => (
  <form
    className={classes.input}
    onSubmit={(event) => {
      event.preventDefault()
      const text = typed.trim()
      if (text && !secondsLeft) onSend(text)
    }}
  >
    <TextInput
      aria-label="Сообщение"
      placeholder={secondsLeft ? `Подождите ${secondsLeft} с...` : 'Сообщение...'}
      maxLength={LONGEST}
      value={typed}
      error={refusal}
      rightSection={typed && secondsLeft ? `${secondsLeft} с` : undefined}
      onChange={({ currentTarget }) => onType(currentTarget.value)}
    />
    <ActionIcon
      type="submit"
      variant="filled"
      size="input-md"
      aria-label="Отправить"
      disabled={!typed.trim() || secondsLeft > 0}
    >
      <Send size={18} />
    </ActionIcon>
  </form>
)
