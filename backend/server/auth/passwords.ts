import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { type Asker, createFairQueue } from '../limits/fair-queue.ts'
import { refusal } from './refusals.ts'

/** The process has four threads for such work, and files and compressed answers need them, too. */
const queue = createFairQueue({ each: 1, visitors: 3, all: 3 })
const KEY_BYTES = 32

const derive = (password: string, salt: Buffer, asker: Asker) =>
  queue(asker, () => promisify<string, Buffer, number, Buffer>(scrypt)(password, salt, KEY_BYTES))

export async function hashPassword(password: string, asker: Asker = {}): Promise<string> {
  const salt = randomBytes(16)
  const key = await derive(password, salt, asker)
  return `scrypt:${salt.toString('base64url')}:${key.toString('base64url')}`
}

/** Takes as long where nothing is stored: the time must not tell who has an account. */
export async function isPassword(
  password: string,
  stored?: string | null,
  asker: Asker = {},
): Promise<boolean> {
  const [method, salt = '', key = ''] = (stored ?? '').split(':')
  const derived = await derive(password, Buffer.from(salt, 'base64url'), asker)
  const held = Buffer.from(key, 'base64url')
  return method === 'scrypt' && held.length === KEY_BYTES && timingSafeEqual(derived, held)
}

export const isStrong = (password: unknown): password is string =>
  typeof password === 'string' && password.length >= 6

export function checkStrength(password: unknown): string {
  if (isStrong(password)) return password
  throw refusal('weak_password', { weak_password: { reasons: ['length'] } })
}
