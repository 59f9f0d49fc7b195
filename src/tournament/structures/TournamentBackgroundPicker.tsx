/*
 * Edits one string that the parent holds: a preset tile, a typed address, an uploaded file and the
 * clearing button all end in onChange with the new value. Kept here are just the last refusal of a
 * file and the state of the upload. The preview is drawn from whatever picture the current value
 * resolves to, so it follows typing as well as clicks.
 */
import { ActionIcon, FileButton, TextInput, UnstyledButton } from '@mantine/core'
import { Check, Upload, X } from 'lucide-react'
import { useState } from 'react'
import { backendClient } from '@/core/backend-client.ts'
import { unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import {
  backgroundPath,
  isOwnBackground,
  presetBackground,
  refuseBackground,
  resolveTournamentBackground,
  TOURNAMENT_BACKGROUND_PRESETS,
} from './backgrounds.ts'
import classes from './TournamentBackgroundPicker.module.css'

interface TournamentBackgroundPickerProps {
  /** A built-in picture, the address of another, or empty. */
  value: string
  onChange: (value: string) => void
}

/**
 * Stores the file under a path made from its name, the time and a random number, so that two files
 * of the same name don't meet at one path. The address is returned only after the upload has been
 * awaited; a rejected upload leaves the function before that.
 */
async function uploadBackground(file: File): Promise<string> {
  const path = backgroundPath(file.name, Date.now(), Math.random())
  const bucket = backendClient.storage.from('gallery')
  await unwrap(bucket.upload(path, file, { contentType: file.type }))
  // An address that begins with the page's own origin is cut to the part after it, which keeps the
  // leading slash; one on another server stays whole.
  const { publicUrl } = bucket.getPublicUrl(path).data
  // Another device may reach the same server by another address.
  return publicUrl.startsWith(location.origin) ? publicUrl.slice(location.origin.length) : publicUrl
}

/** The picture behind a tournament's card. */
export function TournamentBackgroundPicker({ value, onChange }: TournamentBackgroundPickerProps) {
  // Holds the reason why the last picked file was turned down, and is shown as the error of the
  // address field.
  const [refusal, setRefusal] = useState<string>()
  const [upload, isUploading] = useWrite(uploadBackground, {
    done: ['Фон загружен', 'Изображение добавлено'],
    failed: 'Ошибка загрузки',
  })
  // Null for a value that names no picture, such as a half-typed address, and then there is no
  // preview. The result is also the key of the preview: a picture that fails to load hides its
  // figure directly in the DOM, and a new key builds a fresh, visible figure for the next one.
  const picture = resolveTournamentBackground(value)

  // FileButton passes null when no file was picked, and the value stays as it is then.
  const take = async (file: File | null) => {
    if (!file) return
    const reason = refuseBackground(file)
    // Set on acceptance too: an undefined reason wipes the message left by an earlier file.
    setRefusal(reason)
    // A refused file is not sent. When the upload yields no address, onChange is not called and
    // the former background remains.
    const address = reason ? undefined : await upload(file)
    if (address) onChange(address)
  }

  return (
    <section className={classes.picker} aria-label="Фон турнирной карточки">
      <span className={classes.label}>Фон турнирной карточки</span>
      <div className={classes.tiles}>
        {TOURNAMENT_BACKGROUND_PRESETS.map(({ id, label, image }) => {
          // Compares the stored string itself, not the picture that it resolves to.
          const isChosen = value === presetBackground(id)
          return (
            <UnstyledButton
              key={id}
              className={classes.tile}
              style={{ backgroundImage: `url(${image})` }}
              title={label}
              aria-pressed={isChosen}
              onClick={() => onChange(presetBackground(id))}
            >
              <span>{label}</span>
              {isChosen && <Check size={18} aria-hidden />}
            </UnstyledButton>
          )
        })}
      </div>
      <div className={classes.own}>
        <TextInput
          className={classes.address}
          aria-label="Адрес изображения"
          placeholder="URL изображения или загрузите файл"
          description="PNG, JPEG, WebP, AVIF или GIF до 5 МБ"
          inputWrapperOrder={['label', 'input', 'error', 'description']}
          error={refusal}
          value={isOwnBackground(value) ? value : ''}
          onChange={(event) => onChange(event.currentTarget.value)}
        />
        <FileButton
          accept="image/png,image/jpeg,image/webp,image/avif,image/gif"
          disabled={isUploading}
          onChange={take}
        >
          {(props) => (
            <ActionIcon {...props} variant="default" aria-label="Загрузить изображение" loading={isUploading}>
              <Upload size={18} />
            </ActionIcon>
          )}
        </FileButton>
        {value && (
          <ActionIcon variant="default" aria-label="Убрать фон" onClick={() => onChange('')}>
            <X size={18} />
          </ActionIcon>
        )}
      </div>
      {picture && (
        <figure className={classes.preview} key={picture}>
          <img
            src={picture}
            alt=""
            onError={(event) => event.currentTarget.parentElement?.setAttribute('hidden', '')}
          />
          <figcaption>Предварительный просмотр</figcaption>
        </figure>
      )}
    </section>
  )
}
