import type { Database } from '@/core/backend/database.types.ts'
import { formatDate, formatShortDate } from '@/ui/text/format.ts'

export type SignInWay = Database['public']['Functions']['get_sign_in_ways']['Returns'][number]

const TITLES: Record<string, string> = { email: 'Email', telegram: 'Telegram', phone: 'Телефон', vk: 'VK' }

export const titleOfWay = ({ way }: SignInWay) => TITLES[way ?? ''] ?? 'Вход'

/** Whose it is, and since or until when it stays. */
export const factsOf = ({ name, came_at, goes_from }: SignInWay) =>
  [
    name,
    came_at && `добавлен ${formatShortDate(came_at)}`,
    goes_from && `можно убрать с ${formatShortDate(goes_from)}`,
  ].filter((fact): fact is string => Boolean(fact))

/** What an address waits for that is to take the place of the present one. */
export const describeComing = ({ name, counts_from }: SignInWay) =>
  counts_from
    ? `Почта сменится на ${name}, когда вы откроете ссылки из писем на обеих. Если прежняя не ответит, это случится ${formatDate(counts_from)}.`
    : `Почта ${name} начнёт открывать аккаунт, когда вы откроете ссылку из письма.`
