import { Button } from '@mantine/core'
import { useEffect, useState } from 'react'
import { toast } from '@/ui/toast.ts'
import classes from './Notices.module.css'

interface SitOutNoticeProps {
  isTournament: boolean
  isSittingOut: boolean
  /** False when it couldn't be sent. */
  onReturn: () => boolean
}

/** In place of the buttons for somebody who takes no cards. */
export function SitOutNotice({ isTournament, isSittingOut, onReturn }: SitOutNoticeProps) {
  const [isReturning, setIsReturning] = useState(false)
  useEffect(() => {
    if (isSittingOut || !isReturning) return
    setIsReturning(false)
    toast.success('Вы вернулись в игру')
  }, [isSittingOut, isReturning])
  return (
    isSittingOut && (
      <div className={classes.away}>
        <p>Вы вне игры{isTournament && ' (блайнды списываются автоматически)'}</p>
        <Button size="lg" fullWidth loading={isReturning} onClick={() => setIsReturning(onReturn())}>
          Вернуться в игру
        </Button>
      </div>
    )
  )
}
