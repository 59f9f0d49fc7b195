import { Button } from '@mantine/core'
import { useEffect, useState } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import { Message } from './Message.tsx'

interface SitOutNoticeProps {
  isTournament: boolean
  isSittingOut: boolean
  /** False when it couldn't be sent. */
  onReturn: () => boolean
}

/** How long the buttons wait for the server's answer. */
const ANSWER_MS = 4000

/** In place of the action buttons for a player who sits out. */
export function SitOutNotice({ isTournament, isSittingOut, onReturn }: SitOutNoticeProps) {
  const [isReturning, setIsReturning] = useState(false)
  useEffect(() => {
    if (isSittingOut || !isReturning) return
    setIsReturning(false)
    toast.success('Вы вернулись в игру')
  }, [isSittingOut, isReturning])
  useEffect(() => {
    if (!isReturning) return
    const tryAgain = setTimeout(setIsReturning, ANSWER_MS, false)
    return () => clearTimeout(tryAgain)
  }, [isReturning])
  return (
    isSittingOut && (
      <Message text={isTournament ? 'Вы вне игры (блайнды списываются автоматически)' : 'Вы вне игры'}>
        <Button size="lg" fullWidth loading={isReturning} onClick={() => setIsReturning(onReturn())}>
          Вернуться в игру
        </Button>
      </Message>
    )
  )
}
