import { Badge, UnstyledButton } from '@mantine/core'
import type { CSSProperties } from 'react'
import classes from './Photos.module.css'
import type { Picture } from './pictures.ts'
import { StorageImage } from './StorageImage.tsx'

interface PhotosProps {
  pictures: readonly Picture[]
  /** One line that scrolls sideways instead of a grid. */
  isStrip?: boolean
  /** One low line without gaps, for the upper edge of a card. */
  isBand?: boolean
  columns?: number
  /** Titles and texts are always read, not only under the mouse. */
  isCaptioned?: boolean
  /** Tiles at most; the last one tells how many more there are. */
  most?: number
  /** How many there are, where only the first are at hand. */
  total?: number
  /** The one that is chosen among them. */
  selected?: number
  /** Without it the tiles can't be pressed. */
  onOpen?: (index: number) => void
}

/** Square tiles; `PictureViewer` enlarges them. One that can't be loaded leaves its place empty. */
export function Photos(props: PhotosProps) {
  const { pictures, isStrip, isBand, columns = 2, isCaptioned, most, total = pictures.length } = props
  const { selected, onOpen } = props
  const tiles = pictures.slice(0, most)
  const more = total - tiles.length
  return (
    <ul
      className={classes.photos}
      data-strip={isStrip || undefined}
      data-captioned={isCaptioned || undefined}
      data-band={isBand || undefined}
      style={{ '--columns': isBand ? tiles.length : columns } as CSSProperties}
    >
      {tiles.map((picture, index) => (
        <li key={picture.id}>
          <Tile
            picture={picture}
            more={index === tiles.length - 1 ? more : 0}
            isCaptioned={isCaptioned}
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
  isCaptioned: boolean | undefined
  isSelected: boolean | undefined
  onPress: (() => void) | undefined
}

function Tile({ picture, more, isCaptioned, isSelected, onPress }: TileProps) {
  const { url, title, alt, text, mark } = picture
  const content = (
    <>
      <StorageImage src={url} alt={alt || title || 'Фото'} />
      {mark && (
        <Badge variant="filled" className={classes.mark} color="dark">
          {mark}
        </Badge>
      )}
      {title && !more && (
        <span className={classes.title}>
          {title}
          {isCaptioned && text && <small>{text}</small>}
        </span>
      )}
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
