import type { Session, User } from '@supabase/auth-js'
import { useQueryClient } from '@tanstack/react-query'
import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import {
  forgetStoredSessions,
  getLastingSession,
  getStoredSession,
  readAccount,
} from '../backend/access-token.ts'
import { followSession, openAccount, readSession, renewRefused, startSession } from '../backend/account.ts'
import { isOnline, onConnection } from '../backend/connection.ts'
import { restRpc } from '../backend/rest.ts'
import { createLogger } from '../logger.ts'
import { unsubscribePush } from '../notifications/push-subscription.ts'
import { keepCopy } from '../reading/kept-copy.ts'
import { forgetKept, getDeviceQueue } from '../writing/device-queue.ts'
import { isUnreachable } from '../writing/write.ts'
import { ensurePlayerExists } from './player-record.ts'

const log = createLogger('Auth')

/** A backend that doesn't answer must not keep the visitor waiting any longer. */
const RESTORE_LIMIT_MS = 4000

export interface UserProfile {
  user_role?: string | null
  full_name?: string | null
  avatar_url?: string | null
}

export interface Auth {
  user: User | null
  session: Session | null
  userProfile: UserProfile | null
  /** True until the stored session is restored. */
  loading: boolean
  isAdmin: boolean
  isEditor: boolean
  isAuthenticated: boolean
  signOut(): Promise<{ error: null }>
  refreshProfile(): Promise<void>
}

const AuthContext = createContext<Auth | null>(null)

export function useAuth(): Auth {
  const auth = use(AuthContext)
  if (!auth) throw new Error('useAuth is used outside AuthProvider')
  return auth
}

/** For a start without connection. What the person may do is checked again when it is back. */
const keptProfile = keepCopy<{ accountId: string; profile: UserProfile | null }>('user_profile', {
  maxAgeMs: 30 * 24 * 3600_000,
  log,
  title: 'profile',
})

