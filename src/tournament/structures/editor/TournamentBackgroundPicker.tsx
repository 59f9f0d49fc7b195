/*
 * Picks a card background that is stored as one string, either a built-in picture or the address
 * of another. The address field gets the string only if it is an own background and is empty
 * otherwise, while the preview shows whatever the string resolves to.
 */
import { UnstyledButton } from '@mantine/core'
import { Check } from 'lucide-react'
import { PictureField } from '@/core/files/PictureField.tsx'
import {
  isOwnBackground,
  presetBackground,
  resolveTournamentBackground,
  TOURNAMENT_BACKGROUND_PRESETS,
} from '../../record/backgrounds.ts'
import classes from './TournamentBackgroundPicker.module.css'

interface TournamentBackgroundPickerProps {
  /** A built-in picture, the address of another, or empty. */
  value: string
  /**
   * Field and tiles both report here, so whichever was used last replaces the other's value.
   */
  onChange: (value: string) => void
}

/** The picture behind a tournament's card. */
export function TournamentBackgroundPicker({ value, onChange }: TournamentBackgroundPickerProps) {
  return (
    <PictureField
      label="Фон турнирной карточки"
      value={isOwnBackground(value) ? value : ''}
      onChange={onChange}
      picture={resolveTournamentBackground(value)}
      place={{ bucket: 'gallery', folder: 'tournament-backgrounds' }}
      done={['Фон загружен', 'Изображение добавлено']}
      hint="PNG, JPEG, WebP, AVIF или GIF до 5 МБ"
      addressPlaceholder="URL изображения или загрузите файл"
    >
      <div className={classes.tiles}>
        {TOURNAMENT_BACKGROUND_PRESETS.map(({ id, label, image }) => {
          // The string holds what `presetBackground` makes of the id, not the bare id. A click
          // stores the result of the same call, which is why the clicked tile then shows as
          // pressed.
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
    </PictureField>
  )
}
