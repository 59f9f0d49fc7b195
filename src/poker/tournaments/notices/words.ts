import { formatNumber } from '@/ui/text/format.ts'
import { findEndByHand } from '../online-entry.ts'
import { describeMove, MOVED } from '../play/moves.ts'
import type { OwnOnlineEntry } from '../queries.ts'
import type { News } from './news.ts'

/** What a player reads about one of his tournaments, and on the button that leads there. */
export function describeNews(
  news: News,
  entry: OwnOnlineEntry,
): { title: string; text: string; way: string } {
  const { tournament, hunter, finish_position: place, prize_amount: prize } = entry
  if (news === 'begun') return { title: 'Турнир начался', text: tournament.name, way: 'Войти за стол' }
  if (news === 'resumed') return { title: 'Турнир продолжается', text: tournament.name, way: 'Войти за стол' }
  const name = `«${tournament.name}»`
  if (news === 'moved')
    return { title: MOVED, text: `${name}. ${describeMove(entry)}`, way: 'Перейти сейчас' }
  const why = findEndByHand(entry) ?? (hunter && place !== 1 ? `Вас выбил: ${hunter.name}` : null)
  const told = [`${name}: ${place}-е место`, why, prize > 0 && `Ваш выигрыш: ${formatNumber(prize)} 💎`]
  return {
    title: place === 1 ? 'Вы выиграли турнир!' : 'Турнир для вас закончился',
    text: told.filter(Boolean).join('. '),
    way: 'Посмотреть итоги',
  }
}
