import { ActionIcon, Input, Loader, Progress, TextInput } from '@mantine/core'
import { ImageUp, X } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Message } from '../writing/messages.ts'
import { FileDrop } from './FileDrop.tsx'
import { PICTURES } from './file-rules.ts'
import { resolveImageUrl } from './images.ts'
import { isElsewhere } from './kept-picture.ts'
import classes from './PictureField.module.css'
import type { FilePlace } from './upload.ts'
import { useMissingPictures } from './use-missing-pictures.ts'
import { useTypedAddress } from './use-typed-address.ts'
import { useUpload } from './use-upload.ts'

interface PictureFieldProps {
  label: string
  /** The picture's address, empty for none. */
  value: string
  onChange: (address: string) => void
  /** Where chosen files go. */
  place: FilePlace
  /** Said when a file has been stored. */
  done?: Message
  /** A file is being stored, or not any more. */
  onBusy?: (isUploading: boolean) => void
  hint?: string
  invitation?: string
  /** What is shown, where it is not `value` itself. */
  picture?: string | null
  /** Width to height, as the picture is shown later. */
  ratio?: string
  /** Lets an address be typed too; stands there while there is none. */
  addressPlaceholder?: string
  /** What is wrong with the address. */
  error?: ReactNode
  /** Pictures to choose from without a file. */
  children?: ReactNode
}

/**
 * A picture that is chosen, dropped, replaced or taken away. The file is stored at once under a new name; what
 * the form saves is its address.
 *
 *     <PictureField label="Логотип" place={{ bucket: 'gallery', folder: 'logos' }} ratio="1" {...form.field('logo')} />
 */
export function PictureField(props: PictureFieldProps) {
  const { label, value, onChange, place, done, onBusy, hint = 'PNG, JPG, WEBP до 5MB' } = props
  const { invitation = 'Перетащите изображение или нажмите для выбора' } = props
  const { picture = resolveImageUrl(value), ratio = '16 / 9', addressPlaceholder, error, children } = props
  const { upload, stop, noteChoice, isUploading, progress, refusal, setRefusal } = useUpload(
    label,
    place,
    done,
  )
  const { type, isKeeping } = useTypedAddress(value, onChange, setRefusal)
  const [missing, noteMissing] = useMissingPictures()

  const take = async (file: File) => {
    onBusy?.(true)
    const address = await upload(file)
    onBusy?.(false)
    if (address) onChange(address)
  }
  const isShown = picture && !missing.includes(picture) && !isElsewhere(value)
  return (
    <section className={classes.field} aria-label={label}>
      <Input.Label labelElement="div">{label}</Input.Label>
      {children}
      {addressPlaceholder && (
        <TextInput
          aria-label="Адрес изображения"
          placeholder={addressPlaceholder}
          error={error}
          value={value}
          onChange={(event) => type(event.currentTarget.value)}
          rightSection={isKeeping && <Loader size="xs" />}
        />
      )}
      <FileDrop
        accept={Object.keys((place.rules ?? PICTURES).kinds).join()}
        onFile={take}
        onChoice={noteChoice}
        icon={ImageUp}
        invitation={!isShown && invitation}
        busy={
          isUploading &&
          (progress === null ? (
            'Сжимаем изображение...'
          ) : (
            <>
              Загрузка... {Math.round(progress * 100)}%
              <Progress value={progress * 100} aria-label="Загружено" />
            </>
          ))
        }
        ratio={ratio}
      >
        {(choose) => (
          <>
            {isShown && (
              <figure className={classes.picture}>
                <img src={picture} alt="" onError={() => noteMissing(picture)} />
                <figcaption>Предварительный просмотр</figcaption>
              </figure>
            )}
            <div className={classes.tools}>
              {isShown && (
                <ActionIcon variant="default" aria-label="Заменить" disabled={isUploading} onClick={choose}>
                  <ImageUp size={18} />
                </ActionIcon>
              )}
              {(value || isShown || isUploading) && (
                <ActionIcon
                  variant="default"
                  // On a bad line it may take longer than somebody wants to wait with all the rest.
                  aria-label={isUploading ? 'Отменить загрузку' : 'Убрать'}
                  onClick={() => (isUploading ? stop() : onChange(''))}
                >
                  <X size={18} />
                </ActionIcon>
              )}
            </div>
          </>
        )}
      </FileDrop>
      <small role={refusal ? 'alert' : undefined} data-refused={Boolean(refusal) || undefined}>
        {refusal ? `Ошибка загрузки. ${refusal}` : hint}
      </small>
    </section>
  )
}
