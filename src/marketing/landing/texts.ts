/*
 * Holds the fixed content of the landing page as plain data, apart from what editors can write.
 * LandingShowcase draws the tabs, and LandingSections draws the steps, the comparison and the
 * quotes. Everything is computed once on import, including the example address, which needs the
 * browser's location. Icons are kept as components and not as elements, so the place that draws
 * them sets the size. Tones are names of theme colours, from which the sections compose CSS
 * variables.
 */
import {
  Bell,
  Building2,
  ChartColumn,
  Globe,
  House,
  Layers,
  LayoutTemplate,
  ListOrdered,
  type LucideIcon,
  Medal,
  MousePointerClick,
  Send,
  ShieldCheck,
  Timer,
  Trophy,
  Tv,
  User,
  UserPlus,
  Users,
} from 'lucide-react'
import { getClubAddresses } from '@/core/site/site-mode.ts'
import type { Screenshot } from '../Screenshots.tsx'

/** A colour of the theme. */
export type Tone = 'accent' | 'live' | 'warning' | 'violet' | 'pink' | 'blue' | 'cyan'

interface ShowcaseTab {
  /**
   * Serves as the option's value in Choices and as the key of the panel, so it must be unique.
   */
  id: string
  label: string
  icon: LucideIcon
  title: string
  desc: string
  screenshots: readonly Screenshot[]
  /**
   * Colours the panel's frame: 'live' becomes var(--mantine-color-live-5), so the theme must have
   * a colour of that name.
   */
  borderColor: Tone
  features: readonly string[]
}

/**
 * The type demands at least one tab, which lets LandingShowcase fall back to the first entry
 * without a check for undefined. The order is that of the options. The id 'tournament' is also the
 * initial choice there; if it were renamed, the fallback would open whichever tab comes first. The
 * braces in the push features are ordinary characters of a string, and nothing is filled in here.
 */
