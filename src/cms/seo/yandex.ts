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

/** The parts one after another, without those that are empty or find no room. */
const join = (parts: string[], most: number) =>
  parts.reduce((text, part) => (text.length + part.length <= most ? text + part : text), '')

const after = (sign: string, typed: string) => {
  const text = typed.trim().replace(/[\s,.]+$/, '')
  return text && sign + text
}

const LAST_SENTENCE = '. Расписание турниров и запись онлайн.'

/** Words by template, for when nobody better answers. Whatever was typed stands as it is: nobody can bend it. */
export function buildFallbackOptimization(form: YandexForm): YandexOptimizationResult {
  const { region, mainKeywords, uniqueFeatures } = form
  const business = form.businessType.toLowerCase()
  const here = after(', ', region)
  const named = [platformName(), after(' — ', business), here]
  const room = ROOM.description - LAST_SENTENCE.length
  return {
    title: join([...named, ': турниры и рейтинг'], ROOM.title),
    description: join([...named, after(': ', uniqueFeatures)], room) + LAST_SENTENCE,
    h1: join(named, ROOM.title),
    keywords: `${mainKeywords.trim()}, ${business} ${region.toLowerCase()}`,
    geo_tags: { region: 'RU-MOW', placename: region, position: '55.7558;37.6176' },
    content_suggestions: [
      `Создайте страницу «Покерные турниры${after(': ', region)}»`,
      'Добавьте раздел «Отзывы игроков»',
      'Создайте календарь турниров с микроразметкой Event',
      `Добавьте страницу «Рейтинг игроков${after(': ', region)}»`,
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
