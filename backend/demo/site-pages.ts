/*
 * Supplies the rows that fill four content tables of the demo site: texts, search descriptions,
 * gallery and settings. The data is kept in compact lists and widened to full rows by flattening
 * or mapping, so a change to a list changes the rows without touching the code below it. Position
 * in a list carries meaning: it numbers the testimonials and orders the gallery. The texts depend
 * on the moment passed in, because the blog posts are built from it, while the other rows are
 * built once when the module loads.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { BLOG_HEAD, blogPosts } from './blog.ts'

/** Plain texts of the platform's pages, by page and key. */
const TEXTS: Record<string, Record<string, string>> = {
  contact: {
    address: 'Москва, Полночный переулок, 7',
    phone: '+7 900 000-70-00',
    email: 'hello@tavrello.example',
    telegram: '@tavrello_demo',
  },
  footer: {
    brand_name: 'Tavrello',
    brand_subtitle: 'Система для покерных клубов',
    brand_description: 'Турниры, рассадка, часы и рейтинг в одном месте.',
    copyright: '',
    legal_notice: 'Спортивные турниры без денежных призов.',
  },
  services: {
    service_1: 'Турниры по холдему',
    service_2: 'Нокауты и охота за головами',
    service_3: 'Школа для новичков',
    service_4: 'Онлайн-столы',
    service_5: 'Корпоративные вечера',
    service_6: 'Аренда зала',
  },
  blog: BLOG_HEAD,
}

/**
 * Each property except rating turns into a content row of its own, so adding a property here adds
 * a key per testimonial. The order sets the numbers in those keys: a new entry at the top would
 * renumber the ones after it.
 */
const TESTIMONIALS = [
  {
    name: 'Маша Туз',
    text: 'Раньше я проводила перерывы в очереди за аддоном. Теперь успеваю выпить кофе.',
    image: '/assets/poker-avatar-12.png',
    rating: 5,
  },
  {
    name: 'Андрей Маяк',
    text: 'Столы сами просят балансировки, и никто больше не спорит, кого пересаживать.',
    image: '/assets/poker-avatar-5.png',
    rating: 5,
  },
  {
    name: 'Кузьмич',
    text: 'Вылетаю я по-прежнему первым, зато знаю об этом раньше всех.',
    image: '/assets/poker-avatar-2.png',
    rating: 4,
  },
]

type Content = TablesInsert<'cms_content'>

/**
 * Flattens three sources into one list of page, key and value. The blog contributes twice: its
 * heading texts come from TEXTS, its posts as a single JSON string under the key posts, so
 * BLOG_HEAD must not use that key itself. A testimonial is split by field: the second gives
 * testimonial_2_name, testimonial_2_text and testimonial_2_image, each repeating rating 5 and
 * position 2 in meta_data, and the last of them alone has the type image.
 */
export const siteContentRows = (now: Date): Content[] => [
  ...Object.entries(TEXTS).flatMap(([page_slug, texts]) =>
    Object.entries(texts).map(([content_key, content_value]) => ({ page_slug, content_key, content_value })),
  ),
  {
    page_slug: 'blog',
    content_key: 'posts',
    content_value: JSON.stringify(blogPosts(now)),
    content_type: 'json',
  },
  ...TESTIMONIALS.flatMap(({ rating, ...fields }, index) =>
    Object.entries(fields).map(
      ([field, content_value]): Content => ({
        page_slug: 'testimonials',
        content_key: `testimonial_${index + 1}_${field}`,
        content_value,
        content_type: field === 'image' ? 'image' : 'text',
        meta_data: { rating, position: index + 1 },
      }),
    ),
  ),
]

/** The front page is left out: platform and portal share its name, and each has words of its own for it. */
export const siteSeoRows: TablesInsert<'cms_seo'>[] = [
  {
    page_slug: 'tournaments',
    meta_description: 'Ближайшие турниры клубов: время, взнос, структура и свободные места.',
  },
  {
    page_slug: 'rating',
    meta_description: 'Кто играет лучше всех: очки, победы и история каждого игрока.',
  },
  {
    page_slug: 'about',
    meta_description: 'Кто и зачем делает систему для покерных клубов.',
  },
]

/**
 * The const assertion keeps every entry a tuple, so destructuring gives each column its own
 * literal type instead of a mix of string and boolean. The first column is a bare file name: hall
 * becomes /demo/hall.jpg. The title serves as the alternative text too, and display_order counts
 * from 1, so hall gets 1 and chips 8.
 */
export const galleryRows: TablesInsert<'cms_gallery'>[] = (
  [
    ['hall', 'Главный зал', 'Шесть столов и часы, которые видно отовсюду', 'tournament', true],
    ['final-table', 'Финальный стол', 'Девять мест под софитами', 'tournament', true],
    ['vip', 'Закрытый кабинет', 'Для частных игр и переговоров о сделке', 'vip', false],
    ['lounge', 'Лаунж', 'Отсюда видно экран с блайндами', 'lounge', false],
    ['bar', 'Бар', 'Кофе до полуночи, чай после', 'lounge', false],
    ['trophy', 'Награждение', 'Кубок Tavrello ждёт победителя', 'events', true],
    ['cards', 'Школа для новичков', 'Первые раздачи без взноса', 'events', false],
    ['chips', 'Фишки', 'Новый набор к новому сезону', 'general', false],
  ] as const
).map(([file, title, description, category, is_featured], index) => ({
  title,
  description,
  image_url: `/demo/${file}.jpg`,
  alt_text: title,
  category,
  is_featured,
  display_order: index + 1,
}))

/**
 * Whether a setting is public follows from its category alone: contact and poker rows get true,
 * the three tracking rows false. Choosing a category for a new row therefore also decides its
 * visibility. Values are strings whatever setting_type says, so a boolean is written as 'true' or
 * 'false'.
 */
export const settingRows: TablesInsert<'cms_settings'>[] = (
  [
    ['operator_name', 'Савин Олег Андреевич', 'text', 'contact', 'Кто отвечает за сайт и данные игроков'],
    ['operator_inn', '770000000000', 'text', 'contact', 'ИНН оператора'],
    ['operator_ogrn', '300000000000000', 'text', 'contact', 'ОГРН оператора'],
    ['operator_address', '101000, г. Москва, Полночный переулок, 3', 'text', 'contact', 'Юридический адрес'],
    ['operator_phone', '+7 900 000-00-00', 'text', 'contact', 'Телефон оператора'],
    ['operator_email', 'help@tavrello.example', 'text', 'contact', 'Куда писать о своих данных'],
    ['operator_price', '500 (пятьсот) рублей', 'text', 'contact', 'Стоимость участия цифрами и прописью'],
    ['diamonds_without_payment', 'true', 'boolean', 'poker', 'Алмазы зачисляются сразу, без оплаты'],
    ['cookie_consent_enabled', 'false', 'boolean', 'tracking', 'Включить уведомление о cookies'],
    ['yandex_metrica_id', '12345678', 'text', 'tracking', 'ID Яндекс.Метрики для российской аудитории'],
    [
      'google_analytics_id',
      'G-DEMO000000',
      'text',
      'tracking',
      'ID Google Analytics для отслеживания трафика',
    ],
  ] as const
).map(([setting_key, setting_value, setting_type, category, description]) => ({
  setting_key,
  setting_value,
  setting_type,
  category,
  description,
  is_public: category !== 'tracking',
}))
