/*
 * Chooses between guarded content and what stands in its place: waiting, a way to sign in, a
 * failed profile or a refusal. The checks build on one another: a missing session counts only once
 * loading is over, and a role only once the profile is there.
 */
import { Button } from '@mantine/core'
import { ShieldX } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import { Link, Navigate, useLocation } from 'react-router'
import { EmptyState, FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { useSignInAddress } from '../sign-in/use-sign-in-address.ts'
import { isLeft } from '../site/use-address.ts'
import { useAuth } from './session.tsx'

/** A profile that is this late won't come by itself. */
const PROFILE_LIMIT_MS = 10_000

/** Shows its content to signed-in people only, or to administrators only. Signing in leads back to it. */
export function ProtectedRoute({ children, requireAdmin }: { children: ReactNode; requireAdmin?: boolean }) {
  const { session, loading, userProfile, refreshProfile } = useAuth()
  const signIn = useSignInAddress()
  const { pathname } = useLocation()
  // Without `requireAdmin` nobody waits for the profile, and the content may show before it has
  // come.
  const waitsForProfile = Boolean(requireAdmin && session && !userProfile)
  const [isLate, setIsLate] = useState(false)

  useEffect(() => {
    // A later wait gets its full ten seconds instead of starting as failed.
    setIsLate(false)
    if (!waitsForProfile) return
    const timer = setTimeout(() => setIsLate(true), PROFILE_LIMIT_MS)
    return () => clearTimeout(timer)
  }, [waitsForProfile])

  // Who has just signed out is led elsewhere.
  if (loading || (!session && isLeft(pathname))) return <WaitingState full />
  // `replace` keeps the guarded address out of the history, where going back would only redirect
  // again.
  if (!session) return <Navigate to={signIn} replace />
  if (waitsForProfile)
    return isLate ? (
      <FailedState title="Профиль не загрузился" onRetry={refreshProfile} full />
    ) : (
      <WaitingState full />
    )
  if (requireAdmin && userProfile?.user_role !== 'admin')
    return (
      <EmptyState
        icon={ShieldX}
        title="Доступ запрещен"
        text="У вас нет прав администратора для доступа к этой странице"
        full
      >
        <Button component={Link} to="/" variant="default">
          На главную
        </Button>
      </EmptyState>
    )
  return children
}
