/*
 * Shows the gallery with a choice of category and, on wide screens, of columns. Both choices are
 * kept in the address, while the pictures come from a query with built-in samples to fall back on.
 * The same filtered list goes to the grid and to the viewer, which share one state of what is
 * open.
 */
import { Group } from '@mantine/core'
import { Images } from 'lucide-react'
import { useSiteGallery } from '@/core/content/gallery.ts'
import { useChoiceInAddress } from '@/core/site/filter-in-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Photos } from '@/ui/pictures/Photos.tsx'
import { PictureViewer } from '@/ui/pictures/PictureViewer.tsx'
import { useOpenPicture } from '@/ui/pictures/pictures.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { BUILT_IN, CATEGORIES } from './items.ts'

/**
 * The values are strings, as the address holds them; they become numbers only when handed to the
 * grid.
 */
const COLUMNS = [
  { value: '3', label: '3 колонки' },
  { value: '2', label: '2 колонки' },
] as const

/** The pictures of one kind, or all; pressed, one fills the screen. */
export function GallerySection() {
  const query = useSiteGallery()
  const isWide = useScreen('desktop')
  const [category, chooseCategory] = useChoiceInAddress('category', CATEGORIES)
  // Narrow screens hide this choice and get two columns, even if the address asks for three.
  const [columns, chooseColumns] = useChoiceInAddress('columns', COLUMNS)
  const picture = useOpenPicture()
  return (
    <>
      <Group justify="space-between" gap="md">
        <Choices label="Категория" options={CATEGORIES} value={category} onChange={chooseCategory} />
        {isWide && <Choices label="Колонки" options={COLUMNS} value={columns} onChange={chooseColumns} />}
      </Group>
      <QueryState query={query} waiting={<WaitingState text="Загрузка галереи..." />}>
        {(stored) => {
          // The samples step in only when nothing at all is stored, before the filter. With four
          // stored pictures, all 'vip', the category 'events' gives the empty state and not
          // samples.
          const pictures = (stored.length ? stored : BUILT_IN)
            .filter((item) => category === 'all' || item.category === category)
            .map(({ id, url, title, description, alt_text, is_featured }) => ({
              id,
              url,
              title,
              text: description,
              alt: alt_text,
              mark: is_featured ? 'Избранное' : undefined,
            }))
          if (!pictures.length) return <EmptyState icon={Images} title="Нет изображений для отображения" />
          return (
            <>
              <Photos
                pictures={pictures}
                columns={isWide ? Number(columns) : 2}
                isCaptioned
                onOpen={picture.open}
              />
              <PictureViewer pictures={pictures} {...picture} />
            </>
          )
        }}
      </QueryState>
    </>
  )
}
