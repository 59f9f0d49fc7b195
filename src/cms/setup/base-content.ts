import { FileText, House, Info, type LucideIcon, Phone } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'
import { HOME_BEGINNING } from '@/marketing/landing/edited-page.ts'
import { CONTACT_FOOTER_FIELDS } from '../pages/contact-fields.ts'

interface QuickSetupGroup {
  label: string
  description: string
  icon: LucideIcon
  /** Texts by page and key. */
  pages: Record<string, Record<string, string>>
}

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
    pages: { home: HOME_BEGINNING },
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

export const itemsOf = ({ pages }: QuickSetupGroup) =>
  Object.entries(pages).flatMap(([page_slug, texts]) =>
    Object.entries(texts).map(([content_key, content_value]) => ({ page_slug, content_key, content_value })),
  )
