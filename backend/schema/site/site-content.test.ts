/*
 * Checks how editors change the texts of the site: articles, testimonials and single page texts,
 * all kept in `cms_content`. The articles lie together as one JSON list in the row `posts`, so
 * writers at the same time, repeated requests and lists that can't be read all meet in one value.
 * `change` goes through the database function, and `readPosts` looks at the stored list directly.
 * The table is emptied before each test, so none relies on what another wrote.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)
beforeEach(() => database.run('delete from cms_content'))

const EDITORS = ['Анна', 'Борис', 'Вера', 'Глеб']

/**
 * Without `p_changes` the article is deleted; `more` carries the options for new articles, older
 * forms and the text last seen.
 */
const change = (p_id: string, p_changes?: object, more: object = {}) =>
  clients.admin.rpc('change_blog_post', { p_id, p_changes: p_changes as never, ...more })
const readPosts = async () => {
  const { data } = await clients.admin.from('cms_content').select().eq('content_key', 'posts').single()
  return JSON.parse(data?.content_value ?? '') as { id: string; title?: string; excerpt?: string }[]
}

test('editors who write articles at once keep them all, and each changes his own fields', async () => {
  const add = (title: string) => change(title, { title }, { p_is_new: true })
  // Each article is sent twice under the same id. Both requests must succeed, yet four articles
  // remain and not eight.
  const answers = await Promise.all([...EDITORS, ...EDITORS].map(add))
  expect(answers.map(({ error }) => error)).toEqual(answers.map(() => null))
  expect((await readPosts()).map(({ title }) => title).sort()).toEqual(EDITORS)

  // Two editors change different fields of one article while two other articles are deleted, all
  // in the same list.
  await Promise.all([
    change('Анна', { title: 'Блеф' }),
    change('Анна', { excerpt: 'Когда ставить' }),
    change('Борис'),
    change('Вера'),
  ])
  const posts = await readPosts()
  expect(posts.map(({ id }) => id).sort()).toEqual(['Анна', 'Глеб'])
  expect(posts).toContainEqual({ id: 'Анна', title: 'Блеф', excerpt: 'Когда ставить' })
  // Changing a deleted article is refused, so that an edit doesn't bring it back unnoticed.
  expect((await change('Борис', { title: 'Снова' })).error?.message).toBe('Эту статью кто-то уже удалил')

  await change('Анна', { content: 'Первый текст' })
  // `p_seen` is the text the editor started from. The first call replaces it; the second finds its
  // own words already stored and passes; the third finds `Одна`, neither what it saw nor what it
  // sends, and is refused.
  const rewrite = async (content: string) =>
    (await change('Анна', { content }, { p_seen: 'Первый текст' })).error?.message
  // The answer to the first may be lost, and it comes again.
  expect([await rewrite('Одна'), await rewrite('Одна'), await rewrite('Другая')]).toEqual([
    undefined,
    undefined,
    expect.stringContaining('ваш ещё не сохранён'),
  ])
  expect((await clients.player.rpc('change_blog_post', { p_id: 'Анна' })).error?.code).toBe('42501')
})

test('lists show the first words of articles, and only editors get drafts or hear that the list is broken', async () => {
  const content = `<p>${'Слово '.repeat(300)}</p>`
  const add = (id: string, is_published: boolean) => change(id, { content, is_published }, { p_is_new: true })
  await add('open', true)
  await add('draft', false)
  const read = async (who: 'admin' | 'player', p_id?: string) =>
    (await clients[who].rpc('blog_posts', { p_id, p_drafts: true })).data as string | null
  const posts = async (...asked: Parameters<typeof read>) => JSON.parse((await read(...asked)) ?? '[]')
  expect((await posts('admin')).map(({ id }: { id: string }) => id)).toEqual(['open', 'draft'])
  // The content is 1807 characters long: 300 times six, and seven for the tags. The list cuts it
  // to 600, while asking for one article by id gives it whole.
  expect((await posts('admin'))[0].content).toHaveLength(600)
  expect(await posts('admin', 'draft')).toMatchObject([{ id: 'draft', content }])
  // The player asks for drafts as well, but the wish is ignored, also when he names the draft by
  // its id.
  expect((await posts('player')).map(({ id }: { id: string }) => id)).toEqual(['open'])
  expect(await posts('player', 'draft')).toEqual([])

  await database.run(`update cms_content set content_value = '[{"id":'`)
  // Editors get an object in place of a list, which tells them that something is broken; a player
  // gets null.
  expect([await read('admin'), await read('player')]).toEqual(['{}', null])
})

