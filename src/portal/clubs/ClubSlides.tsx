import { Images } from 'lucide-react'
import type { Picture } from '@/ui/pictures/pictures.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Slides } from '@/ui/scrolling/Slides.tsx'
import classes from './ClubSlides.module.css'

interface ClubSlidesProps {
  photos: readonly Picture[]
  /** The last ones may still be on their way. */
  total: number
}

/** A club's photos one by one, from the first to the last. */
export const ClubSlides = ({ photos, total }: ClubSlidesProps) => (
  <div className={classes.slides}>
    <Slides label="Фото клуба" items={photos} hasEnds hasAllKeys>
      {(photo) => (
        <figure className={classes.photo}>
          <StorageImage
            src={photo.url}
            alt={photo.title || 'Фото клуба'}
            fallback={<p>Фото не загрузилось</p>}
          />
          <figcaption>
            <Images size={14} aria-hidden /> {photos.indexOf(photo) + 1}/{total}
          </figcaption>
        </figure>
      )}
    </Slides>
  </div>
)
