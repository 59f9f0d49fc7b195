import { Button } from '@mantine/core'
import { useEffect, useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import type { PlayerEntry } from '../../protocol.ts'
import { Message } from './Message.tsx'

interface SitOutNoticeProps {
  status: PlayerEntry['status']
  isTournament: boolean
  /** False when it couldn't be sent. */
  onReturn: () => boolean
}

/** How long the buttons wait for the server's answer. */
const ANSWER_MS = 4000

/** In place of the action buttons for a player who isn't dealt in, or whose server still takes him for lost. */
export function SitOutNotice({ status, isTournament, onReturn }: SitOutNoticeProps) {
  const isAway = status !== 'active'
  const [isReturning, setIsReturning] = useState(false)
  useEffect(() => {
    if (isAway || !isReturning) return
    setIsReturning(false)
    toast.success('Вы вернулись в игру')
  }, [isAway, isReturning])
  useEffect(() => {
    if (!isReturning) return
    const tryAgain = setTimeout(setIsReturning, ANSWER_MS, false)
    return () => clearTimeout(tryAgain)
  }, [isReturning])
  return (
    isAway && (
      <Message
        text={
          status === 'disconnected'
            ? 'Соединение потеряно'
            : isTournament
              ? 'Вы вне игры (блайнды списываются автоматически)'
              : 'Вы вне игры'
        }
      >
        <Button size="lg" fullWidth loading={isReturning} onClick={() => setIsReturning(onReturn())}>
          Вернуться в игру
        </Button>
      </Message>
    )
  )
}
