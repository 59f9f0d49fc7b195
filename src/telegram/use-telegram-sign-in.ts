import { useEffect, useState } from 'react'
import { startSession } from '@/core/backend/account.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { startStopwatch } from '@/core/device/clocks.ts'
import { createLogger } from '@/core/logger.ts'
import { pause } from '@/core/pause.ts'
import { useAuth } from '@/core/session/session.tsx'
import { checkProof } from '@/core/sign-in/vouched/vouched-sign-in.ts'
import { Refused } from '@/core/writing/write.ts'
import { CLUB_OF_MINI_APP } from './addresses.ts'
import { identityOf, type LaunchPayload, readLaunchPayload, resolveTelegramClubId } from './identity.ts'
import { getInitDataRaw, isInTelegram } from './web-app.ts'

const log = createLogger('TelegramAuth')

const WAIT_MS = 3000
const LOOK_EVERY_MS = 200

const getUnsafeTelegramPayload = () => readLaunchPayload(getInitDataRaw())

/** Telegram may hand over the launch data a moment after the page. */
async function waitForTelegramIdentity(limitMs: number, intervalMs: number) {
  const waited = startStopwatch()
  while (!getUnsafeTelegramPayload() && waited() < limitMs) await pause(intervalMs)
  return getUnsafeTelegramPayload()
}

const findClubId = (asked?: string | null) =>
  resolveTelegramClubId(asked, location, localStorage.getItem(CLUB_OF_MINI_APP))

const consentOf = ({ id }: LaunchPayload) => `telegram_consent_${id}`
/** Set once this device has let him in, through this club's bot or the platform's. */
const accountOf = ({ id }: LaunchPayload, clubId: string | null) => `telegram_account_${id}_${clubId ?? ''}`

export interface TelegramSignInOptions {
  clubId?: string | null
  onAuthComplete: () => void
}

/** Whom the device knows is let in at once; `turnBack` is called when Telegram then names somebody else. */
export function useLateIdentity(isIn: boolean, turnBack: () => void) {
  const { user } = useAuth()
  // biome-ignore lint/correctness/useExhaustiveDependencies: it looks once, when somebody has been let in
  useEffect(() => {
    if (!isIn || !user || !isInTelegram || getUnsafeTelegramPayload()) return
    waitForTelegramIdentity(WAIT_MS, LOOK_EVERY_MS).then((person) => {
      if (person && person.id !== identityOf(user, findClubId())) turnBack()
    })
  }, [isIn])
}

/** Lets in whom the device knows, or whom Telegram vouches for once he has agreed to it. */
export function useTelegramSignIn({ clubId, onAuthComplete }: TelegramSignInOptions) {
  const { user, loading, signOut } = useAuth()
  const [identity, setIdentity] = useState<LaunchPayload | null>(null)
  const [error, setError] = useState('')
  const [isStarting, setIsStarting] = useState(true)
  const [isBusy, setIsBusy] = useState(false)
  const ownClubId = findClubId(clubId)

  const completeTelegramSignIn = async (person: LaunchPayload) => {
    if (localStorage.getItem(consentOf(person)) !== 'true') return
    setIsBusy(true)
    try {
      const proof = {
        id: person.id,
        first_name: person.firstName,
        last_name: person.lastName,
        username: person.username,
        photo_url: person.photoUrl,
        auth_date: person.authDate,
        hash: person.hash,
        init_data_raw: getInitDataRaw(),
        is_returning: Boolean(localStorage.getItem(accountOf(person, ownClubId))),
      }
      const { session, is_gone } = await checkProof('telegram-auth', proof, ownClubId)
      if (is_gone) {
        localStorage.removeItem(consentOf(person))
        localStorage.removeItem(accountOf(person, ownClubId))
        return
      }
      if (!session) throw new Refused('Сервер не вернул токены сессии. Нажмите «Попробовать снова».')
      // What the device keeps of somebody else is not for this person.
      if (user) await signOut()
      // The other person may have changes that wait to be sent, and have chosen to stay signed in.
      if (getStoredSession()) return
      const { error: refusal } = await startSession(session)
      if (refusal) throw new Refused(`Ошибка установки сессии: ${refusal.message}`)
      localStorage.setItem(accountOf(person, ownClubId), 'true')
      onAuthComplete()
    } catch (fault) {
      log.error('sign-in failed:', fault)
      setError(fault instanceof Refused ? fault.message : 'Ошибка авторизации через Telegram')
    } finally {
      setIsBusy(false)
    }
  }

  const startTelegramSignIn = async () => {
    setIsStarting(true)
    setError('')
    const known = user && identityOf(user, ownClubId)
    // Whom the device knows needn't wait for data that may come late, or never.
    const person =
      isInTelegram && !known
        ? await waitForTelegramIdentity(WAIT_MS, LOOK_EVERY_MS)
        : getUnsafeTelegramPayload()
    if (person && person.id !== known) {
      setIdentity(person)
      await completeTelegramSignIn(person)
    } else if (user) {
      if (person) localStorage.setItem(accountOf(person, ownClubId), 'true')
      onAuthComplete()
    } else setError('Telegram не передал данные авторизации. Откройте Mini App снова через бота')
    setIsStarting(false)
  }

  // The function may have to wake up first.
  useEffect(() => {
    callFunction('telegram-auth', { ping: true }, { limitMs: 2500 }).catch(() => {})
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: it starts once the stored session is known
  useEffect(() => {
    if (!loading) startTelegramSignIn()
  }, [loading])

  return {
    identity,
    error,
    isStarting,
    isBusy,
    retry: startTelegramSignIn,
    agree(person: LaunchPayload) {
      localStorage.setItem(consentOf(person), 'true')
      completeTelegramSignIn(person)
    },
  }
}
