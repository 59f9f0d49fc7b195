import {
  AtSign,
  Clock,
  Globe,
  type LucideIcon,
  Mail,
  MapPin,
  MessageCircle,
  Phone,
  Send,
  Users,
} from 'lucide-react'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import { safeLink } from '@/ui/safe-link.ts'

interface Contact {
  key: string
  label: string
  placeholder: string
  icon: LucideIcon
  /** What the phone's keyboard offers. */
  inputMode?: 'tel' | 'email' | 'url'
  /** Takes several lines. */
  isLong?: true
  /** Where pressing it leads. */
  link?: (value: string) => string
}

const digitsOf = (value: string) => value.replace(/\D/g, '')
const nameOf = (value: string) => encodeURIComponent(value.trim().replace(/^@/, ''))
const isAddress = (value: string) => /^https?:/i.test(value.trim())

const call = (value: string) => `tel:${value.trim().startsWith('+') ? '+' : ''}${digitsOf(value)}`
const pageAt = (site: string) => (value: string) => (isAddress(value) ? value : `${site}/${nameOf(value)}`)

/** How a club is reached: what its staff fill in, and what its visitors press. */
export const CLUB_CONTACTS = [
  {
    key: 'phone',
    label: 'Телефон (основной)',
    placeholder: '+7 (999) 123-45-67',
    icon: Phone,
    inputMode: 'tel',
    link: call,
  },
  {
    key: 'phone2',
    label: 'Телефон (дополнительный)',
    placeholder: '+7 (999) 765-43-21',
    icon: Phone,
    inputMode: 'tel',
    link: call,
  },
  {
    key: 'address',
    label: 'Адрес',
    placeholder: 'г. Москва, ул. Примерная, д. 1',
    icon: MapPin,
    link: (value) => MAP_SEARCH + encodeURIComponent(value),
  },
  {
    key: 'working_hours',
    label: 'Часы работы',
    placeholder: 'Пн–Пт: 18:00–02:00\nСб–Вс: 16:00–04:00',
    icon: Clock,
    isLong: true,
  },
  {
    key: 'email',
    label: 'Email',
    placeholder: 'club@example.com',
    icon: Mail,
    inputMode: 'email',
    link: (value) => `mailto:${value.trim()}`,
  },
  {
    key: 'telegram',
    label: 'Telegram (канал или бот)',
    placeholder: '@pokerclub',
    icon: Send,
    link: pageAt('https://t.me'),
  },
  {
    key: 'vk',
    label: 'ВКонтакте',
    placeholder: 'pokerclub',
    icon: Users,
    link: pageAt('https://vk.com'),
  },
  {
    key: 'instagram',
    label: 'Instagram',
    placeholder: '@pokerclub',
    icon: AtSign,
    link: pageAt('https://instagram.com'),
  },
  {
    key: 'whatsapp',
    label: 'WhatsApp',
    placeholder: '+79991234567',
    icon: MessageCircle,
    inputMode: 'tel',
    link: (value) => `https://wa.me/${digitsOf(value)}`,
  },
  {
    key: 'website',
    label: 'Сайт',
    placeholder: 'https://club.example.com',
    icon: Globe,
    inputMode: 'url',
    link: (value) => (isAddress(value) ? value : `https://${value.trim()}`),
  },
  {
    key: 'description',
    label: 'Описание для страницы контактов',
    placeholder: 'Краткое описание клуба...',
    icon: MessageCircle,
    isLong: true,
  },
] as const satisfies Contact[]

export type ContactKey = (typeof CLUB_CONTACTS)[number]['key']

/** Where a stored contact leads; nowhere when it is empty or could do harm. */
export function contactLink(key: ContactKey, value: string | null | undefined): string | undefined {
  const contact: Contact | undefined = CLUB_CONTACTS.find((one) => one.key === key)
  return value?.trim() ? safeLink(contact?.link?.(value)) : undefined
}
