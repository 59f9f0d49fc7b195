/*
 * Finds the handler for a request by its method and path, reads the body, and runs the handler
 * through the guard that gives repeated requests their first answer.
 */
import type { Incoming, Resources, Service } from '../http/exchange.ts'
import { lineOf } from '../limits/peers.ts'
import { createAdmin } from './admin.ts'
import { type Body, createAuthContext, type Handler } from './context.ts'
import { createOwnAccount } from './own-account.ts'
import { refusal } from './refusals.ts'
import { createPresses } from './repeated-presses.ts'
import { createSignIn } from './sign-in.ts'

/** Accounts and their sessions, as the client's `auth` operations ask for them. */
export function createAuthService(resources: Resources): Service {
  const context = createAuthContext(resources)
  const handlers: Record<string, Handler> = {
    ...createSignIn(context),
    ...createOwnAccount(context),
    ...createAdmin(context),
  }
  const answerOnce = createPresses()
  return async (incoming) => {
    // Any one account's path shares a key: `admin/users/7` is sought as `admin/users/id`, while
    // `incoming.path` keeps the 7.
    const route = incoming.path.replace(/^admin\/users\/[^/]+$/, 'admin/users/id')
    const handler = handlers[`${incoming.method} ${route}`]
    if (!handler) throw refusal('not_found')
    // Read before `answerOnce`, so an unreadable body is refused without being kept as an answer.
    const body = readBody(incoming)
    const press = incoming.method === 'GET' ? null : (incoming.query.get('press') ?? body.press ?? null)
    const known = { ...incoming, peer: lineOf(incoming.peer) }
    return answerOnce(known, press, (asked) => handler(asked, body))
  }
}

/**
 * An empty body counts as `{}`. JSON must be an object or an array: `null`, `5` and broken text
 * all end in `bad_json`.
 */
function readBody({ body, headers }: Incoming): Body {
  if (!body.length) return {}
  if (headers['content-type']?.startsWith('application/x-www-form-urlencoded'))
    return Object.fromEntries(new URLSearchParams(body.toString()))
  try {
    const value: unknown = JSON.parse(body.toString())
    if (value && typeof value === 'object') return value as Body
  } catch {}
  throw refusal('bad_json')
}
