import { CLUB_CONTACTS, type ContactKey, contactLink } from '@/club/contacts.ts'
import classes from './ContactRow.module.css'

interface ContactRowProps {
  /** `phone`, `telegram`, … */
  contact: ContactKey
  value: string
}

/** What stands above a contact: the name of the network, or what a press does. */
const NAMED: Partial<Record<ContactKey, string>> = {
  phone: 'Позвонить',
  phone2: 'Позвонить',
  email: 'Написать',
  telegram: 'Telegram',
  vk: 'ВКонтакте',
  instagram: 'Instagram',
  whatsapp: 'WhatsApp',
  website: 'Сайт',
}

const shorten = (value: string) => value.replace(/^https?:\/\/(www\.)?/i, '').replace(/\/$/, '')

/** One contact as it was typed; pressed, it calls, writes, or opens beside the club's page. */
export function ContactRow({ contact, value }: ContactRowProps) {
  const Icon = CLUB_CONTACTS.find(({ key }) => key === contact)?.icon
  const link = contactLink(contact, value)
  const name = NAMED[contact]
  const content = (
    <>
      {Icon && <Icon size={20} aria-hidden />}
      <span>
        {name && <small>{name}</small>}
        {name ? shorten(value) : value}
      </span>
    </>
  )
  if (!link) return <p className={classes.contact}>{content}</p>
  const isOutside = link.startsWith('http')
  return (
    <a
      className={classes.contact}
      href={link}
      {...(isOutside && { target: '_blank', rel: 'noopener noreferrer' })}
    >
      {content}
    </a>
  )
}
