/*
 * Fills the blog's side column with a category list, a newsletter form and a short ranking of
 * posts. The component keeps no state: the chosen category and the posts come in through props,
 * and presses go back through `onCategory` and `onOpen`. The ranking is worked out from `posts` on
 * each render, and its card is left out when there is nothing to rank. The form ends in a toast
 * and sends no request.
 */
import { Button, Group, TextInput } from '@mantine/core'
import type { FormEvent } from 'react'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PostFacts } from './PostFacts.tsx'
import { postAddress } from './page-head.ts'
import { popularPosts } from './posts.ts'

interface BlogAsideProps {
  categories: readonly { value: string; label: string; count: number }[]
  category: string
  onCategory: (category: string) => void
  /**
   * Ranked as they are given: the chosen category isn't applied to them here, so it changes the
   * ranking only if the caller narrows the list.
   */
  posts: readonly BlogPost[]
  onOpen: (post: BlogPost) => void
}

/** Nobody sends any yet: whoever asks for them is told so, and his address goes nowhere. */
function refuseLetters(event: FormEvent) {
  // Without this the browser would submit the form itself and load the page anew. With
  // `noValidate` on the form, an empty or malformed address gets the same answer.
  event.preventDefault()
  toast.info('Рассылка ещё не началась', 'Адрес мы не сохранили: новые статьи пока выходят только здесь')
}

/** What the blog writes about, and what is read most. */
export function BlogAside({ categories, category, onCategory, posts, onOpen }: BlogAsideProps) {
  // At most three posts by falling views, in a new array, so `posts` keeps its order. Views of 5,
  // 9, 9 and 1 give the second, third and first post, as equal counts keep their order. A row's
  // place is its index here plus one.
  const popular = popularPosts(posts)
  return (
    <>
      <Card level={2} title="Категории">
        <RowList rows={categories}>
          {({ value, label, count }) => (
            <Row
              key={value}
              title={label}
              figure={count}
              isSelected={value === category}
              onClick={() => onCategory(value)}
            />
          )}
        </RowList>
      </Card>
      <Card level={2} title="Покерная рассылка" caption="Получайте лучшие статьи и эксклюзивные материалы">
        <form noValidate onSubmit={refuseLetters}>
          <Group>
            <TextInput type="email" flex="1 1 10rem" aria-label="Ваш email" placeholder="Ваш email" />
            <Button type="submit" variant="default">
              Подписаться
            </Button>
          </Group>
        </form>
      </Card>
      {popular.length > 0 && (
        <Card level={2} title="Популярное">
          <RowList rows={popular}>
            {(post) => (
              <Row
                key={post.id}
                leading={<PlaceBadge place={popular.indexOf(post) + 1} />}
                title={post.title}
                caption={<PostFacts post={post} isShort hasLikes />}
                to={postAddress(post)}
                onOpen={() => onOpen(post)}
              />
            )}
          </RowList>
        </Card>
      )}
    </>
  )
}
