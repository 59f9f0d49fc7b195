/*
 * Holds the texts and pictures of the feature pages and finds the set that belongs to an address.
 * The table here carries the body of each page, while its heads and its description for the
 * document come from the seo module under the same slugs. findFeature joins the three into one
 * object, so a page needs a single call. It gives an answer for any string, which spares the
 * callers a case for an unknown page.
 */
import { describeFeature, FEATURE_HEADS, type FeatureSlug } from '@/core/seo/features.ts'
import type { Tone } from './landing/texts.ts'
import type { Screenshot } from './Screenshots.tsx'

/**
 * The body of one feature page. What the seo module already supplies for the slug isn't repeated
 * here; findFeature adds it.
 */
interface FeatureContent {
  /** A few words above the title. */
  subtitle: string
  /**
   * Shares its type with the landing's sections, so a new tone has to be added there before it can
   * be used here.
   */
  tone: Tone
  /**
   * The order is the one in which Screenshots shows them and the enlarged view turns them. There
   * alt also serves as React key and picture id, so it must differ within one list. The same name
   * may come back on another page with another alt, as timer-fullscreen-live does for the timer
   * and the external screen.
   */
  images: readonly Screenshot[]
  /** The pictures show phones, also on wide pages. */
  hasPhones?: true
  /**
   * Title and one or two sentences, as plain strings: markup in them would be shown as text by
   * React.
   */
  highlights: readonly { title: string; desc: string }[]
  /**
   * Short phrases without a description, for whom or for what the feature is meant.
   */
  useCases: readonly string[]
}

/**
 * The Record type ties this table to FeatureSlug: a slug added there doesn't compile until it has
 * an entry here, and a misspelt key is refused. Some facts are told twice and have to be changed
 * together: the scales FHD 1×, 2K 1.15× and 4K 1.35× stand under both timer and external-screen,
 * and push messages appear under seating, lobby and miniapp. The numbers in the texts are only
 * words; nothing here computes them or reads them from the settings of the product.
 */
