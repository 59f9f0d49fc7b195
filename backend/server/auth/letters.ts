import { learnSiteName } from '../../functions/shared/platform.ts'
import { send } from '../../functions/shared/send.ts'
import type { Database } from '../database/database.ts'
import type { Account } from './accounts.ts'
import { describeHolder } from './holder.ts'

/** The site's name stands before a colon: inside a sentence, Russian would want another form of it. */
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
    lines: (site: string, link: string, holder: string) => [
      `${site}: этот адрес хотят добавить к аккаунту. Он будет открывать ${holder}.`,
      'Если это ваш аккаунт, подтвердите адрес:',
      link,
      'Если не ваш, просто удалите письмо: его владелец смог бы входить туда вместе с вами. Ссылка действует сутки.',
    ],
  },
}

export type Occasion = keyof typeof letters

export async function sendLetter(
  database: Database,
  occasion: Occasion,
  account: Account,
  recipient: string,
  link: string,
) {
  const { subject, lines } = letters[occasion]
  const site = await learnSiteName(new URL(link).searchParams.get('redirect_to'))
  const body = lines(site, link, describeHolder(account)).join('\n\n')
  const keep = async () => {
    await database.run(
      `insert into public.outbox (kind, recipient, subject, body) values ('mail', $1, $2, $3)`,
      [recipient, subject, body],
    )
  }
  await send({ kind: 'mail', recipient, subject, body }, keep)
}
