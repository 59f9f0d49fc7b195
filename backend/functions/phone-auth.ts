import { randomInt } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { makeUpEmail } from '../../src/core/made-up-email.ts'
import { readRuPhone } from '../../src/core/sign-in/phone-number.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { enter, findAccountId } from './shared/accounts.ts'
import { serviceClient } from './shared/client.ts'
import { ownSignature } from './shared/own-key.ts'
import { learnSiteName } from './shared/platform.ts'
import { sumOfDay, warnOfSum } from './shared/quotas.ts'
import { readJson, refuse, reply, senderOf, text } from './shared/reply.ts'
import { send } from './shared/send.ts'

/** Signs in whoever can read the SMS sent to a number. */
export default async function phoneAuth(request: Request): Promise<Response> {
  const body = await readJson(request)
  const { phone, refusal = 'Введите корректный номер телефона' } = readRuPhone(text(body.phone))
  if (!phone) return refuse(400, refusal)
  if (body.action === 'send_otp') return sendCode(phone, request)
  if (body.action === 'verify_otp' || body.action === 'prove') return checkCode(phone, body, request)
  return refuse(400, 'Неизвестное действие')
}

/** Six digits are soon guessed from a bare hash, so the key takes part in it. */
const hashCode = (...parts: string[]) => ownSignature().update(parts.join(' ')).digest('base64url')

/** Longer than it takes to keep a code, or to look for one: so the time doesn't tell who has an account. */
const KEEPING_MS = 250

async function sendCode(phone: string, request: Request): Promise<Response> {
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const kept = { p_phone: phone, p_code_hash: hashCode(phone, code), p_sender: senderOf(request) }
  const isKept = setTimeout(KEEPING_MS)
  const sum = { p_most: sumOfDay('CODES_A_DAY') }
  const outcome = await unwrap(serviceClient().rpc('keep_phone_code', { ...kept, ...sum }))
  const sendSms = async () => {
    const site = await learnSiteName(request.headers.get('origin'))
    return send({ kind: 'sms', recipient: `+${phone}`, body: `${site}: код для входа ${code}` })
  }
  // Only members get theirs now, and nobody is told who they are: neither by the answer nor by the time that it takes.
  if (outcome === 'held' || outcome === 'member') {
    warnOfSum('CODES_A_DAY', kept.p_sender)
    if (outcome === 'member')
      sendSms().catch((error) => console.error('[Phone sign-in] SMS not sent:', error))
    await isKept
    return reply({ success: true, phone, is_late: true })
  }
  // He may have lost the answer that led on to the code.
  if (outcome === 'sent') return reply({ success: true, phone })
  if (outcome) return refuse(429, outcome)
  try {
    const isSent = await sendSms()
    return reply({ success: true, phone, ...(!isSent && { is_late: true }) })
  } catch (error) {
    console.error('[Phone sign-in] SMS not sent:', error)
    await unwrap(serviceClient().rpc('drop_phone_code', kept))
    return refuse(502, 'Не удалось отправить SMS. Попробуйте позже.')
  }
}

async function checkCode(phone: string, body: Record<string, unknown>, request: Request): Promise<Response> {
  const service = serviceClient()
  const isChecked = setTimeout(KEEPING_MS)
  const code = text(body.code)
  const key = request.headers.get('idempotency-key')
  const usedHash = key ? hashCode(phone, code, key) : undefined
  const isRight = await unwrap(
    service.rpc('check_phone_code', {
      p_phone: phone,
      p_code_hash: hashCode(phone, code),
      p_used_hash: usedHash,
      p_sender: senderOf(request),
    }),
  )
  if (!isRight) {
    await isChecked
    return refuse(400, 'Неверный или просроченный код')
  }

  if (body.action === 'prove') return reply({ success: true, proof: await prove(phone) })
  const isNew = body.is_new === true
  const doubt = (await unwrap(service.rpc('doubt_number', { p_phone: phone }))) as unknown as Doubt | null
  if (doubt && !isNew) {
    const isOnlyWay = doubt.ways.length === 0
    if (!isOnlyWay && body.has_no_other_way === true)
      return reply({
        success: true,
        action: 'wait',
        opens_at: await unwrap(service.rpc('ask_for_number', { p_phone: phone })),
      })
    // Only he can tell, and whoever holds the number could say anything.
    if (!(isOnlyWay && body.is_mine === true))
      return reply({ success: true, action: 'whose', ...doubt, proof: await prove(phone) })
  }

  const email = makeUpEmail({ way: 'phone', number: phone })
  const isKnown = !(doubt && isNew) && Boolean(await findAccountId(email))
  const password = typeof body.password === 'string' ? body.password : ''
  if (!isKnown && !password) return reply({ success: true, action: 'need_password' })
  if (!isKnown && password.length < 6) return refuse(400, 'Пароль должен содержать минимум 6 символов')
  if (doubt && isNew) await unwrap(service.rpc('pass_number_on', { p_phone: phone }))

  const name = text(body.name).slice(0, 80)
  const { session } = await enter(
    {
      email,
      phone,
      password: isKnown ? undefined : password,
      name: name || 'Игрок',
      metadata: { phone, full_name: name || undefined },
    },
    new URL(request.url).origin,
  )
  await unwrap(service.rpc('note_number_use', { p_phone: phone }))
  await unwrap(service.rpc('use_phone_code', { p_phone: phone, p_used_hash: usedHash }))
  return reply({ success: true, action: isKnown ? 'login' : 'registered', ...session })
}

/** What an account brings back that is to have the number. */
const prove = (phone: string) => unwrap(serviceClient().rpc('prove_number', { p_phone: phone }))

/** Why a number that hasn't been used for long doesn't open its account alone. */
interface Doubt {
  used_at: string
  opens_at: string | null
  /** What else opens it. */
  ways: { way: string; hint: string | null }[]
}
