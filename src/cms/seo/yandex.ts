import { BRAND, BRAND_IN_FULL } from '../pages/brand.ts'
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

/** Words by template, for when nobody better answers. */
export function buildFallbackOptimization(form: YandexForm): YandexOptimizationResult {
  const { region, businessType, mainKeywords, uniqueFeatures } = form
  const business = businessType.toLowerCase()
  const place = region.toLowerCase()
  return {
    title: `${businessType} в ${region} - ${BRAND_IN_FULL} | Турниры и рейтинг RPS`,
    description: `Премиальный ${business} ${BRAND} в ${region}. ${uniqueFeatures}. Турниры по покеру каждый день. Присоединяйтесь к лучшему покер клубу города!`,
    h1: `${BRAND_IN_FULL} - Лучший ${business} в ${region}`,
    keywords: `${mainKeywords}, ${business} ${place}, лучший покер клуб ${place}`,
    geo_tags: { region: 'RU-MOW', placename: region, position: '55.7558;37.6176' },
    content_suggestions: [
      `Создайте страницу "Покерные турниры в ${region}"`,
      `Добавьте раздел "Отзывы игроков ${business}"`,
      'Создайте календарь турниров с микроразметкой Event',
      `Добавьте страницу с рейтингом лучших игроков ${region}`,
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
