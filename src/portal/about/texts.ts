/*
 * Holds the built-in texts of the about page as plain data, which `AboutPage` maps to figures,
 * cards and questions in the order given here. The figures can be replaced by stored texts,
 * matched by their position in the list; steps, modules and questions are shown as they stand.
 * Modules also carry a path, and those marked with a `site` get their full address only when the
 * page renders.
 */
import {
  Activity,
  Building2,
  CalendarDays,
  type LucideIcon,
  Settings,
  Smartphone,
  Spade,
  Star,
  Timer,
  TrendingUp,
  Trophy,
  Users,
} from 'lucide-react'

/**
 * What steps and modules have in common; the figures have a value and a label instead.
 */
interface Told {
  /**
   * The component, not a rendered element, so that the page can set its size and hide it from
   * screen readers.
   */
  icon: LucideIcon
  /**
   * Also the React key of its card, so no two titles within one list may be the same.
   */
  title: string
  text: string
}

/** The page's own figures, until its editors have written others. */
export const ABOUT_STATS = [
  { icon: Users, value: '1000+', label: 'Активных игроков' },
  { icon: Trophy, value: '500+', label: 'Турниров проведено' },
  { icon: Spade, value: '10+', label: 'Покерных клубов' },
  { icon: Star, value: '4.9/5', label: 'Средняя оценка' },
]

/**
 * The order is the numbering: the page writes a fixed 0 before the index plus one, giving 01 to
 * 04. With a tenth step that would read 010.
 */
export const ABOUT_STEPS: readonly Told[] = [
  {
    icon: Building2,
    title: 'Клуб подключается',
    text: 'Владелец регистрирует клуб и сразу получает пульт директора, рейтинг, страницы клуба и мини-приложение.',
  },
  {
    icon: Timer,
    title: 'Директор проводит турниры',
    text: 'Блайнды, таймер, столы и выплаты собраны на одном экране. Результаты записываются сами.',
  },
  {
    icon: Activity,
    title: 'Рейтинг обновляется',
    text: 'После каждого турнира система заново считает рейтинг ELO и очки RPS.',
  },
  {
    icon: TrendingUp,
    title: 'Игроки растут',
    text: 'У каждого есть ранг, место в кросс-клубном рейтинге и личная аналитика.',
  },
]

/** `site` names where the page is, when it isn't on the portal. */
export const ABOUT_MODULES: readonly (Told & { to: string; site?: 'platform' })[] = [
  {
    icon: Timer,
    title: 'Турнирный директор',
    text: 'Часы, рассадка и выбывания на всех экранах зала',
    to: '/vovivudu',
    site: 'platform',
  },
  {
    icon: Settings,
    title: 'Админ-панель',
    text: 'Управление платформой и её содержанием',
    to: '/admin',
    site: 'platform',
  },
  {
    icon: Building2,
    title: 'Club Admin',
    text: 'Турниры, игроки и команда вашего клуба',
    to: '/club-admin',
    site: 'platform',
  },
  {
    icon: Trophy,
    title: 'Кросс-клубный рейтинг',
    text: 'Все игроки города в одной таблице',
    to: '/cross-rating',
  },
  {
    icon: CalendarDays,
    title: 'Календарь турниров',
    text: 'Кто и когда играет в этом месяце',
    to: '/calendar',
  },
  {
    icon: Smartphone,
    title: 'Мобильные приложения',
    text: 'У каждого клуба своё, прямо в браузере телефона',
    to: '/clans',
  },
]

/**
 * Each pair is the question, then its answer; the page hands the whole list to `Questions` and
 * looks up no stored text for it.
 */
export const ABOUT_FAQ: readonly (readonly [question: string, answer: string])[] = [
  ['Как подключить клуб?', 'Зарегистрируйтесь и создайте клуб. Первый турнир можно объявить в тот же вечер.'],
  [
    'Какие форматы турниров поддерживаются?',
    'Фризаут, ре-энтри с аддоном и нокаут. Структуру блайндов и выплаты клуб задаёт сам или берёт готовые.',
  ],
  [
    'Как работает рейтинг?',
    'Каждый турнир приносит очки RPS: чем больше игроков и выше место, тем больше. Результаты всех клубов складываются в один рейтинг.',
  ],
  [
    'Есть ли интеграция с Telegram?',
    'Да. У клуба может быть свой бот с мини-приложением: в нём игроки записываются на турниры и следят за рейтингом.',
  ],
]
