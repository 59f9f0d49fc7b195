import { platformName } from '@/core/site/platform-name.ts'
import type { SeoAnalyzerReply } from './analysis.ts'
import { FIRST_KEYWORDS, SAMPLE_COMPETITORS } from './options.ts'

export const FIRST_YANDEX_FORM = {
  region: 'Москва',
  businessType: 'Покерный клуб',
  mainKeywords: FIRST_KEYWORDS,
  competitors: SAMPLE_COMPETITORS,
  uniqueFeatures: 'рейтинговая система RPS, премиум сервис, элитное сообщество',
}

export type YandexForm = typeof FIRST_YANDEX_FORM

export interface YandexOptimizationResult {
  title: string
  description: string
  h1: string
  keywords: string
  geo_tags: { region: string; placename: string; position: string }
  content_suggestions: string[]
}

/** How much of a page's title and description a search shows. */
export const ROOM = { title: 60, description: 160 }

/** The first of these wordings that fits. They stand from the longest to the shortest, which always does. */
const firstFitting = (wordings: string[], most: number) =>
  wordings.find((text) => text.length <= most) ?? wordings.at(-1) ?? ''

const withoutEnd = (typed: string) => typed.trim().replace(/[\s,.]+$/, '')

/** Made from templates, where no service answers. What was typed stands as it is, as no template can inflect it. */
export function buildFallbackOptimization(form: YandexForm): YandexOptimizationResult {
  const { mainKeywords } = form
  const [business = '', region = '', features = ''] = [
    form.businessType,
    form.region,
    form.uniqueFeatures,
  ].map(withoutEnd)
  const offer = [business, region].filter(Boolean).join(', ') || 'Покер'
  const name = platformName()
  const timetable = 'Расписание турниров и запись онлайн.'
  return {
    title: firstFitting(
      [`${offer}: турниры и рейтинг — ${name}`, `${offer} — ${name}`, `Турниры и рейтинг — ${name}`],
      ROOM.title,
    ),
    description: firstFitting(
      [...(features ? [`${offer}: ${features}. ${timetable}`] : []), `${offer}. ${timetable}`, timetable],
      ROOM.description,
    ),
    h1: firstFitting([`${offer} — ${name}`, name], ROOM.title),
    keywords: [mainKeywords.trim(), `${business} ${region}`.trim().toLowerCase()].filter(Boolean).join(', '),
    geo_tags: { region: 'RU-MOW', placename: form.region, position: '55.7558;37.6176' },
    content_suggestions: [
      `Создайте страницу «Покерные турниры${region && `: ${region}`}»`,
      'Добавьте раздел «Отзывы игроков»',
      'Создайте календарь турниров с микроразметкой Event',
      `Добавьте страницу «Рейтинг игроков${region && `: ${region}`}»`,
    ],
  }
}

/** What an analysis recommends; the templates fill what it leaves out. */
export function composeOptimization(
  form: YandexForm,
  { recommendations, analysis }: SeoAnalyzerReply,
): YandexOptimizationResult | null {
  if (!recommendations) return null
  const { title, description, h1, keywords } = recommendations
  const template = buildFallbackOptimization(form)
  return {
    ...template,
    title: title || template.title,
    description: description || template.description,
    h1: h1 || template.h1,
    keywords: keywords || form.mainKeywords,
    content_suggestions:
      (typeof analysis === 'object' && analysis.content_recommendations) || template.content_suggestions,
  }
}

/** What this search counts most, in colours that tell the cards apart. */
export const YANDEX_TIP_CARDS = [
  {
    id: 'region',
    title: 'Региональная оптимизация',
    line: 'Яндекс сильно учитывает геолокацию пользователей',
    colour: 'blue',
    tips: [
      'Обязательно указывайте регион в title и description',
      'Используйте мета-теги geo.region и geo.placename',
      'Добавляйте адрес в структурированных данных',
      'Регистрируйтесь в Яндекс.Справочнике',
    ],
  },
  {
    id: 'behaviour',
    title: 'Поведенческие факторы',
    line: 'Яндекс анализирует поведение пользователей на сайте',
    colour: 'green',
    tips: [
      'Увеличивайте время на сайте качественным контентом',
      'Снижайте показатель отказов интерактивными элементами',
      'Оптимизируйте скорость загрузки страниц',
      'Создавайте понятную навигацию',
    ],
  },
  {
    id: 'content',
    title: 'Контентная стратегия',
    line: 'Яндекс предпочитает экспертный и полезный контент',
    colour: 'violet',
    tips: [
      'Создавайте подробные статьи о покерных стратегиях',
      'Добавляйте отзывы и рейтинги игроков',
      'Публикуйте результаты турниров и статистику',
      'Используйте структурированные данные для событий',
    ],
  },
  {
    id: 'technical',
    title: 'Технические факторы',
    line: 'Техническая оптимизация для Яндекса',
    colour: 'orange',
    tips: [
      'Настройте правильные заголовки H1-H6',
      'Используйте микроразметку Schema.org',
      'Оптимизируйте изображения с alt-тегами',
      'Создайте sitemap.xml и robots.txt',
    ],
  },
] as const
