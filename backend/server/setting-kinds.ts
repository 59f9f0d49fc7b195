import { isIP, isIPv4 } from 'node:net'
import { homedir } from 'node:os'
import { isThisMachine } from '../../src/core/site/this-machine.ts'

/** What a setting has to be, and how it is read: as it is meant, or null where nobody can tell. */
interface Kind {
  wanted: string
  read(text: string): string | null
}

const matching = (pattern: RegExp, wanted: string): Kind => ({
  wanted,
  read: (text) => (pattern.test(text) ? text : null),
})

const flag: Kind = {
  wanted: 'on or off',
  read(text) {
    if (/^(on|true|yes|1)$/i.test(text)) return 'on'
    return /^(off|false|no|0)$/i.test(text) ? 'off' : null
  },
}

function readAddress(text: string): string | null {
  if (/^https?:\/\//i.test(text)) return URL.canParse(text) && !new URL(text).username ? text : null
  const host = /^[^/:]*/.exec(text)?.[0] ?? ''
  const isPlain = isThisMachine(host) || isIPv4(host)
  return isPlain || host.includes('.') ? readAddress(`${isPlain ? 'http' : 'https'}://${text}`) : null
}

const address: Kind = {
  wanted: 'an address such as https://club.example, without a name or password in it',
  read: readAddress,
}

/** To which paths are added. */
const base: Kind = { ...address, read: (text) => readAddress(text)?.replace(/\/+$/, '') ?? null }

const addresses: Kind = {
  wanted: 'addresses such as https://club.example, with commas between them',
  read(text) {
    const all = text.split(/[\s,;]+/).filter(Boolean)
    const read = all.map(readAddress)
    return read.includes(null) ? null : read.join(' ')
  },
}

const domain: Kind = {
  wanted: 'one domain, such as club.example',
  read(text) {
    const site = readAddress(text)
    const host = site && new URL(site).hostname.replace(/\.$/, '')
    return host && /^[a-z\d.-]+$/.test(host) ? host : null
  },
}

/** Of a password typed as it is, an address would end at the first `/`, `?` or `#`. What is encoded already stays so. */
const encode = (text: string) => text.replace(/%(?![\da-f]{2})|[^\w%.~-]/giu, encodeURIComponent)

const database: Kind = {
  wanted: 'an address such as postgres://name:password@host:5432/database',
  read(text) {
    const [, scheme, account = '', place = ''] = /^(postgres(?:ql)?:\/\/)(.*@)?(.*)$/i.exec(text) ?? []
    if (!scheme || !/^([\w.-]*|\[[\da-f:]+\])(:\d+)?([/?]|$)/i.test(place)) return null
    const [name = '', ...password] = account.slice(0, -1).split(':')
    const typed = password.length ? `${encode(name)}:${encode(password.join(':'))}` : encode(name)
    return `${scheme}${typed}${account && '@'}${place}`
  },
}

const gameServer: Kind = {
  wanted: 'an address such as wss://tables.example/ws/poker',
  read: (text) => readAddress(text.replace(/^ws/i, 'http'))?.replace(/^http/i, 'ws') ?? null,
}

const mail: Kind = {
  wanted: 'one e-mail address',
  read: (text) => /^(?:mailto:)?([^\s@,;<>]+@[^\s@,;<>]+)$/i.exec(text)?.[1] ?? null,
}

const key = (length: number): Kind => ({
  wanted: `a key of ${length} bytes in base64url`,
  read(text) {
    const bytes = Buffer.from(text, 'base64url')
    return bytes.length === length ? bytes.toString('base64url') : null
  },
})

const anything: Kind = { wanted: 'a text', read: (text) => text }

const kinds: Record<string, Kind> = {
  PORT: {
    wanted: 'a number up to 65535',
    read: (text) => (/^\d+$/.test(text) && Number(text) < 65_536 ? text : null),
  },
  HOST: {
    wanted: 'an address of this machine, such as 127.0.0.1, or 0.0.0.0 for all',
    read: (text) => (isIP(text) || /^[a-z\d.-]+$/i.test(text) ? text : null),
  },
  // Only a shell knows what this sign stands for.
  DATA_DIR: { wanted: 'a folder', read: (text) => text.replace(/^~(?=\/|$)/, homedir()) },
  DATABASE_URL: database,
  BACKEND_URL: base,
  BACKEND_ANON_KEY: anything,
  LEGACY_BACKEND_URL: base,
  DEMO: flag,
  DEMO_PASSWORD: anything,
  ADMIN_EMAIL: mail,
  SITE_URL: addresses,
  MAIL_WEBHOOK_URL: address,
  SMS_WEBHOOK_URL: address,
  LETTERS_A_DAY: matching(/^\d{1,8}$/, 'a number of letters'),
  CODES_A_DAY: matching(/^\d{1,8}$/, 'a number of SMS'),
  EMAIL_CONFIRMATION: flag,
  PORTAL_DOMAIN: domain,
  PLATFORM_DOMAIN: domain,
  HOSTING_DOMAIN: domain,
  SERVER_ADDRESS: { wanted: 'an IPv4 address', read: (text) => (isIPv4(text) ? text : null) },
  TELEGRAM_BOT_TOKEN: anything,
  VK_APP_ID: anything,
  VK_APP_SECRET: anything,
  TELEGRAM_API_URL: base,
  INTERNAL_AUTH_SECRET: anything,
  TELEGRAM_COMMUNITY: { ...address, read: (text) => readAddress(text.replace(/^@/, 'https://t.me/')) },
  DOWNLOAD_URL: base,
  FISCAL_SERVICE_URL: address,
  GAME_SERVER_URL: gameServer,
  HANDS_KEPT_DAYS: matching(/^0*[1-9]\d*$/, 'a number of days'),
  MAP_TILES: matching(/^https?:\/\/.*\{z\}/i, 'an address such as https://maps.example/{z}/{x}/{y}.png'),
  MAP_SEARCH: address,
  PICTURE_HOSTS: addresses,
  SEO_ANALYZER_URL: address,
  ELEVENLABS_API_KEY: anything,
  VAPID_PUBLIC_KEY: key(65),
  VAPID_PRIVATE_KEY: key(32),
  VAPID_SUBJECT: {
    wanted: 'an e-mail address or that of a page',
    read: (text) => (mail.read(text) ? `mailto:${mail.read(text)}` : readAddress(text)),
  },
}

export const isSetting = (name: string) => Object.hasOwn(kinds, name)

/** Of no use without each other. */
const pairs = [
  ['VAPID_PUBLIC_KEY', 'VAPID_PRIVATE_KEY'],
  ['VK_APP_ID', 'VK_APP_SECRET'],
]

/** Leaves each setting as it is meant for all who read it later, or says which one can't be read. */
export function readAsMeant(environment: NodeJS.ProcessEnv) {
  for (const [name, { wanted, read }] of Object.entries(kinds)) {
    const text = environment[name]?.trim()
    if (!text) continue
    const meant = read(text)
    if (meant === null) throw new Error(`${name} has to be ${wanted}`)
    environment[name] = meant
  }
  for (const pair of pairs)
    if (pair.filter((name) => environment[name]).length === 1)
      throw new Error(`${pair.join(' and ')} have to be set together`)
}