export const LANDING_SHOWCASE_TABS: readonly [ShowcaseTab, ...ShowcaseTab[]] = [
  {
    id: 'tournament',
    label: 'Турнир',
    icon: Trophy,
    title: 'Управление турниром',
    desc: 'Весь вечер на одном экране: таймер с 3D-кольцом, текущие и следующие блайнды, средний стек, призовой фонд RPS и рассадка. Нажали «Паузу» — остановились часы на всех экранах зала.',
    screenshots: [{ name: 'tournament-management', alt: 'Управление турниром — Club Admin', badge: 'Live' }],
    borderColor: 'accent',
    features: ['Таймер', 'Блайнды', 'Рассадка', 'RPS Фонд', 'Игроки'],
  },
  {
    id: 'tv',
    label: 'TV экран',
    icon: Tv,
    title: 'Внешний экран для TV',
    desc: 'Кольцо времени, блайнды, призовой фонд, средний стек и бегущая строка на любом телевизоре клуба. FHD, 2K или 4K экран определит сам.',
    screenshots: [
      { name: 'timer-fullscreen-live', alt: 'Внешний таймер — Live режим', badge: 'Live' },
      { name: 'timer-fullscreen-break', alt: 'Внешний таймер — Перерыв', badge: 'Перерыв' },
      { name: 'external-timer-themed', alt: 'Внешний таймер — Тематический', badge: 'Тематика' },
    ],
    borderColor: 'live',
    features: ['3D-кольцо', 'Блайнды', 'RPS Фонд', 'Средний стек', 'Бегущая строка'],
  },
  {
    id: 'seating',
    label: 'Рассадка',
    icon: Users,
    title: 'Рассадка & Балансировка столов',
    desc: 'Карта столов с аватарами, стеками в больших блайндах и средним стеком. До 20 столов выравниваются по одной кнопке, ре-энтри — тоже одним тапом.',
    screenshots: [
      { name: 'seating-management', alt: 'Рассадка игроков', badge: 'Рассадка' },
      { name: 'table-balancing', alt: 'Балансировка столов', badge: 'Балансировка' },
    ],
    borderColor: 'violet',
    features: ['Авто-баланс', 'До 20 столов', 'Re-entry', 'Средний стек в BB'],
  },
  {
    id: 'blinds',
    label: 'Блайнды',
    icon: Layers,
    title: 'Блайнды & Призовой фонд',
    desc: 'Возьмите готовую структуру — Турбо, Стандарт или Deep Stack — и поправьте любой уровень прямо по ходу игры. Призовой фонд RPS складывается из входов сам.',
    screenshots: [
      { name: 'blind-structure', alt: 'Структура блайндов', badge: 'Блайнды' },
      { name: 'prize-distribution', alt: 'Распределение призового фонда RPS', badge: 'RPS Фонд' },
    ],
    borderColor: 'live',
    features: ['Турбо', 'Стандарт', 'Deep Stack', 'Авторасчёт RPS'],
  },
  {
    id: 'push',
    label: 'Push',
    icon: Bell,
    title: 'Push-уведомления',
    desc: 'Новый турнир, напоминание о старте, результаты — игроки узнают о них сами, вашими словами. А вы выбираете, о чём телефон сообщает вам.',
    screenshots: [
      {
        name: 'push-notifications-players',
        alt: 'Push-уведомления — шаблоны для игроков',
        badge: 'Шаблоны',
      },
      {
        name: 'push-notifications-admin',
        alt: 'Push-уведомления — настройки админа',
        badge: 'Панель админа',
      },
    ],
    borderColor: 'pink',
    features: ['Переменные {name}, {date}', 'Re-entry запросы', 'Переключатели'],
  },
  {
    id: 'telegram',
    label: 'Telegram',
    icon: Send,
    title: 'Telegram Integration',
    desc: 'Пошаговый мастер: бот, канал публикаций, оформление, mini app. Кнопку в вашем боте он настроит сам, а всё вместе займёт минут пять.',
    screenshots: [
      { name: 'telegram-integration', alt: 'Telegram Integration — настройка', badge: 'Интеграция' },
      { name: 'telegram-mini-app', alt: 'Telegram Mini App — настройка', badge: 'Mini App' },
    ],
    borderColor: 'blue',
    features: ['Бот', 'Канал', 'Брендинг', 'Mini App'],
  },
  {
    id: 'templates',
    label: 'Шаблоны',
    icon: LayoutTemplate,
    title: 'Шаблоны турниров',
    desc: 'Опишите турнир один раз — и заводите следующий за секунды. Фризаут, ре-энтри с аддоном, нокаут: у каждого своя структура блайндов.',
    screenshots: [{ name: 'tournament-templates', alt: 'Шаблоны турниров', badge: 'Шаблоны' }],
    borderColor: 'cyan',
    features: ['Freezeout', 'Re-entry', 'Knockout', 'Кастомный'],
  },
]

