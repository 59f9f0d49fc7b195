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

/** So long an answer may take. */
const ANSWER_MS = 4000

/** In place of the buttons for somebody who takes no cards. */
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
