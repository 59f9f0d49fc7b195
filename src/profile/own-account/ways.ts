import type { Database } from '@/core/backend/database.types.ts'
import { formatDate, formatShortDate } from '@/ui/text/format.ts'

export type SignInWay = Database['public']['Functions']['get_sign_in_ways']['Returns'][number]

const TITLES: Record<string, string> = { email: 'Email', telegram: 'Telegram', phone: 'Телефон', vk: 'VK' }

export const titleOfWay = ({ way }: SignInWay) => TITLES[way ?? ''] ?? 'Вход'

/** Whose it is, and since or until when it stays. */
export const factsOf = ({ name, came_at, goes_from, leaves_at, opens_at }: SignInWay) =>
  [
    name,
    came_at && `добавлен ${formatShortDate(came_at)}`,
    goes_from && `можно убрать с ${formatShortDate(goes_from)}`,
    leaves_at && `уйдёт ${formatShortDate(leaves_at)}`,
    opens_at && 'кто-то просит открыть ему аккаунт по этому номеру',
  ].filter((fact): fact is string => Boolean(fact))

/** What has been there for long goes two weeks after it was told, so that a thief can't remove it unseen. */
export const goesLater = ({ is_coming, came_at }: SignInWay) => !is_coming && !came_at

/** What is said before somebody removes a way, or calls off one that is to come. */
export const askAbout = (way: SignInWay) => ({
  title: way.is_coming ? 'Отказаться от новой почты?' : `Убрать вход «${titleOfWay(way)}»?`,
  text: [
    way.name,
    goesLater(way) && 'Он перестанет открывать аккаунт через 14 дней, а до тех пор его можно оставить',
    'На всех других устройствах придётся войти заново.',
  ]
    .filter(Boolean)
    .join('. '),
  action: way.is_coming ? 'Отказаться' : 'Убрать',
  danger: true,
})

/** What an address waits for that is to take the place of the present one. */
export const describeComing = ({ name, counts_from }: SignInWay) =>
  counts_from
    ? `Почта сменится на ${name}, когда вы откроете ссылки из писем на обеих. Если прежняя не ответит, это случится ${formatDate(counts_from)}.`
    : `Почта ${name} начнёт открывать аккаунт, когда вы откроете ссылку из письма.`
