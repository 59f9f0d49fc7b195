import { CLUB_CONTACTS, type ContactKey, contactLink } from '@/club/contacts.ts'
import classes from './ContactRow.module.css'

interface ContactRowProps {
  /** `phone`, `telegram`, … */
  contact: ContactKey
  value: string
}

interface Named {
  /** The name of the network, or what a press does. */
  name: string
  colour?: string
  /** Where it says more than what was typed. */
  show?: (value: string) => string
}

const NAMED: Partial<Record<ContactKey, Named>> = {
  phone: { name: 'Позвонить' },
  phone2: { name: 'Позвонить' },
  email: { name: 'Написать' },
  telegram: { name: 'Telegram', colour: '#229ed9' },
  vk: { name: 'ВКонтакте', colour: '#4c75a3', show: () => 'vk.com' },
  instagram: { name: 'Instagram', colour: '#e1306c', show: (value) => value.replace('@', '') },
  whatsapp: { name: 'WhatsApp', colour: '#25d366' },
  website: { name: 'Сайт', colour: '#6366f1', show: (value) => value.replace(/^https?:\/\//i, '') },
}

/** One contact as it was typed; pressed, it calls, writes, or opens beside the club's page. */
export function ContactRow({ contact, value }: ContactRowProps) {
  const Icon = CLUB_CONTACTS.find(({ key }) => key === contact)?.icon
  const link = contactLink(contact, value)
  const { name, colour, show } = NAMED[contact] ?? {}
  const content = (
    <>
      {Icon && <Icon size={20} color={colour ?? 'var(--accent)'} aria-hidden />}
      <span>
        {name && (link || colour) && <small>{name}</small>}
        {link && show ? show(value) : value}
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
