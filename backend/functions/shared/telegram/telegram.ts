import { createHash, createHmac, timingSafeEqual } from 'node:crypto'

export interface TelegramUser {
  id: string
  firstName: string
  lastName: string
  username: string
  photoUrl: string
}

const DAY = 24 * 3600

/** The two ways in which Telegram vouches for a user derive their key from the bot's token differently. */
const keys = {
  widget: (token: string) => createHash('sha256').update(token).digest(),
  launch: (token: string) => createHmac('sha256', 'WebAppData').update(token).digest(),
}

export function signFields(fields: [string, string][], way: keyof typeof keys, token: string): string {
  const lines = fields.map(([name, value]) => `${name}=${value}`).sort()
  return createHmac('sha256', keys[way](token)).update(lines.join('\n')).digest('hex')
}

function isSigned(fields: [string, string][], way: keyof typeof keys, token: string): boolean {
  const given = Buffer.from(fields.find(([name]) => name === 'hash')?.[1] ?? '', 'hex')
  const rest = fields.filter(([name]) => name !== 'hash')
  const right = Buffer.from(signFields(rest, way, token), 'hex')
  return given.length === right.length && timingSafeEqual(given, right)
}

const toUser = (fields: Record<string, unknown>): TelegramUser => ({
  id: String(fields.id),
  firstName: String(fields.first_name ?? ''),
  lastName: String(fields.last_name ?? ''),
  username: String(fields.username ?? ''),
  photoUrl: String(fields.photo_url ?? ''),
})

type Proof = { user: TelegramUser; token: string } | 'forged' | 'old'

/**
 * The signature covers the fields as lines of one text, so several fields joined into one would have the same. A proof
 * therefore counts only with a person and a moment that can be read.
 */
function toProof(user: TelegramUser, signedAt: unknown, token: string, now: number): Proof {
  if (!/^[1-9]\d*$/.test(user.id)) return 'forged'
  return Number(signedAt) >= now - DAY ? { user, token } : 'old'
}

const WIDGET_FIELDS = ['id', 'first_name', 'last_name', 'username', 'photo_url', 'auth_date', 'hash']

/** The fields that the login widget hands to a page. */
export function readWidget(sent: Record<string, unknown>, tokens: string[], now: number): Proof {
  const fields = WIDGET_FIELDS.flatMap((name): [string, string][] =>
    sent[name] === undefined || sent[name] === null ? [] : [[name, String(sent[name])]],
  )
  const token = tokens.find((candidate) => isSigned(fields, 'widget', candidate))
  return token ? toProof(toUser(sent), sent.auth_date, token, now) : 'forged'
}

/** The launch data of a mini app. Some pages decode it once more than it was encoded. */
export function readLaunchData(raw: string, tokens: string[], now: number): Proof {
  const readings = [
    [...new URLSearchParams(raw)],
    raw.split(/&(?=[a-z_]+=)/).map((part): [string, string] => {
      const at = part.indexOf('=')
      return [part.slice(0, at), part.slice(at + 1)]
    }),
  ]
  for (const fields of readings) {
    const token = tokens.find((candidate) => isSigned(fields, 'launch', candidate))
    if (!token) continue
    const values = Object.fromEntries(fields)
    return toProof(toUser(JSON.parse(values.user ?? '{}')), values.auth_date, token, now)
  }
  return 'forged'
}
