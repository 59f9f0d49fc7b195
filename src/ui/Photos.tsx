import { UnstyledButton } from '@mantine/core'
import type { CSSProperties } from 'react'
import classes from './Photos.module.css'
import type { Picture } from './pictures.ts'
import { StorageImage } from './StorageImage.tsx'

interface PhotosProps {
  pictures: readonly Picture[]
  /** One line that scrolls sideways instead of a grid. */
  isStrip?: boolean
  columns?: number
  /** Tiles at most; the last one tells how many more there are. */
  most?: number
  /** The one that is chosen among them. */
  selected?: number
  /** Without it the tiles can't be pressed. */
  onOpen?: (index: number) => void
}

/** Square tiles; `PictureViewer` enlarges them. One that can't be loaded leaves its place empty. */
export function Photos({ pictures, isStrip, columns = 2, most, selected, onOpen }: PhotosProps) {
  const tiles = pictures.slice(0, most)
  const more = pictures.length - tiles.length
  return (
    <ul
      className={classes.photos}
      data-strip={isStrip || undefined}
      style={{ '--columns': columns } as CSSProperties}
    >
      {tiles.map((picture, index) => (
        <li key={picture.id}>
          <Tile
            picture={picture}
            more={index === tiles.length - 1 ? more : 0}
            isSelected={selected === undefined ? undefined : selected === index}
            onPress={onOpen && (() => onOpen(index))}
          />
        </li>
      ))}
    </ul>
  )
}

interface TileProps {
  picture: Picture
  more: number
  isSelected: boolean | undefined
  onPress: (() => void) | undefined
}

function Tile({ picture: { url, title }, more, isSelected, onPress }: TileProps) {
  const content = (
    <>
      <StorageImage src={url} alt={title || 'Фото'} />
      {title && !more && <span className={classes.title}>{title}</span>}
      {more > 0 && <span className={classes.more}>+{more}</span>}
    </>
  )
  if (!onPress) return <div className={classes.tile}>{content}</div>
  return (
    <UnstyledButton className={classes.tile} aria-pressed={isSelected} onClick={onPress}>
      {content}
    </UnstyledButton>
  )
}
