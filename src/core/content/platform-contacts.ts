/*
 * Turns the texts of the 'contact' page into a list in the order of `CONTACTS`, with a link where
 * one can be read.
 */
import { readEmail, readPage, readPhone } from '../site/contact-links.ts'
import { useCmsContent } from './cms-content.ts'

const CONTACTS: { key: string; link?: (typed: string) => string | undefined }[] = [
  { key: 'phone', link: readPhone },
  { key: 'email', link: readEmail },
  { key: 'telegram', link: readPage('https://t.me') },
  { key: 'address' },
]

/** How the platform is reached, as its editors have entered it. */
export function usePlatformContacts() {
  const { content } = useCmsContent('contact')
  return CONTACTS.flatMap(({ key, link }) => {
    const text = content[key]?.trim()
    // An empty list makes `flatMap` drop a contact whose text is missing or blank.
    return text ? [{ key, text, href: link?.(text) }] : []
  })
}