test('articles of older forms keep their names; a list that nobody can read is left alone', async () => {
  const store = (content_key: string, content_value: string) =>
    clients.admin.from('cms_content').insert({ page_slug: 'blog', content_key, content_value })
  await store('post_1_title', 'Первый')
  // Articles from the older form, one row for each field, are handed over with the change, as long
  // as editors still see them.
  const p_older = [{ id: 'post_1', title: 'Первый' }]
  await change('new', { title: 'Новый' }, { p_is_new: true, p_older })
  await change('post_1', { title: 'Старый' }, { p_older })
  // The second call sends the older article again under its first title, which must neither undo
  // the change nor add it twice. Afterwards the separate row is gone too.
  expect((await readPosts()).map(({ title }) => title)).toEqual(['Старый', 'Новый'])
  expect((await clients.admin.from('cms_content').select()).data).toHaveLength(1)

  await database.run(`update cms_content set content_value = '[{"title": "Без имени"}, null, {"id": 7}]'`)
  await change('0')
  // An article without an id goes by its index, so `0` deletes the first. The null is dropped, and
  // the number 7 becomes the text `7`.
  expect(await readPosts()).toEqual([{ id: '7' }])
  await database.run(`update cms_content set content_value = '[{"id":'`)
  expect((await change('7')).error?.message).toMatch(/не читается/)
  // The broken text must stay as it was, since a new list in its place would destroy what might
  // still be rescued.
  expect((await clients.admin.from('cms_content').select()).data?.[0]?.content_value).toBe('[{"id":')
})

test('no article is written beside a hidden blog, and a deleted one comes back only where no other stands', async () => {
  await change('old', { title: 'Старая' }, { p_is_new: true })
  const posts = () => clients.admin.from('cms_content')
  await posts().update({ is_active: false }).eq('content_key', 'posts')
  const add = async () => (await change('new', { title: 'Новая' }, { p_is_new: true })).error?.message
  // A hidden list still holds its articles, so a new one beside it is refused.
  expect(await add()).toMatch(/^Блог скрыт/)
  expect((await clients.admin.rpc('blog_posts', { p_drafts: true })).data).toBe('{}')

  // Deleting returns the row, which is then sent back as an undo would do it. By then a new list
  // stands under the same key, and the old row must not overwrite it.
  const { data: deleted } = await posts().delete().eq('content_key', 'posts').select().single()
  expect(await add()).toBeUndefined()
  const back = await posts().upsert({ ...deleted, is_active: true } as never)
  expect(back.error?.message).toContain('уже стоит другой текст «posts»')
  expect(await readPosts()).toEqual([{ id: 'new', title: 'Новая' }])
})

test('testimonials that are added at once get places of their own', async () => {
  const ids = EDITORS.map(() => randomUUID())
  const add = (name: string, index: number) =>
    clients.admin.rpc('save_testimonial', {
      p_id: ids[index],
      p_changes: { name, text: 'Хорошо', image: '', rating: 4 },
    })
  await Promise.all(EDITORS.map(add))
  // The answer was lost.
  await add('Анна', 0)
  const read = async () => {
    const { data } = await clients.admin.from('cms_content').select().like('content_key', '%_name')
    return data?.map(({ content_key, content_value }) => [content_key, content_value])
  }
  const stored = await read()
  // Sorted, because it is left open which of the four requests gets which place.
  expect(stored?.map(([key]) => key).sort()).toEqual([1, 2, 3, 4].map((place) => `testimonial_${place}_name`))
  expect(stored?.map(([, name]) => name).sort()).toEqual(EDITORS)

  const first = { p_position: 1, p_changes: { rating: 2 } }
  expect((await clients.admin.rpc('save_testimonial', first)).error).toBeNull()
  const { data: rated } = await clients.admin.from('cms_content').select().eq('meta_data->rating', 2)
  // One testimonial is spread over three rows, and its rating is kept in each, so a change has to
  // reach them all.
  expect(rated?.map(({ content_key }) => content_key)).toHaveLength(3)
  // Nothing stands at place 9, and a change must not create a testimonial there.
  const gone = await clients.admin.rpc('save_testimonial', { p_position: 9, p_changes: { name: 'Никто' } })
  expect(gone.error?.message).toBe('Этот отзыв кто-то уже удалил')
})

test('a sample takes no text’s place, and is the editor’s own once he has stored it, though in the same words', async () => {
  const save = (content_value: string, is_sample?: boolean) =>
    clients.admin.rpc('save_page_content', {
      p_page_slug: 'home',
      p_items: [{ content_key: 'hero_title', content_value, is_sample }],
    })
  const read = async () =>
    (await clients.admin.from('cms_content').select('content_value, is_sample').single()).data
  // One sample may replace another as long as no editor has stored the text.
  await save('Старый образец', true)
  await save('Образец', true)
  expect(await read()).toEqual({ content_value: 'Образец', is_sample: true })
  // The words are the same, but saving them without the mark makes them the editor's own. From
  // then on the next sample leaves them alone, without any error being needed.
  await save('Образец')
  await save('Другой образец', true)
  expect(await read()).toEqual({ content_value: 'Образец', is_sample: false })
})
