/*
 * Gives editors one form over the texts of eight fixed page slugs, with a tab for each page and
 * one more for SEO records. `ContentManager` runs the query, `Contents` builds the form from what
 * it returned, and `Pages` splits the form's current texts by slug. Headings and tabs read
 * `form.current` and not the query, so unsaved edits show in them at once. The form is shared by
 * the page tabs, so a save from one of them also stores what was typed in the others.
 */
import { Badge, Group, Stack } from '@mantine/core'
import {
  House,
  Images,
  Info,
  type LucideIcon,
  Newspaper,
  PanelBottom,
  Phone,
  Search,
  TrendingUp,
  Trophy,
} from 'lucide-react'
import { Suspense } from 'react'
import { groupBy } from '@/core/group-by.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { type CmsContentItem, ITEMS, useCmsContentAdmin } from '../content.ts'
import { PageContentCard } from './PageContentCard.tsx'
import { type ItemsForm, useItemsForm } from './use-items-form.ts'

/**
 * Loaded on demand, which is why `Pages` has to wrap it in `Suspense`.
 */
const SeoRecords = lazyPart(() => import('../seo/SeoRecords.tsx'))

const CONTENT_MANAGER_PAGES: readonly { value: string; label: string; icon: LucideIcon }[] = [
  { value: 'home', label: 'Главная', icon: House },
  { value: 'about', label: 'О нас', icon: Info },
  { value: 'tournaments', label: 'Турниры', icon: Trophy },
  { value: 'rating', label: 'Рейтинг', icon: TrendingUp },
  { value: 'gallery', label: 'Галерея', icon: Images },
  { value: 'blog', label: 'Блог', icon: Newspaper },
  { value: 'contact', label: 'Контакты', icon: Phone },
  { value: 'footer', label: 'Футер', icon: PanelBottom },
]

/**
 * One array for every render without data, so the form isn't handed a fresh empty list each time.
 */
const NO_ITEMS: CmsContentItem[] = []

/**
 * Derived from the tab list, so a page added there is queried as well. The SEO tab isn't among
 * them, as it has no texts in this query.
 */
const SLUGS = CONTENT_MANAGER_PAGES.map(({ value }) => value)

const countActive = (items: readonly CmsContentItem[]) => items.filter(({ is_active }) => is_active).length

export default function ContentManager() {
  const query = useCmsContentAdmin(SLUGS)
  // Anew once the texts are there: what an earlier page has left belongs to these.
  return <Contents key={query.data ? 'read' : 'awaited'} query={query} />
}

/** Every text of the platform's pages by itself, shown or hidden. The counts follow what is typed, also before it is saved. */
function Contents({ query }: { query: ReturnType<typeof useCmsContentAdmin> }) {
  // Hooks can't wait for the data, so until it arrives the form stands on an empty list; the
  // changed `key` in `ContentManager` then mounts a new one.
  const form = useItemsForm(query.data ?? NO_ITEMS, {
    done: ['Успешно', 'Контент страницы сохранен'],
    failed: 'Не удалось сохранить контент',
  })
  // `isEmpty` answers false even for a site without texts: the tabs must appear, since the first
  // text of a page is added from inside its tab.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Управление контентом"
        caption="Редактирование контента и SEO настроек сайта"
      >
        {query.data && (
          <Group gap="xs">
            <Badge variant="default" tt="none">
              {counted(countActive(form.current), ['активный', 'активных', 'активных'])}
            </Badge>
            <Badge variant="default" tt="none">
              {counted(form.current.length, ITEMS)}
            </Badge>
          </Group>
        )}
      </SectionHeading>
      <QueryState query={query} waiting={<WaitingState text="Загрузка контента..." />} isEmpty={() => false}>
        {() => <Pages form={form} />}
      </QueryState>
    </Stack>
  )
}

function Pages({ form }: { form: ItemsForm }) {
  const pages = groupBy(form.current, ({ page_slug }) => page_slug)
  return (
    <PanelTabs
      label="Страницы"
      tabs={[
        ...CONTENT_MANAGER_PAGES.map(({ value, label, icon }) => {
          // A page without texts has no group, hence the empty list. With 3 of 5 texts active the
          // tab reads «Главная 3/5»; with none it keeps the bare label and avoids «0/0».
          const own = pages.get(value) ?? []
          return {
            id: value,
            label: own.length ? `${label} ${countActive(own)}/${own.length}` : label,
            icon,
            content: (
              <PageContentCard
                page={value}
                label={label}
                icon={icon}
                items={own}
                active={countActive(own)}
                form={form}
              />
            ),
          }
        }),
        {
          id: 'seo',
          label: 'SEO',
          icon: Search,
          content: (
            <Suspense fallback={<WaitingState />}>
              <SeoRecords />
            </Suspense>
          ),
        },
      ]}
    />
  )
}
