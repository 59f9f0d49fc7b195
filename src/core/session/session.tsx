import type { Session, User } from '@supabase/auth-js'
import { useQueryClient } from '@tanstack/react-query'
import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { dropLeft, leaveForLater } from '@/ui/dialogs/left.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { followSession, openAccount, readSession } from '../backend/account.ts'
import { isOnline, onConnection } from '../backend/connection.ts'
import { forgetSent } from '../backend/same-deed.ts'
import { forgetStoredSessions, getLastingSession, getStoredSession } from '../backend/stored-session.ts'
import { isStorageLasting } from '../device/page-storage.ts'
import { createLogger } from '../logger.ts'
import { forgetReadings, forgetWaiting, getDeviceQueue } from '../writing/device-queue.ts'
import { isForAnother, isFromLetter, opensSession } from './letter-link.ts'
import { ensurePlayerExists } from './player-record.ts'
import { fetchUserProfile, keptProfile, type UserProfile } from './user-profile.ts'

const log = createLogger('Auth')

/** A backend that doesn't answer must not keep the visitor waiting any longer. */
const RESTORE_LIMIT_MS = 4000

export interface Auth {
  user: User | null
  session: Session | null
  userProfile: UserProfile | null
  /** True until the stored session is restored. */
  loading: boolean
  isAdmin: boolean
  isAuthenticated: boolean
  /** Ends once the backend knows; `whenOut` is called as soon as this device has forgotten the person. */
  signOut(whenOut?: () => void): Promise<void>
  refreshProfile(): Promise<void>
}

const AuthContext = createContext<Auth | null>(null)

export function useAuth(): Auth {
  const auth = use(AuthContext)
  if (!auth) throw new Error('useAuth is used outside AuthProvider')
  return auth
}

/** Changes that wait on this device are lost with everything else that it keeps of the person. */
async function mayForgetWaiting() {
  const waiting = getDeviceQueue()?.count()
  return (
    !waiting ||
    confirm({
      title: 'Выйти, не отправив изменения?',
      text: `На этом устройстве ждут отправки действия: ${waiting}. После выхода они пропадут.`,
      action: 'Выйти без них',
      danger: true,
    })
  )
}

/** What this device has of a person is not for the next one. What waits to be sent he finds when he comes back. */
function forgetPerson() {
  keptProfile.forget()
  forgetReadings()
  import('../notifications/push-subscription.ts').then(
    ({ unsubscribePush }) => unsubscribePush(),
    () => {},
  )
}

/** The client tells of the same session anew whenever the tab is shown; that needn't redraw the page. */
const unlessKnown = (next: Session | null) => (known: Session | null) =>
  known?.access_token === next?.access_token && known?.user.updated_at === next?.user.updated_at
    ? known
    : next

function useProfile() {
  const [userProfile, setUserProfile] = useState<UserProfile | null>(null)
  /** The account whose profile is loaded or on its way; an answer for any other comes too late. */
  const profileOf = useRef<string | null>(null)

  const loadProfile = useCallback(async (accountId: string) => {
    if (profileOf.current === accountId) return
    if (profileOf.current) setUserProfile(null)
    profileOf.current = accountId
    try {
      const loaded = await fetchUserProfile(accountId)
      if (profileOf.current === accountId) setUserProfile(loaded)
    } catch (error) {
      log.error('Error in fetchUserProfile:', error)
      if (profileOf.current === accountId) profileOf.current = null
    }
  }, [])
  const reloadProfile = useCallback(
    (accountId: string) => {
      profileOf.current = null
      return loadProfile(accountId)
    },
    [loadProfile],
  )
  const forgetProfile = useCallback(() => {
    profileOf.current = null
    setUserProfile(null)
  }, [])
  return { userProfile, loadProfile, reloadProfile, forgetProfile }
}

