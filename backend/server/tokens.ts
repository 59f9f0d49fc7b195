import { createHmac, randomBytes } from 'node:crypto'
import { jwtVerify, SignJWT } from 'jose'
import type { Caller } from './database/database.ts'

export interface Tokens {
  /** An access token for an account. */
  sign(claims: Record<string, unknown>, seconds: number): Promise<string>
  /** Signs a text: this installation gives the same signature after each restart, and nobody else can make it. */
  seal(text: string): string
  /** Past all row rules, for the serverless functions. It lives as long as this process and is kept nowhere. */
  serviceKey: string
  /** Whether this is one of the keys that every request brings along. */
  isKey(key: string): boolean
  /** To whom this token was given; null when it is forged, expired or no token at all. He may have signed out since. */
  read(token: string): Promise<Caller | null>
}

/** The public key is known to every browser, so it proves nothing: it stands for an anonymous caller. */
export function createTokens(secret: string, anonKey: string): Tokens {
  const key = new TextEncoder().encode(secret)
  const serviceKey = randomBytes(32).toString('base64url')
  const fixed = new Map<string, Caller>([
    [anonKey, { role: 'anon', claims: { role: 'anon' } }],
    [serviceKey, { role: 'service_role', claims: { role: 'service_role' } }],
  ])
  // Fifty screens send the same few tokens again and again; checking each once is enough.
  const known = new Map<string, { caller: Caller; until: number }>()
  return {
    serviceKey,
    sign: (claims, seconds) =>
      new SignJWT({ ...claims, role: 'authenticated' })
        .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
        .setIssuedAt()
        .setExpirationTime(Math.floor(Date.now() / 1000) + seconds)
        .sign(key),
    isKey: (key) => fixed.has(key),
    seal: (text) => createHmac('sha256', secret).update(text).digest('base64url'),
    async read(token) {
      const holder = fixed.get(token)
      if (holder) return holder
      const seen = known.get(token)
      if (seen && seen.until > Date.now()) return seen.caller
      known.delete(token)
      try {
        const { payload } = await jwtVerify(token, key, { algorithms: ['HS256'] })
        // What somebody writes about himself proves nothing, so no row rule gets to see it.
        const { role, user_metadata: _, ...claims } = payload
        if (role !== 'authenticated') return null
        const caller: Caller = { role, claims: { role, ...claims } }
        if (known.size > 1000) known.clear()
        known.set(token, { caller, until: (payload.exp ?? 0) * 1000 })
        return caller
      } catch {
        return null
      }
    },
  }
}
