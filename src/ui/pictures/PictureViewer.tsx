import { lazy } from 'react'
import { OnceOpen } from '../dialogs/OnceOpen.tsx'
import type { PictureDialogProps } from './PictureDialog.tsx'

const PictureDialog = lazy(() => import('./PictureDialog.tsx'))

/**
 * Enlarges pictures:
 *
 *     const picture = useOpenPicture()
 *     <Photos pictures={photos} onOpen={picture.open} />
 *     <PictureViewer pictures={photos} {...picture} />
 */
export const PictureViewer = (props: PictureDialogProps) => (
  <OnceOpen isOpen={props.index !== undefined}>
    <PictureDialog {...props} />
  </OnceOpen>
)
