import { readVoucher } from '../../../src/core/made-up-email.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'
import { learnSiteName } from './platform.ts'
import { send, Unsent } from './send.ts'
import { ownPage } from './sites.ts'
import { callBot } from './telegram/telegram-api.ts'

const REMOVE = 'войдите и уберите чужой вход в профиле'
const WORDS: Record<string, (detail: string) => string> = {
  added: (way) =>
    `ваш аккаунт теперь открывает и ${way.startsWith('+') ? 'номер' : 'почта'} ${way}. Если это сделали не вы, ${REMOVE}`,
  joined: () => 'два аккаунта стали одним, и его открывают входы обоих. Если это сделали не вы, напишите нам',
  leaving: () =>
    'через 14 дней этот вход перестанет открывать ваш аккаунт. Если об этом просили не вы, войдите и оставьте его в профиле',
  asked: (number) =>
    `кто-то просит открыть ему ваш аккаунт по номеру ${number}. Через 14 дней это случится, если в аккаунт никто не зайдёт. Если это не вы, войдите и ответьте «Это не я» в профиле`,
  'passed on': (number) =>
    `номер ${number} открывает теперь другой аккаунт: его новый владелец завёл свой. Если это ваш номер, войдите и добавьте его снова в профиле`,
  recovered: (email) =>
    `ваш аккаунт открыли по письму на ${email}, чтобы задать новый пароль. Если это сделали не вы, ${REMOVE}`,
  returned: () =>
    'администратор передал ваши игры и рейтинг аккаунту, владелец которого назвал их своими. Этот вход его не открывает. Если это были не вы, напишите нам',
  removed: () => 'этот вход больше не открывает ваш аккаунт. Остальные входы видны в профиле',
}

/** Where nothing can be put right in the profile: the front page says how the platform is reached. */
const TO_US = ['joined', 'returned']

/** What an administrator of the platform has decided about somebody's club. */
const CLUB_WORDS: Record<string, (name: string) => string> = {
  'club hidden': (name) =>
    `администратор платформы скрыл ваш клуб «${name}» из каталога и афиши. Клуб работает, и его участникам он открыт`,
  'club shown': (name) => `администратор платформы снова показал ваш клуб «${name}» в каталоге и афише`,
  'club deleted': (name) =>
    `администратор платформы удалил ваш клуб «${name}». Результаты и общий рейтинг остались у тех, кто вступил в клуб сам`,
}

/**
 * Tells people by whatever opens their account that somebody has changed what else does, or decided about their club. News
 * that is being told, or couldn't be, isn't given out again for a while.
 */
export async function tellHolders() {
  const tend = (p_told: number[]) => unwrap(serviceClient().rpc('tend_sign_in_ways', { p_told }))
  for (let news = await tend([]); news.length; ) {
    const site = await learnSiteName(null)
    const told = await Promise.all(
      news.map(async ({ id, address, kind, detail }) => {
        const ofClub = CLUB_WORDS[kind]?.(detail ?? '')
        const ofWay = WORDS[kind]?.(detail ?? '')
        // What only a later version tells waits for that.
        if (!ofClub && !ofWay) return []
        const text = ofClub ?? `${ofWay}: ${ownPage(TO_US.includes(kind) ? '/' : '/profile')}`
        return (await tell(address, ofClub ? 'Ваш клуб' : 'Вход в аккаунт', `${site}: ${text}`)) ? [id] : []
      }),
    )
    news = await tend(told.flat())
  }
}

/** False when it surely hasn't arrived, and may be tried again. */
async function tell(address: string, subject: string, body: string): Promise<boolean> {
  const { way, number = '' } = readVoucher(address) ?? {}
  try {
    if (!way) await send({ kind: 'mail', recipient: address, subject, body })
    if (way === 'phone') await send({ kind: 'sms', recipient: `+${number}`, body })
    const bot = process.env.TELEGRAM_BOT_TOKEN
    if (way !== 'telegram' || !bot) return true
    const answer = await callBot(bot, 'sendMessage', { chat_id: number, text: body })
    // Whoever has never written to the bot can't be told by it.
    return !(answer.parameters?.retry_after || (answer.isSilent && !answer.mayBeDone))
  } catch (error) {
    console.warn('[tell-holders] not told:', error)
    return !(error instanceof Unsent && error.passes)
  }
}
