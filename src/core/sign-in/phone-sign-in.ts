import { startSession } from '../backend/account.ts'
import { backendClient } from '../backend/backend-client.ts'
import { callFunction } from '../backend/call-function.ts'
import { Refused, unwrap } from '../writing/write.ts'

export interface SentCode {
  /** As the backend writes it. */
  phone: string
  /** It may take long, or not come at all. */
  is_late?: boolean
}

export const sendPhoneCode = (phone: string) =>
  callFunction<SentCode>('phone-auth', { action: 'send_otp', phone }, { refusal: 'Ошибка отправки SMS' })

/** A number, and the code that was sent to it. */
export interface PhoneCode {
  phone: string
  code: string
}

/** The number has an account that it hasn't opened for long: somebody else may have had it then. */
export interface NumberDoubt {
  action: 'whose'
  used_at: string
  /** When it opens the account again, if its holder has asked for that. */
  opens_at: string | null
  /** What else opens the account, as far as a stranger may know. */
  ways: { way: string; hint: string | null }[]
  /** Brings the number to the account that is open then. */
  proof: string
}

interface Opened {
  action: 'login' | 'registered'
  access_token: string
  refresh_token: string
}

/** Why nobody is signed in yet: the number has no account, or he says that it is new, or has to say whose it is. */
export type PhoneAnswer = { action: 'need_password' | 'is_new' } | NumberDoubt

interface PhoneProof extends PhoneCode {
  /** For a number that has no account yet. */
  password?: string
  name?: string
  /** Whoever had the number before has an account, which it opens no longer. */
  is_new?: boolean
  /** That account is his own; where it has no other way, only he can tell. */
  is_mine?: boolean
}

const check = <T extends object>(proof: object, refusal = 'Неверный код') =>
  callFunction<T>('phone-auth', { action: 'verify_otp', ...proof }, { refusal })

/** Signs in, or says what is missing. */
export async function signInByPhone(proof: PhoneProof): Promise<PhoneAnswer | undefined> {
  const answer = await check<Opened | PhoneAnswer>(proof, proof.password ? 'Ошибка регистрации' : undefined)
  if ('proof' in answer) localStorage.setItem(WAITING, answer.proof)
  if (!('access_token' in answer)) return answer
  const { error } = await startSession(answer)
  if (error) throw error
  return undefined
}

/** Opens the account of a number beside the one that is open. */
export async function openByPhone(typed: PhoneCode): Promise<Opened> {
  const answer = await check<Opened | PhoneAnswer>({ ...typed, is_mine: true })
  if ('access_token' in answer) return answer
  throw new Refused(
    'ways' in answer
      ? `Номер давно не открывал тот аккаунт. Войдите в него ${nameWays(answer)}`
      : 'У этого номера больше нет аккаунта. Попробуйте ещё раз',
  )
}

const WAYS: Record<string, string> = {
  email: 'по почте',
  telegram: 'через Telegram',
  phone: 'по номеру',
}

/** What else opens the account, for its holder to know it again. */
export const nameWays = ({ ways }: NumberDoubt) =>
  ways.map(({ way, hint }) => [WAYS[way], hint].filter(Boolean).join(' ')).join(' или ')

/** Has the number open its account again in two weeks, unless somebody objects there. Answers when. */
export const waitForNumber = async (typed: PhoneCode) =>
  (await check<{ opens_at: string }>({ ...typed, has_no_other_way: true })).opens_at

/** A number whose account waits for its other way. */
const WAITING = 'proven_number'

/** He has an account that another way opens, and goes there with his number. */
export async function takeNumberAlong(typed: PhoneCode) {
  localStorage.setItem(WAITING, await proveNumber(typed))
  return true
}

/** Whoever has now come by the other way keeps the number: next time it opens the account alone. */
export async function keepWaitingNumber() {
  const proof = localStorage.getItem(WAITING)
  if (!proof) return
  localStorage.removeItem(WAITING)
  await keepNumber(proof)
}

/** The number of the proof opens the account that is open now. Says so where it opens another one. */
export const keepNumber = (proof: string, isNew = false): Promise<string | null> =>
  unwrap(backendClient.rpc('keep_number', { p_proof: proof, p_is_new: isNew }))

/** What `keepNumber` takes. */
export const proveNumber = async (typed: PhoneCode) =>
  (
    await callFunction<{ proof: string }>(
      'phone-auth',
      { action: 'prove', ...typed },
      { refusal: 'Неверный код' },
    )
  ).proof
