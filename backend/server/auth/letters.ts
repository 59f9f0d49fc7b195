import { type Message, send } from '../../functions/shared/send.ts'
import type { Database } from '../database.ts'
import type { Proof, Purpose } from './proofs.ts'

type Letter = { subject: string; lines(link: string, code: string): string[] }

const letters: Record<Exclude<Purpose, 'sms'>, Letter> = {
  signup: {
    subject: 'Подтвердите почту',
    lines: (link) => [
      'Остался один шаг до регистрации в Tavrello. Подтвердите адрес:',
      link,
      'Ссылка действует сутки. Если вы не регистрировались, просто удалите это письмо.',
    ],
  },
  magiclink: {
    subject: 'Вход в Tavrello',
    lines: (link, code) => [
      `Код для входа: ${code}`,
      `Или откройте ссылку:\n${link}`,
      'Они действуют один час. Никому их не пересылайте.',
    ],
  },
  recovery: {
    subject: 'Новый пароль',
    lines: (link) => [
      'Задайте новый пароль для Tavrello по ссылке:',
      link,
      'Ссылка действует один час. Если вы не просили её, ничего делать не нужно: пароль останется прежним.',
    ],
  },
  email_change: {
    subject: 'Подтвердите новую почту',
    lines: (link) => [
      'Чтобы входить в Tavrello с этим адресом, подтвердите его:',
      link,
      'Ссылка действует сутки. До подтверждения действует прежний адрес.',
    ],
  },
}

/** Sends a proof to its recipient; `link` is the address that redeems it. */
export async function sendProof(database: Database, proof: Proof, link: string) {
  const { purpose, recipient, code } = proof
  const message: Message =
    purpose === 'sms'
      ? { kind: 'sms', recipient, body: `Код для входа в Tavrello: ${code}` }
      : {
          kind: 'mail',
          recipient,
          subject: letters[purpose].subject,
          body: letters[purpose].lines(link, code).join('\n\n'),
        }
  await send(message, {
    keep: async ({ kind, recipient, subject, body }) => {
      await database.run(
        'insert into public.outbox (kind, recipient, subject, body) values ($1, $2, $3, $4)',
        [kind, recipient, subject ?? null, body],
      )
    },
  })
}
