/*
 * Takes a chat message, checks it and passes it on, then locks itself for a few seconds. The typed
 * text and the countdown are its own state. A successful send starts the countdown, and an effect
 * takes it down to zero.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { Send } from 'lucide-react'
import { type FormEvent, useEffect, useState } from 'react'
import { toast } from '@/ui/toast.ts'
import { filterProfanity, isSpamMessage } from '../../../table-kit/chat-filter.ts'
import classes from './TournamentChat.module.css'

interface ChatInputProps {
  onSendMessage: (text: string) => void
  /**
   * Turns on both the spam check and the replacing of bad words before sending.
   */
  autoModEnabled: boolean
}

const SLOW_MODE_SECONDS = 5
/**
 * In characters, as the field's maxLength.
 */
const LONGEST = 200

/** Takes one message every few seconds. */
export function ChatInput({ onSendMessage, autoModEnabled }: ChatInputProps) {
  const [typed, setTyped] = useState('')
  const [secondsLeft, setSecondsLeft] = useState(0)
  const isWaiting = secondsLeft > 0

  // Each run sets one timeout, and its change of secondsLeft starts the next run: 5, 4, 3, 2, 1,
  // 0. At 0 it stops. The cleanup drops a pending timeout on unmount.
  useEffect(() => {
    if (!secondsLeft) return
    const timer = setTimeout(() => setSecondsLeft(secondsLeft - 1), 1000)
    return () => clearTimeout(timer)
  }, [secondsLeft])

  function send(event: FormEvent) {
    event.preventDefault()
    const text = typed.trim()
    // Text of nothing but spaces is ignored, as is a submit during the wait.
    if (!text || isWaiting) return
    // Leaves before the field is cleared, so the text can be corrected and no wait begins.
    if (autoModEnabled && isSpamMessage(text)) return toast.error('Сообщение выглядит как спам')
    const { filtered, hasProfanity } = filterProfanity(text)
    if (autoModEnabled && hasProfanity) toast.warning('Нецензурные слова были отфильтрованы')
    onSendMessage(autoModEnabled ? filtered : text)
    setTyped('')
    setSecondsLeft(SLOW_MODE_SECONDS)
  }

  return (
    <form className={classes.input} onSubmit={send}>
      <TextInput
        aria-label="Сообщение"
        placeholder={isWaiting ? `Подождите ${secondsLeft}с...` : 'Сообщение...'}
        maxLength={LONGEST}
        value={typed}
        disabled={isWaiting}
        onChange={({ currentTarget }) => setTyped(currentTarget.value)}
      />
      <ActionIcon
        type="submit"
        variant="filled"
        size="input-md"
        aria-label="Отправить"
        disabled={!typed.trim() || isWaiting}
      >
        <Send size={18} />
      </ActionIcon>
    </form>
  )
}