const EXAMPLE_ADDRESS = getClubAddresses('polnoch', location)[0]?.replace(/^https?:\/\//, '')

/**
 * With as const the entries are a readonly tuple, so its length is known to the compiler and
 * nobody can change the list by accident.
 */
export const LANDING_APP_BENEFITS = [
  {
    icon: ShieldCheck,
    title: 'Не зависит от блокировок',
    text: 'Работает прямо в браузере: без VPN и без ограничений.',
  },
  {
    icon: MousePointerClick,
    title: 'Установка за 3 секунды',
    text: 'Игрок открывает ссылку, выбирает «Добавить на главный экран» — готово.',
  },
  {
    icon: Bell,
    title: 'Push-уведомления',
    text: 'Настоящие, как у обычного приложения, но без магазина приложений.',
  },
  {
    icon: Globe,
    title: 'Свой домен клуба',
    text: `Короткий адрес с вашим именем, например ${EXAMPLE_ADDRESS}, вместо длинных ссылок.`,
  },
] as const

/**
 * Here each picture has an icon beside its badge; the pictures of the showcase tabs do without
 * one.
 */
export const LANDING_APP_SCREENSHOTS: readonly Screenshot[] = [
  { name: 'pwa-home', alt: 'PWA клуба — главная', badge: 'Главная', icon: House },
  { name: 'pwa-tournaments', alt: 'Турниры — PWA', badge: 'Турниры', icon: Trophy },
  { name: 'pwa-profile', alt: 'Профиль игрока', badge: 'Профиль', icon: User },
  { name: 'pwa-rating', alt: 'Рейтинг и подиум', badge: 'Рейтинг', icon: ChartColumn },
  { name: 'pwa-results', alt: 'Результаты турнира', badge: 'Результаты', icon: ListOrdered },
  { name: 'pwa-leaderboard', alt: 'Лидерборд и подиум', badge: 'Подиум', icon: Medal },
  { name: 'pwa-community', alt: 'Сообщество клуба', badge: 'Сообщество', icon: Users },
]

/**
 * Without as const, isOpen is a plain boolean for whoever reads the list, not the literal true or
 * false of each entry.
 */
export const LANDING_APP_WAYS = [
  { text: 'Telegram — блокировки РКН', isOpen: false },
  { text: 'App Store — дорогая модерация', isOpen: false },
  { text: 'PWA — работает всегда', isOpen: true },
  { text: 'Свой домен клуба', isOpen: true },
]

interface Step {
  /**
   * A string, because the leading zero is shown; a number would turn '01' into 1. It is also the
   * React key, so no two steps may share it. Screen readers don't get it, as the ordered list
   * counts by itself.
   */
  num: string
  title: string
  desc: string
  icon: LucideIcon
  /**
   * Goes into the icon's colour: 'accent' becomes var(--mantine-color-accent-5).
   */
  color: Tone
}

/**
 * The order is the order of the steps, and the index also sets how late each one appears.
 * LandingSections says "4 шага" in a fixed text, which has to change along with the number of
 * entries here.
 */
export const LANDING_STEPS: readonly Step[] = [
  {
    num: '01',
    title: 'Регистрация',
    desc: 'Создайте аккаунт за 30 секунд',
    icon: UserPlus,
    color: 'accent',
  },
  {
    num: '02',
    title: 'Создание клуба',
    desc: 'Название, логотип, стиль — ваш бренд',
    icon: Building2,
    color: 'violet',
  },
  {
    num: '03',
    title: 'Первый турнир',
    desc: 'Шаблон, блайнды, рассадка — автоматически',
    icon: Timer,
    color: 'live',
  },
  {
    num: '04',
    title: 'Результаты',
    desc: 'Рейтинг RPS обновится мгновенно',
    icon: Trophy,
    color: 'warning',
  },
]

/**
 * The usual row of the comparison: the platform has the feature, a spreadsheet and paper don't.
 * Rows that differ spread this one and override a field.
 */
const only = (feature: string) => ({ feature, us: true, excel: false, paper: false })

/**
 * An override has to follow the spread, since the later property wins: { ...only('X'), excel: true
 * } gives us and excel true and paper false, while the other way round excel would be false again.
 * Each feature is the React key of its row, so names must not repeat. The positions 0 to 10 reach
 * the stylesheet as --place.
 */
export const LANDING_COMPARISON_ROWS = [
  only('Турнирный таймер'),
  only('Авто-рассадка'),
  only('Мобильное PWA'),
  only('Рейтинг ELO + RPS'),
  only('Telegram Mini App'),
  only('Внешний экран для TV'),
  only('Кросс-клубный рейтинг'),
  only('Push-уведомления'),
  only('PWA без App Store'),
  { ...only('Структура блайндов'), excel: true },
  { ...only('Аналитика P&L'), excel: true },
]

/**
 * The quotation marks are added by LandingSections, so text goes without them. The name is the
 * React key and must be unique. A card suit stands in place of a portrait and is hidden from
 * screen readers.
 */
export const LANDING_TESTIMONIALS = [
  {
    name: 'Олег С.',
    role: 'Владелец клуба «Полночь»',
    text: 'Переехали из таблицы за один день. Рассадка и таймер больше не висят на мне: с каждого турнира это два часа.',
    avatar: '♠',
  },
  {
    name: 'Марта Р.',
    role: 'Директор покерной лиги',
    text: 'В лиге четыре клуба и одна таблица лидеров. Рейтинг RPS сводит их сам, и считать очки вручную больше не нужно.',
    avatar: '♦',
  },
  {
    name: 'Андрей М.',
    role: 'Управляющий клуба «Северный берег»',
    text: 'Mini App в Telegram полюбили сразу: запись на турнир занимает секунды, и ничего не надо устанавливать.',
    avatar: '♣',
  },
]
