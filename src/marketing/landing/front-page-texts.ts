import { platformName } from '@/core/site/platform-name.ts'

/** The texts of the front page that editors can write. */
export type FrontPageText =
  | `hero_${'badge' | 'title' | 'subtitle' | 'description' | 'cta_text' | 'background_image'}`
  | `about_${'title' | 'description' | 'image'}`
  | `features_${'title' | 'subtitle'}`
  | `feature_${1 | 2 | 3}_${'title' | 'description' | 'image'}`
  | `${'gallery' | 'social' | 'contact'}_${'title' | 'subtitle'}`
  | `contact_${'telegram' | 'phone' | 'email' | 'address'}`

export type Written = Readonly<Partial<Record<FrontPageText, string>>>

/** What the page says by itself where nothing is written. The title's second line has a colour of its own. */
export const OWN_TEXTS = {
  hero_badge: `${platformName()} Platform`,
  hero_title: 'Комплексное ПО\nдля покерных клубов',
  hero_subtitle: 'с рейтинговой системой RPS',
  hero_description:
    'Турниры, рассадка, блайнды, push-уведомления, приложение клуба и кросс-клубный рейтинг: весь вечер от записи игрока до финального стола.',
  hero_cta_text: 'Попробовать бесплатно',
  about_title: 'О нас',
  features_title: 'Преимущества',
  gallery_title: 'Галерея',
  social_title: 'Что говорят клубы',
  contact_title: 'Контакты',
} satisfies Written

/** Parts of the page that are there only once something of them is written. */
const WRITTEN_PARTS = ['about', 'feature', 'gallery', 'contact'] as const

export const hasPart = (texts: Written, part: (typeof WRITTEN_PARTS)[number]) =>
  Object.keys(texts).some((key) => key.startsWith(part))

export const hasWrittenPart = (texts: Written) => WRITTEN_PARTS.some((part) => hasPart(texts, part))

/** What stands on the page. */
export function shownText(texts: Written, key: FrontPageText): string | undefined {
  const part = WRITTEN_PARTS.find((one) => key.startsWith(one))
  const own: Written = part && !hasPart(texts, part) ? {} : OWN_TEXTS
  return texts[key] ?? own[key]
}
