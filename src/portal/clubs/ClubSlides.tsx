/*
 * Shows a club's photos as numbered slides, with a loader in each slide whose photo hasn't come
 * yet.
 */
import { Loader } from '@mantine/core'
import { Images } from 'lucide-react'
import type { Picture } from '@/ui/pictures/pictures.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Slides } from '@/ui/scrolling/Slides.tsx'
import classes from './ClubSlides.module.css'

interface ClubSlidesProps {
  /**
   * In order from the first, since a photo's position decides its slide.
   */
  photos: readonly Picture[]
  /** The last ones may still be on their way. */
  total: number
}

/** A club's photos one by one, from the first to the last. */
export function ClubSlides({ photos, total }: ClubSlidesProps) {
  // With a total of 4 and 2 photos, the slides are "1" to "4" and the last two have no photo. The
  // id comes from the position, so a slide keeps it when its photo arrives. Photos beyond the
  // total get no slide.
  const slides = Array.from({ length: total }, (_, at) => ({ id: `${at + 1}`, photo: photos[at] }))
  return (
    <div className={classes.slides}>
      <Slides label="Фото клуба" items={slides} hasEnds hasAllKeys>
        {({ id, photo }) => (
          <figure className={classes.photo}>
            {photo ? (
              <StorageImage
                src={photo.url}
                alt={photo.title || 'Фото клуба'}
                fallback={<p>Фото не загрузилось</p>}
              />
            ) : (
              <Loader />
            )}
            <figcaption>
              <Images size={14} aria-hidden /> {id}/{total}
            </figcaption>
          </figure>
        )}
      </Slides>
    </div>
  )
}
