import { SimpleGrid } from '@mantine/core'
import { ArrowRight, Mail, MapPin, Phone, Send } from 'lucide-react'
import { readEmail, readPage, readPhone } from '@/core/site/contact-links.ts'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { LandingSection } from './LandingSection.tsx'
import type { Written } from './use-written.ts'
import classes from './WrittenSections.module.css'

const CONTACTS = [
  { key: 'contact_telegram', icon: Send, link: readPage('https://t.me') },
  { key: 'contact_phone', icon: Phone, link: readPhone },
  { key: 'contact_email', icon: Mail, link: readEmail },
  { key: 'contact_address', icon: MapPin, link: (typed: string) => MAP_SEARCH + encodeURIComponent(typed) },
]

const Picture = ({ address }: { address: string | undefined }) => (
  <StorageImage className={classes.picture} src={safeLink(address, location.href)} alt="" />
)

/** The parts of the front page that are there only once its editors have written them. */
export default function WrittenSections({ texts }: { texts: Written }) {
  const has = (...keys: string[]) => keys.some((key) => texts[key])
  const features = [1, 2, 3]
    .map((number) => ({ number, read: (part: string) => texts[`feature_${number}_${part}`] }))
    .filter(({ read }) => read('title') || read('description') || read('image'))
  const contacts = CONTACTS.filter(({ key }) => texts[key])
  return (
    <>
      {has('about_title', 'about_description', 'about_image') && (
        <LandingSection title={texts.about_title ?? 'О нас'} text={texts.about_description} delay={0.19}>
          <Picture address={texts.about_image} />
        </LandingSection>
      )}
      {(features.length > 0 || has('features_title', 'features_subtitle')) && (
        <LandingSection
          title={texts.features_title ?? 'Преимущества'}
          text={texts.features_subtitle}
          delay={0.19}
        >
          <SimpleGrid minColWidth="11rem" className={classes.features}>
            {features.map(({ number, read }) => (
              <div key={number}>
                <Picture address={read('image')} />
                {read('title') && <h3>{read('title')}</h3>}
                {read('description') && <p>{read('description')}</p>}
              </div>
            ))}
          </SimpleGrid>
        </LandingSection>
      )}
      {has('gallery_title', 'gallery_subtitle') && (
        <LandingSection
          title={texts.gallery_title ?? 'Галерея'}
          text={texts.gallery_subtitle}
          delay={0.19}
          link={
            <a className={classes.link} href={getSiteAddress('aggregator', '/gallery')}>
              Смотреть <ArrowRight size={18} aria-hidden />
            </a>
          }
        />
      )}
      {(contacts.length > 0 || has('contact_title', 'contact_subtitle')) && (
        <LandingSection title={texts.contact_title ?? 'Контакты'} text={texts.contact_subtitle} delay={0.19}>
          <ul className={classes.contacts}>
            {contacts.map(({ key, icon: Icon, link }) => {
              const typed = texts[key] ?? ''
              const to = link(typed)
              return (
                <li key={key}>
                  <Icon size={18} aria-hidden /> {to ? <a href={to}>{typed}</a> : typed}
                </li>
              )
            })}
          </ul>
        </LandingSection>
      )}
    </>
  )
}
