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
import { readEmail, readPage, readPhone, readSite, readWhatsapp } from '@/core/site/contact-links.ts'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import type { ClubContent } from './content.ts'

interface Contact {
  key: string
  label: string
  placeholder: string
  icon: LucideIcon
  /** What the phone's keyboard offers. */
  inputMode?: 'tel' | 'email' | 'url'
  /** Takes several lines. */
  isLong?: true
  /** Where pressing it leads; nowhere when what was typed can't work. */
  link?: (typed: string) => string | undefined
}

/** How a club is reached: what its staff fill in, and what its visitors press. */
export const CLUB_CONTACTS = [
  {
    key: 'phone',
    label: 'Телефон (основной)',
    placeholder: '+7 (999) 123-45-67',
    icon: Phone,
    inputMode: 'tel',
    link: readPhone,
  },
  {
    key: 'phone2',
    label: 'Телефон (дополнительный)',
    placeholder: '+7 (999) 765-43-21',
    icon: Phone,
    inputMode: 'tel',
    link: readPhone,
  },
  {
    key: 'address',
    label: 'Адрес',
    placeholder: 'г. Москва, ул. Примерная, д. 1',
    icon: MapPin,
    link: (typed) => MAP_SEARCH + encodeURIComponent(typed),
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
    link: readEmail,
  },
  {
    key: 'telegram',
    label: 'Telegram (канал или бот)',
    placeholder: '@pokerclub',
    icon: Send,
    link: readPage('https://t.me'),
  },
  {
    key: 'vk',
    label: 'ВКонтакте',
    placeholder: 'pokerclub',
    icon: Users,
    link: readPage('https://vk.com'),
  },
  {
    key: 'instagram',
    label: 'Instagram',
    placeholder: '@pokerclub',
    icon: AtSign,
    link: readPage('https://instagram.com'),
  },
  {
    key: 'whatsapp',
    label: 'WhatsApp',
    placeholder: '+79991234567',
    icon: MessageCircle,
    inputMode: 'tel',
    link: readWhatsapp,
  },
  {
    key: 'website',
    label: 'Сайт',
    placeholder: 'https://club.example.com',
    icon: Globe,
    inputMode: 'url',
    link: readSite,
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

const findContact = (key: ContactKey): Contact | undefined => CLUB_CONTACTS.find((one) => one.key === key)

/** Where a stored contact leads; nowhere when it is empty or can't work. */
export function contactLink(key: ContactKey, value: string | null | undefined): string | undefined {
  const typed = value?.trim()
  return typed ? findContact(key)?.link?.(typed) : undefined
}

/** What is said below a contact that can't be pressed. It is stored and shown all the same, as a text. */
export function contactHint(key: ContactKey, value: string): string | undefined {
  const contact = findContact(key)
  if (!value.trim() || !contact?.link || contactLink(key, value)) return
  return `Такой контакт не откроется. Например: ${contact.placeholder}`
}

/** Those of the named contacts that the club has filled in. */
export const givenContacts = (getByKey: ClubContent['getByKey'], keys: readonly ContactKey[]) =>
  keys.flatMap((key) => {
    const value = getByKey('contact', key)?.content_value?.trim()
    return value ? [{ key, value }] : []
  })
