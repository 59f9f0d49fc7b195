/*
 * Answers whether a page puts a text with a given key on display, using the keys of its `textsOf`
 * and a few lists written by hand.
 */
import { BLOG_PAGE } from '../blog/blog-page.ts'
import { ABOUT_PAGE } from '../pages/about-page.ts'
import { type EditedPage, textsOf } from '../pages/edited-page.ts'
import { HOME_PAGE } from '../pages/home-page.ts'

const keysOf = (page: EditedPage) => textsOf(page).map(({ key }) => key)

/**
 * Pages without an entry fall through to the SEO pattern: for `gallery`, `seo_title` passes and
 * `title` doesn't.
 */
const SHOWN: Record<string, readonly string[]> = {
  home: keysOf(HOME_PAGE),
  about: keysOf(ABOUT_PAGE),
  blog: [...keysOf(BLOG_PAGE), 'posts'],
  contact: ['address', 'phone', 'email', 'telegram'],
  footer: ['copyright'],
}

/** Whether the page ever shows a text with this key. */
export const isShown = (page: string, key: string) =>
  /^seo_(title|description|keywords)$/.test(key) || Boolean(SHOWN[page]?.includes(key))
