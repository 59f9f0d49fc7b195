import { createCipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto'
import { importJWK, SignJWT } from 'jose'
import { postOutside } from './outside.ts'

export interface Device {
  endpoint: string
  p256dh: string
  auth: string
}

const bytes = (text: string) => Buffer.from(text, 'base64url')
const derive = (key: Buffer, salt: Buffer, info: Buffer | string, length: number) =>
  Buffer.from(hkdfSync('sha256', key, salt, info, length))

/** Encrypts a message so that only the device can read it, not the push service in between. */
export function encryptFor(
  device: Omit<Device, 'endpoint'>,
  message: string,
  salt: Buffer = randomBytes(16),
  senderKey?: Buffer,
): Buffer {
  const sender = createECDH('prime256v1')
  if (senderKey) sender.setPrivateKey(senderKey)
  else sender.generateKeys()
  const [receiver, own] = [bytes(device.p256dh), sender.getPublicKey()]
  const context = Buffer.concat([Buffer.from('WebPush: info\0'), receiver, own])
  const shared = derive(sender.computeSecret(receiver), bytes(device.auth), context, 32)
  const key = derive(shared, salt, 'Content-Encoding: aes128gcm\0', 16)
  const nonce = derive(shared, salt, 'Content-Encoding: nonce\0', 12)
  const cipher = createCipheriv('aes-128-gcm', key, nonce)
  const sealed = [
    cipher.update(message),
    cipher.update(Buffer.from([2])),
    cipher.final(),
    cipher.getAuthTag(),
  ]
  const recordSize = Buffer.from([0, 0, 16, 0])
  return Buffer.concat([salt, recordSize, Buffer.from([own.length]), own, ...sealed])
}

/** Tells the push service who sends: a short-lived token signed with the platform's key. */
async function authorize(endpoint: URL): Promise<string> {
  const publicKey = process.env.VAPID_PUBLIC_KEY ?? ''
  const point = bytes(publicKey)
  const key = await importJWK(
    {
      kty: 'EC',
      crv: 'P-256',
      x: point.subarray(1, 33).toString('base64url'),
      y: point.subarray(33).toString('base64url'),
      d: process.env.VAPID_PRIVATE_KEY,
    },
    'ES256',
  )
  const token = await new SignJWT()
    .setProtectedHeader({ typ: 'JWT', alg: 'ES256' })
    .setAudience(endpoint.origin)
    .setExpirationTime('12h')
    .setSubject(process.env.VAPID_SUBJECT || 'mailto:push@tavrello.invalid')
    .sign(key)
  return `vapid t=${token}, k=${publicKey}`
}

export const hasPushKeys = () => Boolean(process.env.VAPID_PUBLIC_KEY && process.env.VAPID_PRIVATE_KEY)

/**
 * Browsers name the address themselves. A bare number needs no looking up, and so would pass for one outside; at another port
 * somebody may look for what else answers there.
 */
const isPushService = ({ protocol, hostname, port }: URL) =>
  protocol === 'https:' && !port && /\.[a-z]{2,}$/.test(hostname)

const LONGEST_ANSWER_MS = 6000

/**
 * Gives 'gone' when the device has given its subscription up, and 'busy' or 'broken' when its service may take the message later.
 * A device that can't be reached for so many seconds doesn't get it any more.
 */
export async function push(
  device: Device,
  message: string,
  seconds: number,
): Promise<'sent' | 'gone' | 'busy' | 'broken'> {
  const endpoint = new URL(device.endpoint)
  if (!isPushService(endpoint)) return 'gone'
  const status = await postOutside(endpoint, {
    headers: {
      authorization: await authorize(endpoint),
      'content-encoding': 'aes128gcm',
      'content-type': 'application/octet-stream',
      ttl: String(seconds),
      urgency: 'high',
    },
    body: encryptFor(device, message),
    limitMs: LONGEST_ANSWER_MS,
  })
  if (status === 404 || status === 410) return 'gone'
  if (status === 429) return 'busy'
  if (status >= 500) return 'broken'
  if (status < 200 || status > 299) throw new Error(`Служба уведомлений отказала (${status})`)
  return 'sent'
}
