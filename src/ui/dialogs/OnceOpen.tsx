import { type ReactNode, Suspense, useCallback, useEffect, useEffectEvent, useState } from 'react'
import { WhenMissing } from '../feedback/optional.tsx'
import { toast } from '../feedback/toast.ts'

interface OnceOpenProps {
  isOpen: boolean
  onClose: () => void
  /** The dialog, made with `optional`. */
  children: ReactNode
}

/**
 * A dialog that is fetched when it is first opened. It stays from then on, so that it can fade. Where it can't be fetched, the
 * page stays as it is, and the next press tries again.
 */
export function OnceOpen({ isOpen, onClose, children }: OnceOpenProps) {
  const [state, setState] = useState<'unopened' | 'needed' | 'missing'>('unopened')
  if (isOpen && state === 'unopened') setState('needed')
  if (!isOpen && state === 'missing') setState('unopened')

  const giveUp = useEffectEvent(() => {
    toast.error(
      'Не открылось',
      'Проверьте подключение и нажмите ещё раз. Если не поможет, обновите страницу.',
    )
    onClose()
  })
  useEffect(() => {
    if (state === 'missing') giveUp()
  }, [state])
  const whenMissing = useCallback(() => setState('missing'), [])
  return (
    state === 'needed' && (
      <WhenMissing value={whenMissing}>
        <Suspense>{children}</Suspense>
      </WhenMissing>
    )
  )
}
