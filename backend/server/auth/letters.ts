import { platformName } from '../../../src/core/site/platform-name.ts'
import { learnPlatformName } from '../../functions/shared/platform-name.ts'
import { send } from '../../functions/shared/send.ts'
import type { Database } from '../database.ts'
import type { Account } from './accounts.ts'
import { describeHolder } from './holder.ts'

const letters = {
  signup: {
    subject: 'Подтвердите почту',
    lines: (link: string) => [
      `Остался один шаг до регистрации в ${platformName()}. Подтвердите адрес:`,
      link,
      'Ссылка действует сутки. Если вы не регистрировались, просто удалите это письмо.',
    ],
  },
  recovery: {
    subject: 'Новый пароль',
    lines: (link: string) => [
      `Задайте новый пароль для ${platformName()} по ссылке:`,
      link,
      'Ссылка действует один час. Если вы не просили её, ничего делать не нужно: пароль останется прежним.',
    ],
  },
  email_change: {
    subject: 'Подтвердите новую почту',
    lines: (link: string, holder: string) => [
      `Этот адрес хотят добавить в ${platformName()}. Он будет открывать ${holder}.`,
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
  await learnPlatformName()
  const { subject, lines } = letters[occasion]
  const body = lines(link, describeHolder(account)).join('\n\n')
  const keep = async () => {
    await database.run(
      `insert into public.outbox (kind, recipient, subject, body) values ('mail', $1, $2, $3)`,
      [recipient, subject, body],
    )
  }
  await send({ kind: 'mail', recipient, subject, body }, keep)
}
