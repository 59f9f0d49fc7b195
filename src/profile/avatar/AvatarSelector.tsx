import { Button, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { PictureField } from '@/core/files/PictureField.tsx'
import type { FilePlace } from '@/core/files/upload.ts'
import { MAFIA_AVATAR_IMAGES, POKER_AVATAR_IMAGES } from '@/core/images.ts'
import { ActionBar } from '@/ui/ActionBar.tsx'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { toast } from '@/ui/toast.ts'
import classes from './AvatarSelector.module.css'

interface AvatarSelectorProps {
  /** The chosen picture's address; whoever opened this stores it. */
  onSelect: (address: string) => void
  onClose: () => void
  /** Names the uploaded file. */
  playerId: string
}

const FAMILIES = [
  ['♠ Покер', Object.values(POKER_AVATAR_IMAGES)],
  ['🎩 Мафия', Object.values(MAFIA_AVATAR_IMAGES)],
] as const

const PRESETS: readonly string[] = FAMILIES.flatMap(([, pictures]) => pictures)

const placeOf = (playerId: string): FilePlace => ({
  bucket: 'gallery',
  folder: 'avatars',
  prefix: playerId,
  shrinkTo: { above: 500 * 1024, longestSide: 800 },
})

/** A player's picture: one of those that come with the application, or a photo of his own. */
export function AvatarSelector({ onSelect, onClose, playerId }: AvatarSelectorProps) {
  const [selected, setSelected] = useState('')
  const choose = () => {
    if (!selected) return toast.error('Пожалуйста, сначала выберите аватар')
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
            content: <Presets selected={selected} onSelect={setSelected} />,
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
                ratio="1"
                value={PRESETS.includes(selected) ? '' : selected}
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
        <Button onClick={choose}>Выбрать аватар</Button>
      </ActionBar>
    </Stack>
  )
}

const Presets = ({ selected, onSelect }: { selected: string; onSelect: (address: string) => void }) =>
  FAMILIES.map(([family, pictures]) => (
    <fieldset key={family} className={classes.family}>
      <legend>
        <Text fw={700}>{family}</Text>
      </legend>
      {pictures.map((address, index) => (
        <button
          key={address}
          type="button"
          aria-label={`${family.slice(2)} ${index + 1}`}
          aria-pressed={address === selected}
          onClick={() => onSelect(address)}
        >
          <img src={address} alt="" loading="lazy" />
        </button>
      ))}
    </fieldset>
  ))
