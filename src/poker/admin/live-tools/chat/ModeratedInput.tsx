/*
 * Puts the chat's rules around a plain input: it holds the text and the countdown, while ChatInput
 * draws them and reports typing and sending.
 */
import { useEffect, useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { filterProfanity, isSpamMessage } from '../../../chat-filter.ts'
import { ChatInput } from '../../../table-kit/ChatInput.tsx'

interface ModeratedInputProps {
  onSendMessage: (text: string) => void
  /**
   * When off, the text is passed on exactly as it came.
   */
  autoModEnabled: boolean
}

const SLOW_MODE_SECONDS = 5

/** Accepts one message every few seconds, unless it is spam. */
export function ModeratedInput({ onSendMessage, autoModEnabled }: ModeratedInputProps) {
  const [typed, setTyped] = useState('')
  const [secondsLeft, setSecondsLeft] = useState(0)

  // Counts down by one a second, each timeout being set by the change the last one made, and rests
  // at 0.
  useEffect(() => {
    if (!secondsLeft) return
    const timer = setTimeout(() => setSecondsLeft(secondsLeft - 1), 1000)
    return () => clearTimeout(timer)
  }, [secondsLeft])

  function send(text: string) {
    // Spam is refused before anything is cleared, so the text stays and no wait starts. Bad words
    // don't stop a message: it goes out in its filtered form, with a warning.
    if (autoModEnabled && isSpamMessage(text)) return toast.error('Сообщение выглядит как спам')
    const { filtered, hasProfanity } = filterProfanity(text)
    if (autoModEnabled && hasProfanity) toast.warning('Нецензурные слова были отфильтрованы')
    onSendMessage(autoModEnabled ? filtered : text)
    setTyped('')
    setSecondsLeft(SLOW_MODE_SECONDS)
  }

  return <ChatInput typed={typed} onType={setTyped} onSend={send} secondsLeft={secondsLeft} />
}
