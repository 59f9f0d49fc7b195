import { startSession } from '../backend/account.ts'
import { callFunction } from '../backend/call-function.ts'

interface Answer {
  action: 'need_password' | 'login' | 'registered'
  access_token: string
  refresh_token: string
}

/** Gives the number as the backend writes it. */
export async function sendPhoneCode(phone: string): Promise<string> {
  const refusal = 'Ошибка отправки SMS'
  const answer = await callFunction<{ phone: string }>(
    'phone-auth',
    { action: 'send_otp', phone },
    { refusal },
  )
  return answer.phone
}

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
