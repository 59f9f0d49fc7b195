/*
 * Draws up to four sections, about, features, gallery and contacts, each only if hasPart finds a
 * key with its prefix in texts. Titles fall back to OWN_TEXTS, while subtitles and descriptions
 * are simply left out when missing. Since hasPart looks at keys and not at values, the caller has
 * to leave blank texts out beforehand. It is the default export because LandingSections loads it
 * with a dynamic import.
 */
import { SimpleGrid } from '@mantine/core'
import { ArrowRight, type LucideIcon, Mail, MapPin, Phone, Send } from 'lucide-react'
import { readEmail, readPage, readPhone } from '@/core/site/contact-links.ts'
import { MAP_SEARCH } from '@/core/site/settings.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { type FrontPageText, hasPart, OWN_TEXTS, type Written } from './front-page-texts.ts'
import { LandingSection } from './LandingSection.tsx'
import classes from './WrittenSections.module.css'

/**
 * The order here is the order on the page. Each link function turns the typed text into an
 * address, or gives undefined, and then the text stands there without a link. The postal address
 * is encoded so that it stays one search term: "A & B" becomes "A%20%26%20B", where a bare & would
 * begin another parameter.
 */
const CONTACTS: { key: FrontPageText; icon: LucideIcon; link: (typed: string) => string | undefined }[] = [
  { key: 'contact_telegram', icon: Send, link: readPage('https://t.me') },
  { key: 'contact_phone', icon: Phone, link: readPhone },
  { key: 'contact_email', icon: Mail, link: readEmail },
  { key: 'contact_address', icon: MapPin, link: (typed: string) => MAP_SEARCH + encodeURIComponent(typed) },
]

/**
 * The empty alt marks the picture as decoration, so screen readers pass over it.
 */
const Picture = ({ address }: { address: string | undefined }) => (
  <StorageImage className={classes.picture} src={safeLink(address, location.href)} alt="" />
)

/** The parts of the front page that are there only once its editors have written them. */
export default function WrittenSections({ texts }: { texts: Written }) {
  // The literal numbers let TypeScript check the composed keys against FrontPageText. One written
  // part is enough to keep a feature, and it keeps its number: with only feature_3_image there is
  // one cell, with key 3 and neither heading nor paragraph.
  const features = ([1, 2, 3] as const)
    .map((number) => ({
      number,
      read: (part: 'title' | 'description' | 'image') => texts[`feature_${number}_${part}`],
    }))
    .filter(({ read }) => read('title') || read('description') || read('image'))
  const contacts = CONTACTS.filter(({ key }) => texts[key])
  return (
    <>
      {hasPart(texts, 'about') && (
        <LandingSection
          title={texts.about_title ?? OWN_TEXTS.about_title}
          text={texts.about_description}
          delay={0.19}
        >
          <Picture address={texts.about_image} />
        </LandingSection>
      )}
      {hasPart(texts, 'feature') && (
        <LandingSection
          title={texts.features_title ?? OWN_TEXTS.features_title}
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
      {hasPart(texts, 'gallery') && (
        <LandingSection
          title={texts.gallery_title ?? OWN_TEXTS.gallery_title}
          text={texts.gallery_subtitle}
          delay={0.19}
          link={
            <a className={classes.link} href={getSiteAddress('aggregator', '/gallery', location)}>
              Смотреть <ArrowRight size={18} aria-hidden />
            </a>
          }
        />
      )}
      {hasPart(texts, 'contact') && (
        <LandingSection
          title={texts.contact_title ?? OWN_TEXTS.contact_title}
          text={texts.contact_subtitle}
          delay={0.19}
        >
          <ul className={classes.contacts}>
            {contacts.map(({ key, icon: Icon, link }) => {
              // The filter above has let through only keys with a text, so the empty string is
              // there for the type alone.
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
