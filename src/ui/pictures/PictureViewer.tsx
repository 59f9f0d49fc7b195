/*
 * Wraps the enlarging dialog in `OnceOpen`, which counts as open while `index` is set, 0 included.
 */
import { OnceOpen } from '../dialogs/OnceOpen.tsx'
import { optional } from '../feedback/optional.tsx'
import type { PictureDialogProps } from './PictureDialog.tsx'

/**
 * The dialog's module is imported above for its types only; a static import of a value would load
 * it at once.
 */
const PictureDialog = optional(async () => (await import('./PictureDialog.tsx')).default)

/**
 * Enlarges pictures:
 *
 *     const picture = useOpenPicture()
 *     <Photos pictures={photos} onOpen={picture.open} />
 *     <PictureViewer pictures={photos} {...picture} />
 */
export const PictureViewer = (props: PictureDialogProps) => (
  <OnceOpen isOpen={props.index !== undefined} onClose={props.close}>
    <PictureDialog {...props} />
  </OnceOpen>
)
