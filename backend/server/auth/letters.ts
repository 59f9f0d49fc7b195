import { learnSiteName } from '../../functions/shared/platform.ts'
import { insistOn, send } from '../../functions/shared/send.ts'
import type { Database } from '../database/database.ts'
import type { Account } from './accounts.ts'

/**
 * The site's name stands before a colon: inside a sentence, Russian would want another form of it. Nothing that somebody has
 * typed stands in a letter to an address that may be a stranger's.
 */
const letters = {
  signup: {
    subject: 'Подтвердите почту',
    lines: (site: string, link: string) => [
      `${site}: остался один шаг до регистрации. Подтвердите адрес:`,
      link,
      'Ссылка действует сутки. Если вы не регистрировались, просто удалите это письмо.',
    ],
  },
  recovery: {
    subject: 'Новый пароль',
    lines: (site: string, link: string) => [
      `${site}: задайте новый пароль по ссылке:`,
      link,
      'Ссылка действует один час. Если вы не просили её, ничего делать не нужно: пароль останется прежним.',
    ],
  },
  email_change: {
    subject: 'Подтвердите новую почту',
    lines: (site: string, link: string) => [
      `${site}: этот адрес хотят добавить к аккаунту. Если это просили вы, подтвердите:`,
      link,
      'Если не вы, просто удалите письмо. Чей это аккаунт, видно по ссылке. Она действует сутки.',
    ],
  },
  email_release: {
    subject: 'Почту аккаунта меняют',
    // It goes to the account's holder, who has to know this address.
    lines: (site: string, link: string, email: string) => [
      `${site}: ваш аккаунт хотят открывать с другой почтой, ${email}. Эта тогда перестанет его открывать.`,
      'Подтвердите смену, если это вы, или отмените её, если не вы:',
      link,
      'Если не ответить за 14 дней, новая почта заменит эту.',
    ],
  },
  password: {
    subject: 'Пароль изменён',
    lines: (site: string, link: string) => [
      `${site}: у вашего аккаунта новый пароль. На других устройствах придётся войти заново.`,
      'Если его сменили не вы, задайте свой:',
      link,
    ],
  },
}

interface Letter {
  occasion: keyof typeof letters
  account: Account
  recipient: string
  /** The page that it is about, whose site signs. */
  target: string
  link: string
  /** The address that it is about. */
  email?: string
  /** Nobody waits for it, so a sender who is away gets it later. */
  insists?: boolean
}

/** What somebody has asked for last: letters that he has asked for before, while the sender was away, don't come as well. */
const latest = new Map<string, string>()

export async function sendLetter(
  database: Database,
  { occasion, account, recipient, target, link, email = '', insists }: Letter,
) {
  const { subject, lines } = letters[occasion]
  const body = lines(await learnSiteName(target), link, email).join('\n\n')
  const keep = async () => {
    await database.run(
      `insert into public.outbox (kind, recipient, subject, body) values ('mail', $1, $2, $3)`,
      [recipient, subject, body],
    )
  }
  const message = { kind: 'mail', recipient, subject, body } as const
  if (!insists) return send(message, keep)
  const name = [occasion, account.id, recipient].join(' ')
  const isLatest = () => latest.get(name) === link
  latest.set(name, link)
  try {
    return await insistOn(message, keep, isLatest)
  } finally {
    if (isLatest()) latest.delete(name)
  }
}
