/*
 * Lists the contact, footer and service texts that ContactFooterEditor offers for editing, grouped
 * by the page they are stored under. The same list decides which pages are loaded, which inputs
 * are drawn and what is stored when a text is missing.
 */
import { Building2, Contact, List, type LucideIcon, Mail, MapPin, Phone, Send } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'

/**
 * Together with its section's page, key identifies the stored text, so it must be unique within
 * the section.
 */
interface ContactFooterField {
  key: string
  label: string
  /**
   * Its presence turns the input into a text area of that height.
   */
  rows?: number
  /** What is stored when the text is created. */
  value: string
  /**
   * Only a hint in the empty input. The phone, for example, is created as '' and its sample number
   * isn't stored.
   */
  placeholder?: string
  icon?: LucideIcon
}

interface ContactFooterSection {
  /**
   * Used as page_slug when texts are looked up or created, and as the card's React key, so no two
   * sections may share it.
   */
  page: string
  title: string
  caption: string
  icon: LucideIcon
  /**
   * Service keys come from their place in the list: "Омаха турниры" at index 1 is service_2. Add
   * new services at the end; one put in the middle shifts the keys after it away from the texts
   * already stored.
   */
  fields: readonly ContactFooterField[]
}

/** The texts that stand below every page. */
export const CONTACT_FOOTER_FIELDS: readonly ContactFooterSection[] = [
  {
    page: 'contact',
    title: 'Контактная информация',
    caption: 'Основные контакты, отображаемые в футере и на странице контактов',
    icon: Contact,
    fields: [
      { key: 'address', label: 'Адрес', value: '', placeholder: 'Москва, ул. Примерная, 123', icon: MapPin },
      { key: 'phone', label: 'Телефон', value: '', placeholder: '+7 (999) 123-45-67', icon: Phone },
      { key: 'email', label: 'Email', value: '', placeholder: 'club@example.com', icon: Mail },
      { key: 'telegram', label: 'Telegram', value: '', placeholder: '@pokerclub', icon: Send },
    ],
  },
  {
    page: 'footer',
    title: 'Футер сайта',
    caption: 'Информация о бренде и правовые уведомления',
    icon: Building2,
    fields: [
      { key: 'brand_name', label: 'Название бренда', value: platformName() },
      { key: 'brand_subtitle', label: 'Подзаголовок бренда', value: 'Poker Club' },
      {
        key: 'brand_description',
        label: 'Описание бренда',
        rows: 3,
        value:
          'Элитный покерный клуб с рейтинговой системой. Профессиональные турниры и высокий уровень игры.',
      },
      { key: 'copyright', label: 'Копирайт', value: '', placeholder: `© ${platformName()}` },
      {
        key: 'legal_notice',
        label: 'Правовое уведомление',
        rows: 3,
        value: 'Игра проходит в рамках действующего законодательства без денежных призов.',
      },
    ],
  },
  {
    page: 'services',
    title: 'Услуги',
    caption: 'Список услуг, отображаемых в футере',
    icon: List,
    fields: [
      "Турниры Texas Hold'em",
      'Омаха турниры',
      'Sit & Go',
      'Кэш игры',
      'Обучение',
      'Корпоративные турниры',
    ].map((value, index) => ({ key: `service_${index + 1}`, label: `Услуга ${index + 1}`, value })),
  },
]
