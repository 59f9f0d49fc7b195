import { portalName } from '@/core/site/platform-name.ts'
import { plainText } from '@/ui/text/plain-text.ts'

/** An article of the platform's blog. */
export interface BlogPost {
  id: string
  title: string
  excerpt: string
  /** HTML as it was typed. */
  content: string
  author: string
  author_role: string
  author_avatar: string
  /** A day, such as 2026-01-31. */
  published_at: string
  /** «5 мин» */
  read_time: string
  views: number
  likes: number
  image: string
  tags: string[]
  is_featured: boolean
  /** Drafts are seen by their editors only. */
  is_published: boolean
}

export const NEW_POST: Omit<BlogPost, 'id'> = {
  title: '',
  excerpt: '',
  content: '',
  author: '',
  author_role: '',
  author_avatar: '',
  published_at: '',
  read_time: '',
  views: 0,
  likes: 0,
  image: '',
  tags: [],
  is_featured: false,
  is_published: true,
}

/** The author of articles that name none. */
const ownAuthor = () => `${portalName()} Team`

/** The list can also be typed by hand: what a field can't hold counts as left out. */
function toPost(stored: unknown, index: number): BlogPost {
  const given = Object(stored) as Record<string, unknown>
  const defaults: Record<string, unknown> = NEW_POST
  const fitting = Object.entries(given).filter(
    ([field, value]) => !(field in defaults) || typeof value === typeof defaults[field],
  )
  const post: BlogPost = {
    ...NEW_POST,
    ...Object.fromEntries(fitting),
    id: String(given.id ?? index),
    tags: [given.tags].flat().filter((tag) => typeof tag === 'string'),
  }
  return { ...post, author: post.author || ownAuthor() }
}

type Texts = Readonly<Record<string, string>>

/** A list that can't be read must not be written over: somebody has to mend it first. */
export function isListReadable({ posts }: Texts): boolean {
  try {
    return Array.isArray(JSON.parse(posts || '[]'))
  } catch {
    return false
  }
}

/** The articles among the texts of the blog's page, as their editors see them. */
export function readPosts(texts: Texts): BlogPost[] {
  try {
    const posts: unknown = JSON.parse(texts.posts || 'null')
    if (Array.isArray(posts)) return posts.map(toPost)
  } catch {
    // The list can't be read, but the articles may still be there in their older form.
  }
  return readOlderPosts(texts)
}

/** As their readers look for them. Those without a day stay as they stand, after the others. */
export function newestFirst(posts: readonly BlogPost[]): BlogPost[] {
  const dated = posts.filter(({ published_at }) => published_at)
  return [
    ...dated.toReversed().sort((one, other) => other.published_at.localeCompare(one.published_at)),
    ...posts.filter(({ published_at }) => !published_at),
  ]
}

/** Any tag but those that stand within a paragraph. */
const BLOCK = /<\/?(?!(?:a|b|br|i|u|s|em|strong|span|small|code|img)\b)[a-z]/i

/** What its author left between empty lines is a paragraph, unless he marked it up as something himself. */
export const withParagraphs = (content: string) =>
  content
    .trim()
    .split(/\n\s*\n/)
    .map((part) => (BLOCK.test(part) ? part : `<p>${part.replaceAll('\n', '<br>')}</p>`))
    .join('\n\n')

/** «Стратегия, Покер» are two tags. */
export const splitTags = (tags: readonly string[]) => [
  ...new Set(
    tags
      .flatMap((tag) => tag.split(/[,;]/))
      .map((tag) => tag.trim())
      .filter(Boolean),
  ),
]

const EXCERPT_LENGTH = 200

/** Once each field of an article had a text of its own: `post_3_title`. */
function readOlderPosts(texts: Texts): BlogPost[] {
  const posts = new Map<number, Record<string, string>>()
  for (const [key, text] of Object.entries(texts)) {
    const [, number, field = ''] = /^post_(\d+)_(.+)$/.exec(key) ?? []
    if (number) posts.set(Number(number), { ...posts.get(Number(number)), [field]: text })
  }
  return [...posts]
    .sort(([one], [other]) => one - other)
    .map(([number, { title = '', content = '', image = '/demo/cards.jpg' }]) => ({
      ...NEW_POST,
      id: `post_${number}`,
      title,
      content,
      excerpt: content && beginningOf(content, EXCERPT_LENGTH),
      author: ownAuthor(),
      author_role: 'Эксперт по покеру',
      author_avatar: '/assets/poker-avatar-8.png',
      read_time: '5 мин',
      image,
      tags: ['Стратегия', 'Покер'],
      is_featured: number === 1,
    }))
}

/** The first words of an article without their form, to be shown as text. */
export function beginningOf(html: string, length: number): string {
  const text = plainText(html).replaceAll('\n', ' ')
  return text.length > length ? `${text.slice(0, length).trimEnd()}...` : text
}
