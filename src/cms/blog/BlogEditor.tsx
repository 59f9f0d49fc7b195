/*
 * Edits the blog's page: its head through `PageForm`, and its articles in a tab built from
 * `usePostList`. The list arrives as stored JSON, is checked, parsed and sorted, and then goes to
 * `Posts`, which adds, edits, removes and restores articles. Because listed articles hold only
 * their first words, editing and removing one first read it whole. The page's `texts` travel down
 * to the writes, as `changePost` tells from `texts.posts` whether older articles have to be turned
 * into a list.
 */
import { Badge, Button, Group, Image, Stack, Text } from '@mantine/core'
import { FileWarning, Newspaper } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { Link } from 'react-router'
import { resolveImageUrl } from '@/core/files/images.ts'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDate, formatNumber } from '@/ui/text/format.ts'
import { SITE_CONTENT_KEY, visibleTexts } from '../content.ts'
import { PageForm } from '../pages/PageForm.tsx'
import { changePost } from './actions.ts'
import { BLOG_PAGE } from './blog-page.ts'
import { PostForm } from './PostForm.tsx'
import { type BlogPost, isListReadable, newestFirst, readPosts } from './posts.ts'
import { readWholePost, usePostList, useWholePost } from './queries.ts'

/** The platform's blog: its head and its articles. */
export default function BlogEditor() {
  const list = usePostList()
  return (
    <PageForm
      page={BLOG_PAGE}
      title="Редактор блога"
      caption="Управление статьями и контентом блога"
      messages={{
        done: ['Успешно', 'Контент блога сохранен'],
        unread: 'Не удалось загрузить контент блога',
        failed: 'Не удалось сохранить контент',
      }}
      more={(items) => {
        // Undefined means that no answer is there yet, so `Unread` stands in its place. Null is an
        // answer as well, that no list is stored, and must not end up in this branch.
        if (list.data === undefined)
          return [
            { id: 'posts', label: 'Статьи', content: <Unread query={list} waiting={<WaitingRows />} /> },
          ]
        // Earlier versions stored no list: each article lies among the page's texts.
        const texts = list.data === null ? visibleTexts(items) : { posts: list.data }
        // Has to come before `readPosts`, which doesn't fail on a broken list but falls back to
        // the older texts. Articles would then appear and could be edited over a list that
        // somebody still has to mend.
        if (!isListReadable(texts)) return [{ id: 'posts', label: 'Статьи', content: <BrokenList /> }]
        const posts = newestFirst(readPosts(texts))
        const content = <Posts posts={posts} texts={texts} />
        return [{ id: 'posts', label: `Статьи (${posts.length})`, content }]
      }}
    />
  )
}

const BrokenList = () => (
  <EmptyState
    icon={FileWarning}
    title="Список статей скрыт или не читается"
    text="Покажите элемент «posts» на вкладке «Блог» или исправьте в нём ошибку JSON"
  >
    <Button component={Link} to="/admin?tab=content">
      Открыть управление контентом
    </Button>
  </EmptyState>
)

interface PostsProps {
  posts: readonly BlogPost[]
  /** Those of the blog's page, the list among them. */
  texts: Readonly<Record<string, string>>
}

function Posts({ posts, texts }: PostsProps) {
  const editing = useRecordEditing()
  // The form for a new article gives way while a listed one is being edited. With an empty list it
  // shows whatever the editing state says, as no row is left to edit.
  const isWriting = !editing.isOpen || !posts.length
  // Undo writes the article as a new one under its former id, so the whole post is passed as its
  // changes.
  const offerBack = useOfferBack(
    (post: BlogPost) => changePost(texts, { id: post.id, changes: post, isNew: true }),
    { reloads: [SITE_CONTENT_KEY], done: 'Статья возвращена', failed: 'Не удалось вернуть статью' },
  )
  const [remove] = useWrite(
    async (post: BlogPost) => {
      // Read before the deletion, because afterwards the full text is gone and undo could bring
      // back only the first words.
      const whole = await readWholePost(post.id)
      await changePost(texts, { id: post.id })
      // What is returned here reaches `done` and becomes the article that undo restores. The
      // listed one steps in when the read finds none, as for articles in the older form, which
      // were built from their full texts.
      return whole ?? post
    },
    {
      reloads: [SITE_CONTENT_KEY],
      isUndoable: true,
      done: (post) => ['Успешно', `Статья удалена: ${post.title}`, offerBack(post)],
      failed: 'Не удалось удалить статью',
    },
  )
  return (
    <Stack gap="lg">
      {isWriting && (
        <Card title="Добавить новую статью">
          <PostForm texts={texts} />
        </Card>
      )}
      <SectionHeading title={`Статьи блога (${posts.length})`} />
      {posts.length ? (
        <RecordList
          records={posts}
          editing={editing}
          nameOf={({ title }) => title}
          captionOf={(post) =>
            [
              [post.author, post.author_role].filter(Boolean).join(' • '),
              post.published_at && formatDate(post.published_at),
              post.read_time,
              `просмотров: ${formatNumber(post.views)}`,
              `лайков: ${formatNumber(post.likes)}`,
            ]
              .filter(Boolean)
              .join(' · ')
          }
          formTitle="Редактировать статью"
          form={(post) => {
            // Articles of a stored list are shortened and must be read whole first, or saving
            // could take the first words for the entire content. Those in the older form already
            // carry all of their text.
            const Form = texts.posts ? WholePostForm : PostForm
            return <Form post={post} texts={texts} onDone={editing.close} onCancel={editing.close} />
          }}
          onRemove={remove}
          removeQuestion="Удалить статью?"
        >
          {(post) => <PostSummary post={post} />}
        </RecordList>
      ) : (
        <EmptyState
          icon={Newspaper}
          title="Пока нет статей в блоге"
          text="Добавьте первую статью, используя форму выше"
        />
      )}
    </Stack>
  )
}

/** The list knows only its first words. */
function WholePostForm({ post, ...form }: ComponentProps<typeof PostForm> & { post: BlogPost }) {
  const query = useWholePost(post.id)
  // What is being typed stays, also when somebody else removes the article.
  const [whole, setWhole] = useState(query.data)
  // Setting state while rendering makes React render again at once, and the comparison keeps that
  // from repeating. When the article is removed elsewhere the query yields null, which is skipped
  // here, so the last text read stays in the form.
  if (query.data && query.data !== whole) setWhole(query.data)
  return whole ? <PostForm post={whole} {...form} /> : <Unread query={query} waiting={<WaitingRows />} />
}

const PostSummary = ({ post }: { post: BlogPost }) => (
  <Group align="start" wrap="nowrap">
    {post.image ? (
      <Image src={resolveImageUrl(post.image)} alt="" w={120} h={80} radius="md" />
    ) : (
      <Text c="dimmed" size="sm">
        Нет изображения
      </Text>
    )}
    <Stack gap="xs">
      <Group gap="xs">
        <Badge variant={post.is_published ? 'default' : 'filled'} color="warning">
          {post.is_published ? 'Опубликовано' : 'Черновик'}
        </Badge>
        {post.is_featured && <Badge>Рекомендуем</Badge>}
        {post.tags.map((tag) => (
          <Badge key={tag} color="gray" tt="none">
            {tag}
          </Badge>
        ))}
      </Group>
      <Text lineClamp={3}>{post.excerpt}</Text>
    </Stack>
  </Group>
)
