import { Refused } from '@/core/writing/write.ts'
import { readContent, savePageContent, visibleTexts } from '../content.ts'
import { type BlogPost, isListReadable, readPosts } from './posts.ts'

/** Applies a change to the articles as they are stored now: others may have written meanwhile. */
export async function changePosts(change: (posts: BlogPost[]) => BlogPost[]) {
  const texts = visibleTexts(await readContent(['blog']))
  if (!isListReadable(texts)) throw new Refused('Список статей не читается: его нужно исправить')
  const list = { content_value: JSON.stringify(change(readPosts(texts))), content_type: 'json' as const }
  // Articles once had a text for each of their fields; the list takes their place.
  await savePageContent('blog', [{ content_key: 'posts', ...list }], 'post_')
}
