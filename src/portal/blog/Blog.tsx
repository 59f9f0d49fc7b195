/*
 * Shows the blog as a featured article, a list that can be narrowed, and a dialog for the open
 * article. Category, search text and the id of the open article live in the address, while the
 * articles come from one query; the rest is worked out from these on each render. Opening an
 * article only writes its id to the address, and the dialog and the page's head follow from that.
 * Closing takes the same way back.
 */
import { Badge, Button } from '@mantine/core'
import { Newspaper } from 'lucide-react'
import { BLOG_DESCRIPTION, BLOG_TITLE } from '@/cms/blog/head-texts.ts'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { useCmsContent } from '@/core/content/cms-content.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useChoiceInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { BlogAside } from './BlogAside.tsx'
import { FeaturedPost } from './FeaturedPost.tsx'
import { PostCard } from './PostCard.tsx'
import { describePost, POST_PARAMETER } from './page-head.ts'
import { ALL, CATEGORIES, featuredPost, inCategory, listPosts } from './posts.ts'
import { useBlogPosts } from './queries.ts'

const PostDialog = optional(async () => (await import('./PostDialog.tsx')).default)

/**
 * The Russian forms for 1, 2 and 5 articles, in this order.
 */
const ARTICLES = ['статья', 'статьи', 'статей'] as const
const SOON = 'Скоро здесь появятся статьи'

/**
 * Without an article the head is that of the list, which also covers an id in the address that
 * matches none of the articles read. With one, its own texts are passed as defaults under
 * `blog-post`.
 */
function headOf(openPost?: BlogPost) {
  if (!openPost) return { pageSlug: 'blog' }
  const { title, description, keywords, image, hasPhoto } = describePost(openPost, location.origin)
  return {
    pageSlug: 'blog-post',
    defaultTitle: title,
    defaultDescription: description,
    defaultKeywords: keywords,
    defaultImage: image,
    hasPhoto,
  }
}

/** What the platform's authors write about the game. */
export default function Blog() {
  const { content, getContent } = useCmsContent('blog')
  const query = useBlogPosts()
  // Empty both before the articles are read and when there are none. What must tell the two apart,
  // such as the empty state below, asks `query.data` instead.
  const posts = query.data ?? []
  const isWide = useScreen('desktop')
  const [category, chooseCategory] = useChoiceInAddress('category', CATEGORIES)
  const { typed, type } = useSearchInAddress()
  const { value: openId, open, close } = useInAddress(POST_PARAMETER)
  // The dialog finds its article by this id but opens and closes by `openId`, so that the article
  // needn't vanish from it at the moment the address is cleared.
  const lastId = useLast(openId)
  const openPost = posts.find(({ id }) => id === openId)

  // Chosen from all articles, so neither search nor category changes it. It also decides whether
  // search, categories and list are shown at all.
  const featured = featuredPost(posts)
  const listed = listPosts(posts, category, typed)
  // Counted over all articles, not over `listed`: typing in the search leaves these numbers as
  // they are.
  const categories = CATEGORIES.map(({ value }) => ({
    value,
    label: value,
    count: inCategory(posts, value).length,
  }))
  // Tells an empty list that the reader has caused, which offers a reset, from one with nothing to
  // show yet, which only says `SOON`.
  const isNarrowed = Boolean(typed) || category !== ALL
  const openOne = ({ id }: BlogPost) => open(id)
  // The head that the page came with names the open article before it has been read here.
  const isNamed = !openId || query.data
  // The aside and the dialog both wait for the articles, as each needs them; on narrower screens
  // the aside is left out, and the categories remain in the choices above the list.
  return (
    <PublicPage
      width="public"
      head={isNamed ? headOf(openPost) : undefined}
      aside={
        isWide &&
        query.data && (
          <BlogAside
            categories={categories}
            category={category}
            onCategory={chooseCategory}
            posts={posts}
            onOpen={openOne}
          />
        )
      }
    >
      <SectionHeading
        level={1}
        title={getContent('hero_title', BLOG_TITLE)}
        caption={getContent('hero_description', BLOG_DESCRIPTION)}
      >
        {content.hero_subtitle && <Badge variant="default">{content.hero_subtitle}</Badge>}
      </SectionHeading>
      {!query.data && <Unread query={query} waiting={<WaitingRows />} />}
      {query.data && !featured && (
        <EmptyState
          icon={Newspaper}
          title={SOON}
          text="Наши эксперты готовят для вас интересные материалы о покере"
        />
      )}
      {featured && (
        <>
          <FeaturedPost post={featured} onOpen={() => openOne(featured)} />
          <SearchField label="Поиск статей" placeholder="Поиск статей..." value={typed} onChange={type} />
          <Choices label="Категория" options={categories} value={category} onChange={chooseCategory} />
          {listed.length > 0 && (
            <>
              <SectionHeading title={category === ALL ? 'Все статьи' : `Категория: ${category}`}>
                <Badge variant="default">{counted(listed.length, ARTICLES)}</Badge>
              </SectionHeading>
              <CardGrid items={listed}>
                {(post) => <PostCard post={post} onOpen={() => openOne(post)} />}
              </CardGrid>
            </>
          )}
          {!listed.length && (
            <EmptyState icon={Newspaper} title={isNarrowed ? 'По вашему запросу ничего не найдено' : SOON}>
              {isNarrowed && (
                <Button
                  variant="default"
                  onClick={() => {
                    // Both have to go: either one left over would still narrow the list.
                    type('')
                    chooseCategory(ALL)
                  }}
                >
                  Сбросить фильтры
                </Button>
              )}
            </EmptyState>
          )}
        </>
      )}
      <OnceOpen isOpen={openId !== null && query.data !== undefined} onClose={close}>
        <PostDialog post={posts.find(({ id }) => id === lastId)} opened={openId !== null} onClose={close} />
      </OnceOpen>
    </PublicPage>
  )
}
