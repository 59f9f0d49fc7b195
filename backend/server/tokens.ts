import { jwtVerify, SignJWT } from 'jose'
import type { Caller } from './database.ts'

export interface Tokens {
  /** An access token for an account, or the service key when the role says so. */
  sign(role: Caller['role'], claims: Record<string, unknown>, seconds: number): Promise<string>
  /** Who holds this token; null when it is forged, expired or no token at all. */
  read(token: string): Promise<Caller | null>
}

/** The public key is known to every browser, so it proves nothing: it stands for an anonymous caller. */
export function createTokens(secret: string, anonKey: string): Tokens {
  const key = new TextEncoder().encode(secret)
  // Fifty screens send the same few tokens again and again; checking each once is enough.
  const known = new Map<string, { caller: Caller; until: number }>()
  return {
    sign: (role, claims, seconds) =>
      new SignJWT({ ...claims, role })
        .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
        .setIssuedAt()
        .setExpirationTime(Math.floor(Date.now() / 1000) + seconds)
        .sign(key),
    async read(token) {
      if (token === anonKey) return { role: 'anon', claims: { role: 'anon' } }
      const seen = known.get(token)
      if (seen && seen.until > Date.now()) return seen.caller
      known.delete(token)
      try {
        const { payload } = await jwtVerify(token, key, { algorithms: ['HS256'] })
        if (payload.role !== 'authenticated' && payload.role !== 'service_role') return null
        const caller: Caller = { role: payload.role, claims: payload }
        if (known.size > 1000) known.clear()
        known.set(token, { caller, until: (payload.exp ?? 0) * 1000 })
        return caller
      } catch {
        return null
      }
    },
  }
}
