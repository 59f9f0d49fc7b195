/*
 * Composes texts for a page from what was typed in a form, with or without an analyzer's answer.
 * buildFallbackOptimization makes a complete result from templates. composeOptimization starts
 * from that result and puts the recommended texts over it, so a partial answer still gives a full
 * one. The constants give the form its first values, the length limits and the tips shown beside
 * it.
 */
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

/**
 * Taken from the first values, so a field added there becomes part of the form's type.
 */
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

/**
 * Raises the first letter only, so abbreviations such as RPS further on stay as typed. An empty
 * text stays empty.
 */
const startSentence = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** Made from templates, where no service answers. The place follows a comma, as no template can inflect it. */
export function buildFallbackOptimization(form: YandexForm): YandexOptimizationResult {
  const { mainKeywords } = form
  // Trailing spaces, commas and full stops are cut, as the templates set their own: 'Москва, '
  // becomes 'Москва', and the description doesn't end a sentence with two stops. Three texts go in
  // and three come out, so the defaults matter to the types alone.
  const [businessType = '', region = '', features = ''] = [
    form.businessType,
    form.region,
    form.uniqueFeatures,
  ].map((typed) => typed.trim().replace(/[\s,.]+$/, ''))
  // Lower case, as it stands in the middle of a sentence. A field with nothing but spaces or
  // punctuation is empty by now and takes the standard words.
  const business = businessType.toLowerCase() || 'покерный клуб'
  // An empty region gives '' and so takes its comma with it; 'Москва' gives ', Москва'.
  const inPlace = region && `, ${region}`
  // Keywords take the place in lower case and without a comma: 'покерный клуб москва'.
  const place = region && ` ${region.toLowerCase()}`
  const name = platformName()
  return {
    title: `${businessType || 'Покерный клуб'}${inPlace} - ${name} | Турниры и рейтинг RPS`,
    description: [
      `Премиальный ${business} ${name}${inPlace}.`,
      ...(features ? [`${startSentence(features)}.`] : []),
      'Турниры по покеру каждый день. Присоединяйтесь к лучшему покер клубу города!',
    ].join(' '),
    h1: `${name} - Лучший ${business}${inPlace}`,
    keywords: [mainKeywords.trim(), `${business}${place}`, `лучший покер клуб${place}`]
      .filter(Boolean)
      .join(', '),
    geo_tags: { region: 'RU-MOW', placename: form.region, position: '55.7558;37.6176' },
    content_suggestions: [
      `Создайте страницу "Покерные турниры${inPlace}"`,
      `Добавьте раздел "Отзывы игроков${inPlace}"`,
      'Создайте календарь турниров с микроразметкой Event',
      `Добавьте страницу с рейтингом лучших игроков${inPlace}`,
    ],
  }
}

/** What an analysis recommends; the templates fill what it leaves out. */
export function composeOptimization(
  form: YandexForm,
  { recommendations, analysis }: SeoAnalyzerReply,
): YandexOptimizationResult | null {
  // Null says that the answer had no recommendations at all, which differs from one that lacks
  // some of them.
  if (!recommendations) return null
  const { title, description, h1, keywords } = recommendations
  // Built in full even if little of it is used, as the geo tags come from here in any case.
  const template = buildFallbackOptimization(form)
  // The spread comes first so that the members below replace it. An empty string counts as left
  // out, because || is used and not ??. Missing keywords fall back to the typed ones, not to the
  // template's longer list. An analysis that isn't an object makes its condition false, so the
  // template's suggestions are taken.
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
