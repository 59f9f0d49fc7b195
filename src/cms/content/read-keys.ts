/*
 * Answers whether a text's key is one that its page reads, from key lists derived from the page
 * descriptions or written out by hand.
 */
import { BLOG_PAGE } from '../blog/blog-page.ts'
import { ABOUT_PAGE } from '../pages/about-page.ts'
import { type EditedPage, fieldsOf } from '../pages/edited-page.ts'
import { HOME_PAGE } from '../pages/home-page.ts'

/**
 * Takes in `others` besides the fields; a page may leave them out.
 */
const keysOf = (page: EditedPage) => [...fieldsOf(page), ...(page.others ?? [])].map(({ key }) => key)

/**
 * A page without an entry, such as `rating`, reads its three SEO keys and nothing else.
 */
const READ: Record<string, readonly string[]> = {
  home: keysOf(HOME_PAGE),
  about: keysOf(ABOUT_PAGE),
  blog: [...keysOf(BLOG_PAGE), 'posts'],
  contact: ['address', 'phone', 'email', 'telegram'],
  footer: ['copyright'],
}

/** Whether visitors ever find a text with this key on the page. */
export const isRead = (page: string, key: string) =>
  /^seo_(title|description|keywords)$/.test(key) || Boolean(READ[page]?.includes(key))