export async function fetchUserProfile(accountId: string): Promise<UserProfile | null> {
  const kept = keptProfile.read()?.data
  const isKept = kept?.accountId === accountId
  if (isKept && !isOnline()) return kept.profile
  try {
    const answer = await restRpc<UserProfile | UserProfile[] | null>('get_user_profile', {
      user_uuid: accountId,
    })
    const profile = (Array.isArray(answer) ? answer[0] : answer) ?? null
    keptProfile.write({ accountId, profile })
    return profile
  } catch (error) {
    if (isKept && isUnreachable(error)) return kept.profile
    throw error
  }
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

/** What the link of a letter passed on in the address. It is read at once, for it won't stay there. */
const fromLink = new URLSearchParams(location.hash.slice(1))
const linkedAccount = readAccount(fromLink.get('access_token'))

/** Anybody can send a link to an account of his own. It takes the place of an open one only when that person agrees. */
const isForAnother = Boolean(
  linkedAccount && getStoredSession() && getStoredSession()?.user.id !== linkedAccount.sub,
)
const opensSession = fromLink.has('access_token') && !isForAnother

/** Whether the link was that of a password letter. */
export const isPasswordRecovery = fromLink.get('type') === 'recovery' && !isForAnother

/** Both tokens are needed for a session. */
async function sessionFromLink(): Promise<Session | null> {
  // The page for a new password says so itself.
  if (fromLink.has('error_code') && location.pathname !== '/reset-password')
    toast.warning('Ссылка больше не действует', 'Она устарела или уже открывалась. Запросите новую.')
  const access_token = fromLink.get('access_token')
  const refresh_token = fromLink.get('refresh_token')
  if (!opensSession || !access_token || !refresh_token) return null
  const { data } = await startSession({ access_token, refresh_token })
  if (data.session) history.replaceState(history.state, '', location.pathname + location.search)
  return data.session
}

/** Asks whoever is signed in whether he wants to leave for the account of the link, which then begins the page anew. */
async function offerOtherAccount(signOut: Auth['signOut']) {
  const link = location.href
  const email = linkedAccount?.email.endsWith('.invalid') ? '' : linkedAccount?.email
  history.replaceState(history.state, '', location.pathname + location.search)
  const isWanted = await confirm({
    title: 'Перейти в другой аккаунт?',
    text: `Ссылка открывает аккаунт ${email || 'другого человека'}. Из своего вы при этом выйдете.`,
    action: 'Перейти',
    refusal: 'Остаться в своём',
  })
  if (isWanted) await signOut()
  if (!isWanted || getStoredSession()) return
  history.replaceState(null, '', link)
  location.reload()
}

/** The client tells of the same session anew whenever the tab is shown; that needn't redraw the page. */
const unlessKnown = (next: Session | null) => (known: Session | null) =>
  known?.access_token === next?.access_token && known?.user.updated_at === next?.user.updated_at
    ? known
    : next

export function AuthProvider({ children }: { children: ReactNode }) {
  const [session, setSession] = useState(() => (opensSession ? null : getLastingSession()))
  const [userProfile, setUserProfile] = useState<UserProfile | null>(null)
  const [loading, setLoading] = useState(() => Boolean(getStoredSession() || opensSession))
  /** The account whose profile is loaded or on its way; an answer for any other comes too late. */
  const profileOf = useRef<string | null>(null)
  const hasRenewed = useRef(false)

  const loadProfile = useCallback(async (accountId: string) => {
    if (profileOf.current === accountId) return
    profileOf.current = accountId
    try {
      const profile = await fetchUserProfile(accountId)
      if (profileOf.current === accountId) setUserProfile(profile)
      hasRenewed.current = false
    } catch (error) {
      log.error('Error in fetchUserProfile:', error)
      if (profileOf.current === accountId) profileOf.current = null
      // A token that the backend refuses spoils every other request too, also for what visitors may see.
      if (!String(error).includes('failed: 401') || hasRenewed.current) return
      hasRenewed.current = true
      await renewRefused()
    }
  }, [])

  const forgetProfile = useCallback(() => {
    profileOf.current = null
    setUserProfile(null)
  }, [])

  useEffect(() => {
    const stopFollowing = followSession((event, told) => {
      // A session that can't be renewed for want of a connection isn't over.
      const next = told ?? (event === 'SIGNED_OUT' ? null : getStoredSession())
      setSession(unlessKnown(next))
      if (!next) return forgetProfile()
      // The client holds its lock while it reports: calls back into it must wait for the next turn.
      setTimeout(() => {
        if (profileOf.current && profileOf.current !== next.user.id) setUserProfile(null)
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
        const restored = (await sessionFromLink()) ?? (isOnline() ? await readSession() : getStoredSession())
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

  const accessToken = session?.access_token
  const signOut = useCallback(async () => {
    if (!(await mayForgetWaiting())) return { error: null }
    setSession(null)
    forgetProfile()
    // What concerns him is not for whoever uses the device next.
    unsubscribePush()
    // Before the backend knows: a device without a connection, or put away at once, must not stay signed in.
    forgetStoredSessions()
    keptProfile.forget()
    forgetKept()
    try {
      const account = await openAccount()
      await account.signOut({ scope: 'local' })
      const { error } = accessToken ? await account.admin.signOut(accessToken, 'local') : { error: null }
      if (error) log.warn('signOut API error (session cleared locally):', error)
    } catch (error) {
      log.warn('signOut exception (session cleared locally):', error)
    }
    return { error: null }
  }, [accessToken, forgetProfile])

  // biome-ignore lint/correctness/useExhaustiveDependencies: it asks once
  useEffect(() => {
    if (isForAnother) offerOtherAccount(signOut)
  }, [])

  const accountId = session?.user.id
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
    if (!accountId) return
    profileOf.current = null
    await loadProfile(accountId)
  }, [accountId, loadProfile])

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
      isEditor: userProfile?.user_role === 'admin' || userProfile?.user_role === 'editor',
      isAuthenticated: Boolean(session),
      signOut,
      refreshProfile,
    }),
    [session, userProfile, loading, signOut, refreshProfile],
  )
  return <AuthContext value={auth}>{children}</AuthContext>
}
