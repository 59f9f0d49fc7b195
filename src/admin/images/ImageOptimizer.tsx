/*
 * Lists the pictures of the site's pages and has smaller copies made, for one picture or for all
 * that wait. One query supplies the list, and a picture counts as done when it carries
 * `optimizedSize`; no separate mark is kept in state. Both ways of optimizing use the same
 * outcome, which names the query to reload, so that the new size can reach the figures, the badges
 * and the buttons. Only the bulk run has progress of its own.
 */
import { Badge, Button, Image, Loader, Progress, Stack } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { ImageDown, Images } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Message } from '@/core/writing/messages.ts'
import { useWrite, useWriter } from '@/core/writing/use-write.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatBytes } from '@/ui/text/format.ts'
import { canOptimize, optimizePicture, readPictures, type SitePicture } from './pictures.ts'

/**
 * Used by the query and by `reloads` alike; if the two differed, a finished picture would go on
 * looking unfinished.
 */
const PICTURES_KEY = ['site pictures']
const IMAGES = ['изображение', 'изображения', 'изображений'] as const

/**
 * Whole per cent saved: 200 000 bytes brought down to 50 000 give 75. Without a smaller copy the
 * default makes the share 0, and an empty file is answered with 0 before anything is divided by
 * its size.
 */
const savedShare = ({ size, optimizedSize = size }: SitePicture) =>
  size ? Math.round((1 - optimizedSize / size) * 100) : 0

const OUTCOME = {
  reloads: [PICTURES_KEY],
  // This per cent comes from the answer to the request, whereas the list works out its own from
  // the two sizes.
  done: ({ compressionRatio }: { compressionRatio: number }): Message => [
    'Успешно',
    `Изображение оптимизировано. Сжатие: ${compressionRatio}%`,
  ],
  failed: 'Не удалось оптимизировать изображение',
}

/** Gives the site's pages smaller copies of their pictures. */
export default function ImageOptimizer() {
  const query = useQuery({ queryKey: PICTURES_KEY, queryFn: readPictures })
  // Empty until the list is read, which also keeps the main button blocked for that time.
  const { data: pictures = [] } = query
  // Null means that no run is going on, while 0 is a run that has just begun. Checks therefore
  // compare with null; plain truthiness would hide the bar at its start.
  const [progress, setProgress] = useState<number | null>(null)
  const write = useWriter()
  // Worked out at each render, but a run in progress keeps the list from the render in which it
  // was started. Reloads on the way thus change neither its pictures nor the total that its
  // progress is measured by.
  const waiting = pictures.filter(canOptimize)
  /** Goes on, and tells of it, also after the tab was left. */
  const optimizeAll = async () => {
    let optimized = 0
    setProgress(0)
    // One picture after another, each awaited before the next is sent. With four waiting, the bar
    // goes 25, 50, 75, 100.
    for (const [index, picture] of waiting.entries()) {
      // A falsy answer is left out of the count, yet the bar moves on and the next picture has its
      // turn.
      if (await write({ ...OUTCOME, send: () => optimizePicture(picture) })) optimized++
      setProgress(((index + 1) / waiting.length) * 100)
    }
    // Back to null, which takes the bar away and frees the button; the notice then counts only the
    // pictures that succeeded.
    setProgress(null)
    toast.success('Завершено', `Оптимизировано ${counted(optimized, IMAGES)}`)
  }
  // `isEmpty` says no even to an empty list, so that `Pictures` is still drawn with its zero
  // figures and its own words for having nothing.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Оптимизация изображений"
        caption="Сжимайте изображения для ускорения загрузки сайта"
      >
        <BusyButton
          isMain
          icon={ImageDown}
          label="Оптимизировать все"
          busyLabel="Оптимизация..."
          isBusy={progress !== null}
          isBlocked={!waiting.length}
          onClick={optimizeAll}
        />
      </SectionHeading>
      <QueryState
        query={query}
        failed="Не удалось загрузить изображения"
        waiting={<WaitingState text="Загрузка изображений..." />}
        isEmpty={() => false}
      >
        {(pictures) => (
          <Pictures pictures={pictures}>
            {progress !== null && (
              <Card title="Прогресс оптимизации" actions={`${Math.round(progress)}%`}>
                <Progress value={progress} aria-label="Прогресс оптимизации" />
              </Card>
            )}
          </Pictures>
        )}
      </QueryState>
    </Stack>
  )
}

interface PicturesProps {
  pictures: readonly SitePicture[]
  /** Between their figures and the list. */
  children: ReactNode
}

function Pictures({ pictures, children }: PicturesProps) {
  const done = pictures.filter(({ optimizedSize }) => optimizedSize !== undefined)
  // In bytes. The default for `optimizedSize` never applies here, as `done` holds only pictures
  // that have one; it is there for the types.
  const saved = done.reduce((sum, { size, optimizedSize = size }) => sum + size - optimizedSize, 0)
  // Each picture weighs the same, whatever its size: shares of 50 and 10 per cent average 30. With
  // none done the answer is 0 instead of a division by zero.
  const average = done.length ? done.reduce((sum, one) => sum + savedShare(one), 0) / done.length : 0
  return (
    <>
      <Figures
        items={[
          ['Всего изображений', pictures.length],
          ['Оптимизировано', done.length],
          ['Сэкономлено', formatBytes(saved, 'Bytes')],
          ['Среднее сжатие', `${Math.round(average)}%`],
        ]}
      />
      {children}
      <SectionHeading title={`Изображения (${pictures.length})`} />
      {pictures.length ? (
        <RowList rows={pictures}>{(picture) => <PictureRow key={picture.id} picture={picture} />}</RowList>
      ) : (
        <EmptyState
          icon={Images}
          title="Изображения не найдены"
          text="Здесь появятся картинки, загруженные для страниц сайта"
        />
      )}
    </>
  )
}

function PictureRow({ picture }: { picture: SitePicture }) {
  const [optimize, isRunning] = useWrite(optimizePicture, OUTCOME)
  const isOptimized = picture.optimizedSize !== undefined
  // The caption begins with the folder: `events/may/one.jpg` gives `events/may`, and a file
  // outside any folder gives the name of its bucket. `filter(Boolean)` drops the share where there
  // is no smaller copy. A GIF or BMP without a copy shows neither badge nor button, because
  // `canOptimize` turns it down.
  return (
    <Row
      leading={<Image src={picture.url} alt="" w={56} h={42} radius="sm" loading="lazy" />}
      title={picture.name}
      caption={[
        picture.path.replace(/\/?[^/]+$/, '') || picture.bucket,
        formatBytes(picture.size, 'Bytes'),
        isOptimized && `-${savedShare(picture)}%`,
      ]
        .filter(Boolean)
        .join(' • ')}
      figure={isOptimized && <Badge color="live">Оптимизировано</Badge>}
      actions={
        canOptimize(picture) && (
          <Button
            variant="default"
            size="compact-md"
            disabled={isRunning}
            leftSection={isRunning && <Loader size="xs" color="gray" />}
            onClick={() => optimize(picture)}
          >
            {isRunning ? 'Оптимизация...' : 'Оптимизировать'}
          </Button>
        )
      }
    />
  )
}
