/*
 * Defines the first texts of an empty site, grouped as the setup page lists them, and turns a
 * group into rows for storing. Home and about texts are written out here, while contact, footer
 * and services texts come from the fields of the contact editor, so both share one set of
 * defaults. The platform's name is put in when the module loads.
 */
import { FileText, House, Info, type LucideIcon, Phone } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'
import { CONTACT_FOOTER_FIELDS } from '../pages/contact-fields.ts'

/**
 * The label also serves as the React key of the group's row, so no two groups may share one.
 */
interface QuickSetupGroup {
  label: string
  description: string
  icon: LucideIcon
  /** Texts by page and key. The front page has its own, and gets samples. */
  pages: Record<string, Record<string, string>>
}

/**
 * Collects the default values of all sections belonging to one page. Should two sections use the
 * same key, the later value wins; a page without sections gives an empty object, and so no rows.
 */
const textsBelow = (page: string) =>
  Object.fromEntries(
    CONTACT_FOOTER_FIELDS.filter((section) => section.page === page).flatMap(({ fields }) =>
      fields.map(({ key, value }) => [key, value]),
    ),
  )

/** What an empty site begins with. */
export const QUICK_SETUP_GROUPS: readonly QuickSetupGroup[] = [
  {
    label: 'Главная страница',
    description: 'Заголовки, описания, кнопки',
    icon: House,
    pages: {
      home: {
        hero_title: platformName(),
        hero_subtitle: platformName(),
        hero_subtitle_2: 'Poker Club',
        hero_badge: 'Премиальный покерный клуб',
        hero_description: 'Премиальный покерный клуб с рейтингом ELO. Здесь растут, играя с профессионалами.',
        feature_1: 'Честная игра',
        feature_2: 'Рост навыков',
        feature_3: 'Рейтинг ELO',
        feature_4: 'Сообщество',
        cta_primary: 'Начать играть',
        cta_secondary: 'Рейтинг игроков',
        main_feature_title: 'Рейтинговая система ELO',
        main_feature_description: 'Профессиональная система оценки навыков покерных игроков',
      },
    },
  },
  {
    label: 'О нас',
    description: 'Заголовок и описание клуба',
    icon: Info,
    pages: {
      about: {
        title: `О клубе ${platformName()}`,
        description: `${platformName()} — современный покерный клуб, где профессионализм встречается со страстью к игре.`,
      },
    },
  },
  {
    label: 'Контакты',
    description: 'Адрес, телефон, email, telegram',
    icon: Phone,
    pages: { contact: textsBelow('contact') },
  },
  {
    label: 'Футер и услуги',
    description: 'Бренд, копирайт, список услуг',
    icon: FileText,
    pages: { footer: textsBelow('footer'), services: textsBelow('services') },
  },
]

/**
 * Flattens the nested texts into one row per key. The group about gives two rows, title and
 * description, both with page_slug 'about' and is_sample false; the 13 texts of home get is_sample
 * true. A group may span several pages, as footer and services do, and each row keeps its own
 * page.
 */
export const itemsOf = ({ pages }: QuickSetupGroup) =>
  Object.entries(pages).flatMap(([page_slug, texts]) =>
    Object.entries(texts).map(([content_key, content_value]) => ({
      page_slug,
      content_key,
      content_value,
      is_sample: page_slug === 'home',
    })),
  )
