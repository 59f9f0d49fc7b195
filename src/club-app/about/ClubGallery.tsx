/*
 * Draws a club's gallery card from its content: a link to the video, if there is one, and photo
 * tiles that open in a viewer. Tiles and viewer share one state, so pressing a tile decides what
 * the viewer shows.
 */
import { Anchor } from '@mantine/core'
import { SquarePlay } from 'lucide-react'
import type { ClubContent } from '@/club/content.ts'
import { galleryOf } from '@/club/gallery.ts'
import { Photos } from '@/ui/pictures/Photos.tsx'
import { PictureViewer } from '@/ui/pictures/PictureViewer.tsx'
import { useOpenPicture } from '@/ui/pictures/pictures.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

/**
 * Limits the tiles only; the viewer is given the full set of photos.
 */
const TILES = 6

/** A club in pictures; nothing for one that has none. */
export function ClubGallery({ getByType }: Pick<ClubContent, 'getByType'>) {
  const { photos, video } = galleryOf(getByType)
  // Must stay above the early return, since it is a hook.
  const picture = useOpenPicture()
  if (!photos.length && !video) return null
  return (
    <Card title="Галерея">
      {video && (
        <Anchor href={video} target="_blank" rel="noopener noreferrer">
          <SquarePlay size={18} aria-hidden /> Видео о клубе
        </Anchor>
      )}
      {photos.length > 0 && (
        <>
          <Photos pictures={photos} most={TILES} onOpen={picture.open} />
          <PictureViewer pictures={photos} {...picture} />
        </>
      )}
    </Card>
  )
}