const FEATURE_PAGE_CONTENT: Record<FeatureSlug, FeatureContent> = {
  timer: {
    subtitle: 'Pro-Level Tournament Clock',
    tone: 'accent',
    images: [
      { name: 'tournament-management', alt: 'Управление турниром — Club Admin', badge: 'Live' },
      { name: 'timer-fullscreen-live', alt: 'Таймер — Внешний экран Live', badge: 'TV Live' },
      { name: 'timer-fullscreen-break', alt: 'Таймер — Перерыв', badge: 'Перерыв' },
    ],
    highlights: [
      {
        title: '3D-кольцо прогресса',
        desc: 'Сколько осталось до конца уровня, видно с другого края зала.',
      },
      {
        title: 'Структура блайндов',
        desc: 'Уровни сменяются сами, а любой из них можно поправить прямо во время игры.',
      },
      {
        title: 'Призовой фонд в реальном времени',
        desc: 'Складывается из входов, ре-энтри и аддонов, пока идёт запись.',
      },
      {
        title: 'Внешний экран',
        desc: 'Для телевизора картинка растёт вместе с разрешением: FHD 1×, 2K 1.15×, 4K 1.35×. Фон и частицы меняются по ходу турнира.',
      },
      {
        title: 'Бегущая строка бренда',
        desc: 'Название турнира, блайнды, фонд и число игроков — всегда под часами.',
      },
      {
        title: 'Синхронизация Broadcast',
        desc: 'Пауза, новый уровень и лишняя минута появляются на всех экранах одновременно.',
      },
    ],
    useCases: ['Оффлайн-турниры от 10 до 200 участников', 'Проекция на TV для зрителей', 'Стриминг с OBS'],
  },
  seating: {
    subtitle: 'Smart Seating Engine',
    tone: 'violet',
    images: [
      { name: 'seating-management', alt: 'Рассадка игроков', badge: 'Рассадка' },
      { name: 'table-balancing', alt: 'Балансировка столов', badge: 'Балансировка' },
    ],
    highlights: [
      { title: 'Авто-рассадка', desc: 'Жребий распределяет всех по столам поровну за одно касание.' },
      {
        title: 'Ручная пересадка',
        desc: 'Нужно иначе? Выберите игрока, стол и свободное место — остальные останутся сидеть.',
      },
      {
        title: 'Ребалансировка',
        desc: 'Игроки выбывают — система предлагает, кого куда пересадить, и вы подтверждаете план.',
      },
      { title: 'До 20 столов', desc: 'Хватит на турнир в двести участников.' },
      { title: 'Push-уведомления', desc: 'Телефон сам скажет, что столы пора выровнять.' },
      { title: 'Визуализация столов', desc: 'Карта столов: кто где сидит, с каким стеком, где есть места.' },
    ],
    useCases: ['Мульти-стол турниры', 'Турниры с листом ожидания', 'Лиги с фиксированными столами'],
  },
  lobby: {
    subtitle: 'Player Mobile Lobby',
    tone: 'live',
    hasPhones: true,
    images: [
      { name: 'pwa-tournaments', alt: 'Турниры — список и фильтры', badge: 'Турниры' },
      { name: 'pwa-home', alt: 'Главная — PWA клуба', badge: 'Главная' },
      { name: 'pwa-results', alt: 'Результаты турнира', badge: 'Результаты' },
    ],
    highlights: [
      { title: 'Стол и место', desc: 'Игрок видит их на телефоне, и после пересадки тоже.' },
      { title: 'Стек в реальном времени', desc: 'Свой стек рядом со средним по турниру.' },
      { title: 'Re-entry / Add-on', desc: 'Одно касание — и запрос уже у директора.' },
      {
        title: 'Push-уведомления',
        desc: 'Новый турнир, напоминание в день игры и занятое место приходят на телефон.',
      },
      { title: 'Адаптивный дизайн', desc: 'Одинаково удобно на телефоне, планшете и компьютере.' },
      { title: 'Без установки', desc: 'Открывается в браузере или в Telegram Mini App.' },
    ],
    useCases: [
      'Самостоятельная регистрация игроков',
      'Запрос ре-энтри прямо из-за стола',
      'Отслеживание позиции в турнире',
    ],
  },
  rating: {
    subtitle: 'Dual Rating System',
    tone: 'warning',
    hasPhones: true,
    images: [
      { name: 'pwa-rating', alt: 'Рейтинг — подиум и лидерборд', badge: 'Подиум' },
      { name: 'pwa-leaderboard', alt: 'Лидерборд — топ игроков', badge: 'Лидерборд' },
      { name: 'club-rating-admin', alt: 'Рейтинг — админ панель', badge: 'Админ' },
    ],
    highlights: [
      { title: 'ELO — клубный рейтинг', desc: 'Живёт только внутри клуба и начинается со 100 очков.' },
      {
        title: 'RPS — глобальный рейтинг',
        desc: 'Один на все клубы: 10 лучших результатов за 12 месяцев.',
      },
      {
        title: 'Весовые коэффициенты',
        desc: 'Свежее важнее: до 3 месяцев — 100 %, до 6 — 75 %, до 9 — 50 %, до 12 — 25 %.',
      },
      { title: 'Кросс-клубный лидерборд', desc: 'Игроки всех клубов платформы в одной таблице.' },
      { title: 'Автоматический расчёт', desc: 'Турнир завершён — рейтинг уже обновлён.' },
      { title: '1 RPS = 10 ₽', desc: 'Одна единица, чтобы сравнивать турниры разных клубов.' },
    ],
    useCases: ['Клубные лиги и серии', 'Межклубные чемпионаты', 'Персональная статистика игрока'],
  },
  miniapp: {
    subtitle: 'Mobile-First Player Experience',
    tone: 'blue',
    hasPhones: true,
    images: [
      { name: 'pwa-home', alt: 'PWA — главная клуба', badge: 'Главная' },
      { name: 'pwa-profile', alt: 'Профиль игрока — статистика и достижения', badge: 'Профиль' },
      { name: 'pwa-community', alt: 'Сообщество клуба', badge: 'Сообщество' },
      { name: 'pwa-rating', alt: 'Рейтинг и статусы', badge: 'Рейтинг' },
    ],
    highlights: [
      {
        title: 'PWA без App Store',
        desc: 'Ставится из браузера за 3 секунды: без VPN и без проверки в магазине.',
      },
      { title: 'Регистрация в 1 клик', desc: 'Игрок записывается на турнир прямо в приложении.' },
      {
        title: 'Профиль с достижениями',
        desc: 'Win Rate, RPS, серия призов и статусы на одном экране.',
      },
      { title: 'Push-уведомления', desc: 'Приходят на телефон, как от обычного приложения.' },
      { title: 'Рейтинг и статистика', desc: 'Подиум первой тройки и место среди всех клубов.' },
      { title: 'Telegram интеграция', desc: 'То же самое открывается кнопкой вашего бота в Telegram.' },
    ],
    useCases: [
      'Клубы без бюджета на App Store',
      'Игроки в РФ (обход блокировок)',
      'Привлечение через Telegram',
    ],
  },
  'external-screen': {
    subtitle: 'Professional TV Display',
    tone: 'live',
    images: [
      { name: 'timer-fullscreen-live', alt: 'Внешний экран — Live режим', badge: 'Live' },
      { name: 'timer-fullscreen-break', alt: 'Внешний экран — Перерыв', badge: 'Перерыв' },
      { name: 'external-timer-themed', alt: 'Внешний экран — Тематический', badge: 'Тематика' },
    ],
    highlights: [
      { title: '3D-кольцо прогресса', desc: 'Светится и меняет цвет, когда время уровня на исходе.' },
      {
        title: 'Автоопределение разрешения',
        desc: 'FHD 1×, 2K 1.15× или 4K 1.35×: масштаб подбирается сам.',
      },
      { title: 'Блайнды и уровни', desc: 'Текущие и следующие блайнды, номер уровня и время до конца.' },
      { title: 'Призовой фонд RPS', desc: 'Весь фонд турнира — и растёт он у всех на глазах.' },
      { title: 'Бегущая строка бренда', desc: 'Турнир, блайнды, фонд и число игроков одной строкой.' },
      {
        title: 'Режимы: Live / Перерыв / Тема',
        desc: 'На перерыв экран переходит вместе с часами директора, тема меняется одной кнопкой.',
      },
    ],
    useCases: ['Клубный TV в зале', 'Стриминг с OBS/SLOBS', 'Проекция на большой экран'],
  },
}

/** By the last part of a page's address; the timer's stands in for whatever isn't known. */
export function findFeature(slug: string) {
  // hasOwn looks at the table's own keys only. With the "in" operator an address ending in
  // "constructor" would pass, because every object inherits that name, and the page would get no
  // content. So "seating" stays "seating", while "constructor" and "poker" both become "timer".
  // The cast holds because the table's keys are exactly the slugs; the timer entry must remain for
  // the fallback to work.
  const known = Object.hasOwn(FEATURE_PAGE_CONTENT, slug) ? (slug as FeatureSlug) : 'timer'
  // Later parts win: if a head and a content entry had a field of the same name, the content's
  // would be kept, and head is set last of all. All three are looked up by the resolved slug and
  // not by the one passed in, so an unknown address gets the timer's description along with its
  // texts. The object is new on each call, but the lists inside it are those of the table.
  return { ...FEATURE_HEADS[known], ...FEATURE_PAGE_CONTENT[known], head: describeFeature(known) }
}
