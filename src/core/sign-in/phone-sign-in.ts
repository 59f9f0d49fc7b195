import { backendClient } from '../backend/backend-client.ts'
import { fetchBackend } from '../backend/fetch-backend.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { Refused } from '../writing/write.ts'

async function ask(request: object, refusal: string) {
  const response = await fetchBackend(`${BACKEND_URL}/functions/v1/phone-auth`, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      apikey: BACKEND_ANON_KEY,
      Authorization: `Bearer ${BACKEND_ANON_KEY}`,
    },
    body: JSON.stringify(request),
  })
  const answer = await response.json()
  if (!response.ok) throw new Refused(answer.error || refusal)
  return answer
}

/** Gives the number as the backend writes it. */
export async function sendPhoneCode(phone: string): Promise<string> {
  const answer = await ask({ action: 'send_otp', phone }, 'Ошибка отправки SMS')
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
  const { action, access_token, refresh_token } = await ask({ action: 'verify_otp', ...proof }, refusal)
  if (action === 'need_password') return false
  const { error } = await backendClient.auth.setSession({ access_token, refresh_token })
  if (error) throw error
  return true
}
