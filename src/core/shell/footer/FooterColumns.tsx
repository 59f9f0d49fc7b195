/*
 * Lays out a wide footer: the brand with its caption and notice, then the columns the caller
 * passes as data, then whatever columns it passes as children, and last the contacts.
 * `FooterColumn` frames the columns built here and is exported so that children can look the same.
 */
import { ActionIcon } from '@mantine/core'
import { MessageCircle, Send } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { usePlatformContacts } from '../../content/platform-contacts.ts'
import { siteName } from '../../site/platform-name.ts'
import { useSite } from '../../site/site.ts'
import { useTelegramLinks } from '../../site/use-telegram-links.ts'
import { useSiteNotice } from '../notices/use-site-notice.ts'
import classes from './FooterColumns.module.css'

interface FooterColumnsProps {
  /** What kind of site it is. */
  caption: string
  /**
   * Headings serve as React keys, and so do the addresses within one column, so neither may
   * repeat.
   */
  columns: readonly { heading: string; links: readonly { to: string; label: string }[] }[]
  /** More columns. */
  children?: ReactNode
}

/**
 * Spread into links that open a new tab. `noopener` keeps the opened page from reaching this
 * window, and `noreferrer` keeps this page's address from it.
 */
export const BESIDE = { target: '_blank', rel: 'noopener noreferrer' }

/** The end of a site: whose it is, its pages by heading, and the people behind it. */
export function FooterColumns({ caption, columns, children }: FooterColumnsProps) {
  const { hasScreen } = useSite()
  const notice = useSiteNotice()
  // Either Telegram link or a single contact is enough to bring up the contact column; with none
  // of them it is left out, heading included.
  const { bot, community } = useTelegramLinks()
  // A contact without `href` is plain text. One that starts with `http` opens beside the page,
  // while a `mailto:` or `tel:` address stays in this tab: the condition is then false, and
  // spreading false adds no attributes.
  const contacts = usePlatformContacts()
  return (
    <div className={classes.columns}>
      <div className={classes.brand}>
        <BrandMark />
        <div>
          <strong>{siteName()}</strong>
          <small>{caption}</small>
          <small>{notice}</small>
        </div>
      </div>
      {columns.map(({ heading, links }) => (
        <FooterColumn key={heading} heading={heading}>
          {links
            .filter(({ to }) => hasScreen(to))
            .map(({ to, label }) => (
              <Link key={to} to={to}>
                {label}
              </Link>
            ))}
        </FooterColumn>
      ))}
      {children}
      {(bot || community || contacts.length > 0) && (
        <FooterColumn heading="Связаться">
          {contacts.map(({ key, text, href }) =>
            href ? (
              <a key={key} href={href} {...(href.startsWith('http') && BESIDE)}>
                {text}
              </a>
            ) : (
              <span key={key}>{text}</span>
            ),
          )}
          {(bot || community) && (
            <span>
              {bot && (
                <ActionIcon component="a" href={bot} aria-label="Бот в Telegram" {...BESIDE}>
                  <Send size={20} aria-hidden />
                </ActionIcon>
              )}
              {community && (
                <ActionIcon component="a" href={community} aria-label="Сообщество в Telegram" {...BESIDE}>
                  <MessageCircle size={20} aria-hidden />
                </ActionIcon>
              )}
            </span>
          )}
        </FooterColumn>
      )}
    </div>
  )
}

/**
 * The heading also names the landmark, so that a screen reader can tell several navigations on one
 * page apart.
 */
export const FooterColumn = ({ heading, children }: { heading: string; children: ReactNode }) => (
  <nav aria-label={heading}>
    <small>{heading}</small>
    {children}
  </nav>
)
