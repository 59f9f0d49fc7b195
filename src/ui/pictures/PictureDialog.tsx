import { ActionIcon, CloseButton, Modal } from '@mantine/core'
import { useWindowEvent } from '@mantine/hooks'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { useLayer } from '../dialogs/use-layer.ts'
import { useSlides } from '../scrolling/use-slides.ts'
import classes from './PictureDialog.module.css'
import type { Picture, useOpenPicture } from './pictures.ts'
import { StorageImage } from './StorageImage.tsx'

export interface PictureDialogProps extends Pick<ReturnType<typeof useOpenPicture>, 'index' | 'close'> {
  pictures: readonly Picture[]
}

/**
 * Pictures as large as the screen, turned with a finger, the arrow keys or the buttons; after the last comes the
 * first. Escape, Back and a press beside the picture close it.
 */
export default function PictureDialog({ pictures, index, close }: PictureDialogProps) {
  const isOpen = index !== undefined && index in pictures
  useLayer(isOpen, close)
  // The closing viewer keeps its picture while it fades.
  const [last, setLast] = useState(0)
  if (isOpen && index !== last) setLast(index)
  return (
    <Modal.Root opened={isOpen} onClose={close} fullScreen radius={0}>
      <Modal.Content className={classes.content} aria-label="Просмотр фото">
        <OpenPictures pictures={pictures} first={last} onClose={close} />
      </Modal.Content>
    </Modal.Root>
  )
}

interface OpenPicturesProps {
  pictures: readonly Picture[]
  first: number
  onClose: () => void
}

function OpenPictures({ pictures, first, onClose }: OpenPicturesProps) {
  const { strip, inView, turn } = useSlides(pictures.length, { first })
  const shown = pictures[inView]
  // Somebody may press a key before the dialog has taken the focus.
  useWindowEvent('keydown', ({ key }) => {
    if (key === 'ArrowLeft') turn(-1)
    if (key === 'ArrowRight') turn(1)
  })
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape does the same
    <div
      className={classes.viewer}
      data-stepper
      onClick={({ target }) => target instanceof HTMLLIElement && onClose()}
    >
      <CloseButton
        className={classes.close}
        size={44}
        iconSize={24}
        aria-label="Закрыть"
        data-autofocus
        onClick={onClose}
      />
      <ul className={classes.strip} {...strip}>
        {pictures.map(({ id, url, title, alt }) => (
          <li key={id}>
            <StorageImage
              src={url}
              alt={alt || title || 'Фото'}
              fallback={<span>Фото не загрузилось</span>}
            />
          </li>
        ))}
      </ul>
      <footer className={classes.footer} aria-live="polite">
        {shown?.title && <strong>{shown.title}</strong>}
        {shown?.text && <span>{shown.text}</span>}
        <span className="figures">
          {inView + 1} / {pictures.length}
        </span>
      </footer>
      {pictures.length > 1 && (
        <>
          <ActionIcon className={classes.back} aria-label="Предыдущее фото" onClick={() => turn(-1)}>
            <ChevronLeft size={26} />
          </ActionIcon>
          <ActionIcon className={classes.forward} aria-label="Следующее фото" onClick={() => turn(1)}>
            <ChevronRight size={26} />
          </ActionIcon>
        </>
      )}
    </div>
  )
}
