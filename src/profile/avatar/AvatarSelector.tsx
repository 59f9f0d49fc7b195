/*
 * Lets a player pick a ready-made picture or upload one, on two tabs above a shared pair of
 * buttons. Both tabs write the address into the same `selected` state, so the latest choice
 * replaces the earlier one wherever it was made. Nothing leaves the component until the confirming
 * button is pressed; then the address goes to `onSelect` and the panel closes. An upload in
 * progress disables that button.
 */
import { Button, Stack } from '@mantine/core'
import { useState } from 'react'
import { PICTURES } from '@/core/files/file-rules.ts'
import { MAFIA_AVATAR_IMAGES, POKER_AVATAR_IMAGES } from '@/core/files/images.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import type { FilePlace } from '@/core/files/upload.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PictureChoice } from '../head/PictureChoice.tsx'

interface AvatarSelectorProps {
  /** The chosen picture's address; whoever opened this stores it. */
  onSelect: (address: string) => void
  onClose: () => void
  /** Names the uploaded file. */
  playerId: string
}

/**
 * The picture's address doubles as its id, so what `PictureChoice` reports can be stored as it is.
 * Whole-number keys are listed in ascending order, whatever order they were written in.
 */
const listed = (family: string, pictures: Record<number, string>) =>
  Object.entries(pictures).map(([number, picture]) => ({ id: picture, name: `${family} ${number}`, picture }))

/**
 * Built once for the module, since the pictures don't depend on the player.
 */
const FAMILIES = [
  ['♠ Покер', listed('Покер', POKER_AVATAR_IMAGES)],
  ['🎩 Мафия', listed('Мафия', MAFIA_AVATAR_IMAGES)],
] as const

/**
 * Tells a ready-made picture from an uploaded one by its address alone. The upload field uses this
 * to stay blank while a preset is selected, instead of showing it as the player's own photo.
 */
const isPreset = (address: string) =>
  FAMILIES.some(([, pictures]) => pictures.some(({ id }) => id === address))

/**
 * `PICTURES` is spread first, so the two messages below replace any of the same name while its
 * other rules stay.
 */
const placeOf = (playerId: string): FilePlace => ({
  bucket: 'gallery',
  folder: 'avatars',
  prefix: playerId,
  rules: {
    ...PICTURES,
    wrongKind: 'Пожалуйста, выберите файл изображения',
    tooLarge: 'Файл слишком большой. Попробуйте другое изображение',
  },
  longestSide: 800,
})

/** A player's picture: one of those that come with the application, or a photo of his own. */
export function AvatarSelector({ onSelect, onClose, playerId }: AvatarSelectorProps) {
  // Starts with nothing chosen, even if the player already has a picture, because the current one
  // isn't passed in.
  const [selected, setSelected] = useState('')
  // Set by the upload field through `onBusy`. Cancelling remains possible meanwhile.
  const [isUploading, setIsUploading] = useState(false)
  const choose = () => {
    // Leaves the panel open, so the player can still choose.
    if (!selected) return toast.error('Пожалуйста, сначала выберите аватар')
    // The address is handed over before the panel closes, and the result of `onSelect` isn't
    // waited for.
    onSelect(selected)
    onClose()
  }
  return (
    <Stack px="lg" gap={0}>
      <PanelTabs
        label="Откуда картинка"
        tabs={[
          {
            id: 'presets',
            label: 'Готовые аватары',
            content: FAMILIES.map(([family, pictures]) => (
              <div key={family}>
                <SectionHeading level={3} title={family} />
                <PictureChoice
                  label={family}
                  pictures={pictures}
                  value={selected}
                  onChange={setSelected}
                  columns={4}
                />
              </div>
            )),
          },
          {
            id: 'upload',
            label: 'Загрузить свой',
            content: (
              <PictureField
                label="Загрузить изображение"
                hint="Выберите фото из галереи или сделайте новое. Большие файлы автоматически сжимаются."
                done="Изображение загружено успешно!"
                place={placeOf(playerId)}
                onBusy={setIsUploading}
                ratio="1"
                value={isPreset(selected) ? '' : selected}
                onChange={setSelected}
              />
            ),
          },
        ]}
      />
      <ActionBar>
        <Button variant="default" onClick={onClose}>
          Отмена
        </Button>
        <Button disabled={isUploading} onClick={choose}>
          Выбрать аватар
        </Button>
      </ActionBar>
    </Stack>
  )
}
