import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { refusal } from './refusals.ts'

const derive = promisify<string, Buffer, number, Buffer>(scrypt)
const KEY_BYTES = 32

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  const key = await derive(password, salt, KEY_BYTES)
  return `scrypt:${salt.toString('base64url')}:${key.toString('base64url')}`
}

/** Takes as long where nothing is stored: the time must not tell who has an account. */
export async function isPassword(password: string, stored?: string | null): Promise<boolean> {
  const [method, salt = '', key = ''] = (stored ?? '').split(':')
  const derived = await derive(password, Buffer.from(salt, 'base64url'), KEY_BYTES)
  const held = Buffer.from(key, 'base64url')
  return method === 'scrypt' && held.length === KEY_BYTES && timingSafeEqual(derived, held)
}

export function checkStrength(password: unknown): string {
  if (typeof password === 'string' && password.length >= 6) return password
  throw refusal('weak_password', { weak_password: { reasons: ['length'] } })
}
