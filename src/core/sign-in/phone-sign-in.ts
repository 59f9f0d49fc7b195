import { startSession } from '../backend/account.ts'
import { callFunction } from '../backend/call-function.ts'

interface Answer {
  action: 'need_password' | 'login' | 'registered'
  access_token: string
  refresh_token: string
}

export interface SentCode {
  /** As the backend writes it. */
  phone: string
  /** It may take long, or not come at all. */
  is_late?: boolean
}

export const sendPhoneCode = (phone: string) =>
  callFunction<SentCode>('phone-auth', { action: 'send_otp', phone }, { refusal: 'Ошибка отправки SMS' })

interface PhoneProof {
  phone: string
  code: string
  /** For a number that has no account yet. */
  password?: string
  name?: string
}

/** Signs in; false when the number has no account yet, which then takes the same code and a password. */
export async function signInByPhone(proof: PhoneProof): Promise<boolean> {
  const refusal = proof.password ? 'Ошибка регистрации' : 'Неверный код'
  const answer = await callFunction<Answer>('phone-auth', { action: 'verify_otp', ...proof }, { refusal })
  if (answer.action === 'need_password') return false
  const { error } = await startSession(answer)
  if (error) throw error
  return true
}
