import type { BlogPost } from '@/cms/blog/posts.ts'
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
  posts: readonly BlogPost[]
  onOpen: (post: BlogPost) => void
}

/** What the blog writes about, and what is read most. */
export function BlogAside({ categories, category, onCategory, posts, onOpen }: BlogAsideProps) {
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
