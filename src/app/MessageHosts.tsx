import { useNotifications } from '@mantine/notifications'
import { lazy, Suspense, useEffect, useState } from 'react'
import { idle, insist } from '@/core/pause.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useQuestion } from '@/ui/dialogs/confirm.tsx'

const Hosts = lazy(() => insist(() => import('./Hosts.tsx')))

/**
 * Toasts and questions. Visitors who only look around don't load them before the first one; who is
 * signed in has them as soon as the first screen stands, since the connection may be gone by the time there is one.
 */
export function MessageHosts() {
  const { isAuthenticated } = useAuth()
  const { notifications } = useNotifications()
  const question = useQuestion()
  const [isNeeded, setIsNeeded] = useState(false)
  if (!isNeeded && (notifications.length || question)) setIsNeeded(true)
  useEffect(() => {
    if (isAuthenticated) idle().then(() => setIsNeeded(true))
  }, [isAuthenticated])
  return (
    isNeeded && (
      <Suspense fallback={null}>
        <Hosts />
      </Suspense>
    )
  )
}
