import type { AuthError, GoTrueClient } from '@supabase/auth-js'
import { withoutUnseen } from '@/ui/text/unseen-signs.ts'
import { openAccount, renewSession } from '../backend/account.ts'
import { getOwnAddress } from '../site/own-address.ts'
import { Refused } from '../writing/write.ts'
import { resetAddress, signInAddress } from './next-page.ts'

/** What the backend says, by a part of its message, and what people read instead. */
const REFUSALS = [
  ['Invalid login credentials', 'Неверный email или пароль'],
  ['Email not confirmed', 'Email не подтверждён. Проверьте почту.'],
  ['New password should be different from the old password.', 'Новый пароль должен отличаться от старого'],
  ['could not be sent', 'Не удалось отправить письмо. Попробуйте позже.'],
  ['validate email address', 'Проверьте email: такого адреса не бывает'],
  ['new addresses', 'Письма на новые адреса на сегодня закончились. Попробуйте завтра.'],
  ['Email rate limit', 'Писем уже отправлено много. Откройте последнее или подождите несколько минут.'],
  ['rate limit', 'Слишком много попыток. Подождите несколько минут.'],
  ['are signing up', 'Сейчас регистрируется слишком много людей. Попробуйте через минуту.'],
  ['For security purposes', 'Слишком много попыток. Подождите минуту.'],
  ['session', 'Ссылка больше не действует. Запросите новую.'],
] as const

const NO_LETTERS = 'Письма новым людям на сегодня закончились. Войдите через Telegram или по номеру телефона.'

/** A backend that can't be reached is no refusal: the form says then what didn't work out. */
export async function accepted<Answer extends { error: AuthError | null }>(
  request: (account: GoTrueClient) => Promise<Answer>,
  refusals: readonly (readonly [string, string])[] = REFUSALS,
  client?: GoTrueClient,
) {
  // The client would hold a change of an account back until it can renew the session, and make it when nobody expects it.
  await renewSession()
  const answer = await request(client ?? (await openAccount()))
  const { error } = answer
  if (!error) return answer
  if (error.name === 'AuthRetryableFetchError') throw error
  const known = refusals.find(([part]) => error.message.includes(part))
  throw new Refused(known?.[1] ?? error.message)
}

/** An address as people type or paste it. */
export const readEmail = (typed: string) => withoutUnseen(typed).trim()

export interface Credentials {
  email: string
  password: string
}

export async function signIn({ email, password }: Credentials) {
  await accepted(
    (account) => account.signInWithPassword({ email: readEmail(email), password }),
    [
      ['rate limit', 'Слишком много попыток. Подождите несколько минут или нажмите «Забыли пароль?».'],
      ...REFUSALS,
    ],
  )
}

/**
 * Makes an account; its player follows as soon as it is signed in. True when the address has to be
 * confirmed first, by a letter that leads on to `next`.
 */
export async function signUp(
  { nickname, email, password }: Credentials & { nickname: string },
  next: string | null,
  isTaken: string,
) {
  const name = nickname.trim()
  const options = {
    emailRedirectTo: getOwnAddress(signInAddress(next)),
    data: { display_name: name, full_name: name },
  }
  const { data } = await accepted(
    (account) => account.signUp({ email: readEmail(email), password, options }),
    [['already registered', isTaken], ['new addresses', NO_LETTERS], ...REFUSALS],
  )
  // Where the address has to be confirmed, the backend refuses one that is taken only in this way.
  if (data.user?.identities?.length === 0) throw new Refused(isTaken)
  return !data.session
}

/** Whoever only wants to play gives a name and nothing else; his player follows as after any sign-in. */
export async function playAsGuest(typed: string) {
  const name = typed.trim()
  await accepted((account) =>
    account.signInAnonymously({ options: { data: { display_name: name, full_name: name } } }),
  )
}

/**
 * A guest, or somebody whom Telegram has vouched for, becomes one who can sign in by himself on any device. Who has an address
 * gets another. True when a letter has to be answered first.
 */
export async function addEmail({ email, password }: { email: string; password?: string }, isTaken: string) {
  const { data } = await accepted(
    (account) => account.updateUser({ email: readEmail(email), password }),
    [['already registered', isTaken], ...REFUSALS],
  )
  // The session still says who he was before.
  await accepted((account) => account.refreshSession())
  return Boolean(data.user?.new_email)
}

export async function sendResetLetter(email: string, next: string | null) {
  const redirectTo = getOwnAddress(resetAddress(next))
  await accepted((account) => account.resetPasswordForEmail(readEmail(email), { redirectTo }))
}

export const changePassword = (password: string) => accepted((account) => account.updateUser({ password }))
