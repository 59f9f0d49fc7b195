/*
 * Turns a piece of news and its entry into a title, a text and the label of a button. News that
 * leads to a table returns early; 'out' and 'ticket' share one text of place, reason and prize.
 */
import { findEndByHand } from '../online-entry.ts'
import { describeMove, MOVED } from '../play/moves.ts'
import { formatPrize } from '../prizes.ts'
import type { OwnOnlineEntry } from '../queries.ts'
import type { News } from './news.ts'

/** What a player reads about one of his tournaments, and on the button that leads there. */
export function describeNews(
  news: News,
  entry: OwnOnlineEntry,
  /** Entries to live tournaments that he has won. */
  tickets: number,
): { title: string; text: string; way: string } {
  const { tournament, hunter, finish_position: place, prize_amount: amount } = entry
  if (news === 'begun') return { title: 'Турнир начался', text: tournament.name, way: 'Войти за стол' }
  if (news === 'resumed') return { title: 'Турнир продолжается', text: tournament.name, way: 'Войти за стол' }
  const name = `«${tournament.name}»`
  if (news === 'moved')
    return { title: MOVED, text: `${name}. ${describeMove(entry)}`, way: 'Перейти сейчас' }
  // An end by the administrator goes before the hunter, and a winner is never told that somebody
  // beat him.
  const why = findEndByHand(entry) ?? (hunter && place !== 1 ? `Вас выбил: ${hunter.name}` : null)
  const prize = formatPrize({ amount, points: 0, tickets })
  // Empty parts drop out before the join, so third place without reason or prize leaves just the
  // name and `3-е место`.
  const text = [`${name}: ${place}-е место`, why, prize && `Ваш выигрыш: ${prize}`].filter(Boolean).join('. ')
  if (news === 'ticket') return { title: 'Вы выиграли билет!', text, way: 'К билету' }
  return {
    title: place === 1 ? 'Вы выиграли турнир!' : 'Турнир для вас закончился',
    text,
    way: 'Посмотреть итоги',
  }
}