export function AuthProvider({ children }: { children: ReactNode }) {
  const [session, setSession] = useState(() => (opensSession ? null : getLastingSession()))
  const { userProfile, loadProfile, reloadProfile, forgetProfile } = useProfile()
  const [loading, setLoading] = useState(() => Boolean(getStoredSession() || opensSession))
  const isLeaving = useRef(false)

  useEffect(() => {
    const stopFollowing = followSession((event, told) => {
      // A session that can't be renewed for want of a connection isn't over.
      const next = told ?? (event === 'SIGNED_OUT' ? null : getStoredSession())
      if (next) dropLeft(next.user.id)
      else if (event === 'SIGNED_OUT' && !isLeaving.current) leaveForLater()
      setSession(unlessKnown(next))
      if (event === 'SIGNED_OUT') {
        const isWaiting = getDeviceQueue()?.count()
        if (isWaiting) toast.warning('Войдите снова', 'Сделанное без связи отправится после входа')
        // The page that he was on may open for nobody else.
        else if (!isLeaving.current)
          toast.warning('Войдите снова', 'Вход завершён в другом окне, на другом устройстве или устарел')
        forgetPerson()
      }
      if (!next) return forgetProfile()
      // The client holds its lock until all listeners have returned: whoever calls it from here would wait forever.
      setTimeout(() => {
        loadProfile(next.user.id)
        if (event === 'SIGNED_IN' || event === 'INITIAL_SESSION') ensurePlayerExists(next.user)
      })
    })
    const limit = setTimeout(() => {
      setSession((known) => known ?? getStoredSession())
      setLoading(false)
    }, RESTORE_LIMIT_MS)
    const restore = async () => {
      try {
        const linked = isFromLetter && (await (await import('./open-letter.ts')).sessionFromLink())
        const restored = linked || (isOnline() ? await readSession() : getStoredSession())
        setSession(unlessKnown(restored))
        if (restored) await loadProfile(restored.user.id)
      } catch (error) {
        log.error('Error initializing auth:', error)
      }
      clearTimeout(limit)
      setLoading(false)
    }
    restore()
    return () => {
      clearTimeout(limit)
      stopFollowing()
    }
  }, [loadProfile, forgetProfile])

  const accountId = session?.user.id
  const accessToken = session?.access_token
  const isGuest = session?.user.is_anonymous
  const signOut = useCallback(
    async (whenOut?: () => void) => {
      if (!(await mayForgetWaiting())) return
      if (isGuest && !(await (await import('./guest-leaving.tsx')).mayLoseGuest())) return
      isLeaving.current = true
      setSession(null)
      forgetProfile()
      // Before the backend knows: a device without a connection, or put away at once, must not stay signed in.
      forgetPerson()
      forgetStoredSessions()
      dropLeft()
      forgetSent()
      if (accountId) forgetWaiting(accountId)
      whenOut?.()
      try {
        const account = await openAccount()
        await account.signOut({ scope: 'local' })
        const { error } = accessToken ? await account.admin.signOut(accessToken, 'local') : { error: null }
        if (error) log.warn('signOut API error (session cleared locally):', error)
      } catch (error) {
        log.warn('signOut exception (session cleared locally):', error)
      }
      isLeaving.current = false
    },
    [accountId, accessToken, isGuest, forgetProfile],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: it asks once
  useEffect(() => {
    if (isForAnother) import('./open-letter.ts').then(({ offerOtherAccount }) => offerOtherAccount(signOut))
  }, [])

  useEffect(() => {
    if (accountId && !isStorageLasting())
      toast.warning('Браузер не запомнит вход', 'Чтобы не входить каждый раз, откройте сайт в другом')
  }, [accountId])

  const queries = useQueryClient()
  useEffect(() => {
    if (!accountId) return
    // What one person has read is not for the next one at the same device.
    return () => {
      queries.removeQueries({ type: 'inactive' })
      queries.invalidateQueries()
    }
  }, [accountId, queries])

  const refreshProfile = useCallback(async () => {
    if (accountId) await reloadProfile(accountId)
  }, [accountId, reloadProfile])

  useEffect(() => {
    return onConnection((isBack) => {
      if (isBack) refreshProfile()
    })
  }, [refreshProfile])

  const auth = useMemo<Auth>(
    () => ({
      user: session?.user ?? null,
      session,
      userProfile,
      loading,
      isAdmin: userProfile?.user_role === 'admin',
      isAuthenticated: Boolean(session),
      signOut,
      refreshProfile,
    }),
    [session, userProfile, loading, signOut, refreshProfile],
  )
  return <AuthContext value={auth}>{children}</AuthContext>
}
