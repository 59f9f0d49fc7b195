/*
 * Checks how stored texts become articles, how these are ordered, and how tags, excerpts and
 * paragraphs are made from typed text.
 */
import { expect, it } from 'vitest'
import { beginningOf, newestFirst, readPosts, splitTags, withParagraphs } from './posts.ts'

/**
 * Post 10 stands between 2 and 1 to tell sorting by number from sorting by text, which would put
 * it before 2. `hero_title` must not become an article.
 */
const older = {
  post_2_title: 'Второй',
  post_10_title: 'Десятый',
  post_1_title: 'Первый',
  post_1_content: '<p>Текст</p>',
  hero_title: 'Блог',
}

// Ids come back as strings, and an entry without one takes its index, even a null entry. An empty
// list is still a list, so the older texts beside it are ignored.
it.each<[string, Record<string, string>, string[]]>([
  ['the list', { posts: '[{"id":7,"title":"Новый"}]', ...older }, ['7']],
  ['a list with gaps', { posts: '[null,{"title":null,"tags":"Покер"}]' }, ['0', '1']],
  ['an empty list', { posts: '[]', ...older }, []],
  ['the older texts in their order', older, ['post_1', 'post_2', 'post_10']],
  [
    'the older texts when the list is broken',
    { posts: '[{"id":', ...older },
    ['post_1', 'post_2', 'post_10'],
  ],
  ['nothing', {}, []],
])('reads %s', (_, texts, ids) => {
  expect(readPosts(texts).map(({ id }) => id)).toEqual(ids)
})

it('leaves out what a field of an article can’t hold', () => {
  // `title` and `views` have the wrong type and fall back to their defaults; `source` is no field
  // of an article and is kept.
  const [post] = readPosts({ posts: '[{"title":5,"tags":[{},"Покер"],"views":"много","source":"книга"}]' })
  expect(post).toMatchObject({ title: '', tags: ['Покер'], views: 0, source: 'книга' })
})

it('puts the newest first, and leaves those without a day as they stand', () => {
  // Without ids the indexes serve as such. Of the two equal days, 3 comes before 2, because the
  // later one in the list counts as newer.
  const days = ['', '2026-01-02', '2026-03-01', '2026-03-01', '']
  const posts = readPosts({ posts: JSON.stringify(days.map((published_at) => ({ published_at }))) })
  expect(newestFirst(posts).map(({ id }) => id)).toEqual(['3', '2', '1', '0', '4'])
})

it('makes several tags of what was typed with commas', () => {
  expect(splitTags(['Покер', 'Стратегия, ,Покер;Ривер'])).toEqual(['Покер', 'Стратегия', 'Ривер'])
})

it('shows the beginning of an article as text', () => {
  const html =
    '<style>p{}</style><p>Пики&nbsp;&amp; <a href="https://example.com">черви</a></p><p>5 < 10 &mdash; &#171;пас&#187;</p>'
  expect(beginningOf(html, 100)).toBe('Пики & черви 5 < 10 — «пас»')
  // The first 13 characters end in a space, which is trimmed before the dots.
  expect(beginningOf(html, 13)).toBe('Пики & черви...')
})

it.each([
  ['Блайнды 5 < 10.\nСтек 100.\n \nИграем.\n', '<p>Блайнды 5 < 10.<br>Стек 100.</p>\n\n<p>Играем.</p>'],
  ['<h2>Зал</h2>\n\nСтолы: <img src="a.jpg">', '<h2>Зал</h2>\n\n<p>Столы: <img src="a.jpg"></p>'],
  [
    '<p>Раз\n\nДва</p>\n\n<ul>\n\n<li>Три</li>\n\n</ul>',
    '<p>Раз\n\nДва</p>\n\n<ul>\n\n<li>Три</li>\n\n</ul>',
  ],
  ['Раз<br>два\n\nТри', '<p>Раз<br>два</p>\n\n<p>Три</p>'],
])('gives plain text its paragraphs, and leaves markup alone: %j', (typed, shown) => {
  expect(withParagraphs(typed)).toBe(shown)
})
