/*
 * Holds the questions and answers for newcomers as fixed data, each with an icon. The screen that
 * draws them takes both order and numbering from the array, so a new entry belongs where it should
 * be read. Figures in the answers, such as the 30 000 chips, are plain words that follow no
 * setting.
 */
import {
  Clock,
  Coins,
  Crown,
  Layers,
  ListOrdered,
  type LucideIcon,
  Receipt,
  Scale,
  TrendingUp,
  Users,
} from 'lucide-react'

interface Question {
  /**
   * The component itself, not a finished element: the screen that draws it sets the size.
   */
  icon: LucideIcon
  /**
   * Serves as the React key of its card as well, so two entries must not share the same wording.
   */
  question: string
  /**
   * Rendered as a plain string, so markup written here would show up as characters.
   */
  answer: string
}

/** What newcomers ask, in the order in which they ask it. */
export const MINI_APP_FAQ: readonly Question[] = [
  {
    icon: Scale,
    question: 'Турниры законны?',
    answer: 'Да. Это спортивные турниры, денежных призов в них нет.',
  },
  {
    icon: Users,
    question: 'Зачем играть без призов?',
    answer:
      'Ради людей и самой игры. За профессиональными столами, с дилером и часами, вы растёте быстрее, чем дома.',
  },
  {
    icon: TrendingUp,
    question: 'Как работает рейтинг RPS?',
    answer:
      'Каждый турнир приносит очки: чем больше игроков и чем выше место, тем больше. Сумма показывает ваше место среди всех.',
  },
  {
    icon: Crown,
    question: 'Что такое VIP-турниры?',
    answer: 'Вечера по приглашению. Их получают игроки с вершины рейтинга.',
  },
  {
    icon: Receipt,
    question: 'Что покрывает организационный взнос?',
    answer: 'Оборудование, фишки, зал и обслуживание. Сами фишки денег не стоят и на деньги не меняются.',
  },
  {
    icon: Layers,
    question: 'Какие бывают форматы?',
    answer:
      'Фризаут: одна попытка. Ре-энтри: можно вернуться за стол. Ребай: докупить фишки. Баунти: очки ещё и за нокауты.',
  },
  {
    icon: Clock,
    question: 'Что такое поздняя регистрация?',
    answer: 'Время после старта, когда ещё можно сесть за стол. Последний уровень указан в описании турнира.',
  },
  {
    icon: Coins,
    question: 'Сколько фишек на старте?',
    answer: 'Стандартный стек: 30 000 фишек. Если у турнира он другой, это сказано в описании.',
  },
  {
    icon: ListOrdered,
    question: 'Как работает лист ожидания?',
    answer:
      'Если мест нет, встаньте в очередь. Освободившееся место достаётся первому в ней, и его нужно подтвердить за несколько минут.',
  },
]
