/*
 * Edits a family's name, motto, emblem and seal in one form with two views. The form normally
 * shows the text fields and two picture buttons; pressing one swaps them for a picture chooser
 * until a picture is picked or the user goes back. Choices stay in the form's values, shared by
 * both views, and reach onSave only on submit, reduced to what is to be changed.
 */
import { Button, Group, Text, Textarea, TextInput, UnstyledButton } from '@mantine/core'
import { useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { CLAN_EMBLEM_IMAGES, CLAN_SEALS, type FamilyPicture } from '@/player/family/family.ts'
import type { Clan } from '@/player/family/queries.ts'
import type { ClanSettings } from '@/player/family/use-clan-system.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { PictureChoice } from '../head/PictureChoice.tsx'
import { LONGEST_MOTTO, LONGEST_NAME } from './CreateFamily.tsx'

interface ClanEditDialogProps {
  clan: Clan
  open: boolean
  onOpenChange: (open: boolean) => void
  onSave: (changes: Partial<ClanSettings>) => Promise<unknown>
}

/** The head changes the family's name, motto, emblem and seal. */
export const ClanEditDialog = ({ clan, open, onOpenChange, onSave }: ClanEditDialogProps) => (
  <EditorDialog opened={open} onClose={() => onOpenChange(false)} size="md" title="Редактирование клана">
    <ClanForm clan={clan} onSave={onSave} onClose={() => onOpenChange(false)} />
  </EditorDialog>
)

/**
 * The keys are the clan's own field names, so one key serves to read the form's value, to set it
 * and to find the pictures. With satisfies the keys stay literal, and PictureField is 'emblem_id'
 * or 'seal_id' rather than any string; a third picture field would get its button from a new entry
 * here.
 */
const PICTURES = {
  emblem_id: { caption: 'Герб', heading: 'Выбор герба', pictures: CLAN_EMBLEM_IMAGES },
  seal_id: { caption: 'Печать', heading: 'Выбор печати', pictures: CLAN_SEALS },
} satisfies Record<string, { caption: string; heading: string; pictures: FamilyPicture[] }>

type PictureField = keyof typeof PICTURES

interface ClanFormProps extends Pick<ClanEditDialogProps, 'clan' | 'onSave'> {
  onClose: () => void
}

function ClanForm({ clan, onSave, onClose }: ClanFormProps) {
  const { name, description, emblem_id, seal_id } = clan
  // Undefined means that the text fields are shown.
  const [choosing, setChoosing] = useState<PictureField>()
  // The stored motto may be null, but a text field needs a string, so it enters the form as an
  // empty one and is turned back to null on saving.
  const form = useSubmitForm({
    stored: { name, description: description ?? '', emblem_id, seal_id },
    submit: async ({ name, description, ...pictures }) => {
      // An undefined name or motto is left out rather than sent, so that it can't overwrite the
      // stored one. If only the motto was given, as "  ", the result is { description: null }.
      const changes = {
        ...pictures,
        ...(name !== undefined && { name: name.trim() }),
        ...(description !== undefined && { description: description.trim() || null }),
      }
      // With nothing to change, onSave is skipped; the empty object is still returned, and `done`
      // reads it to give no message.
      if (Object.keys(changes).length) await onSave(changes)
      return changes
    },
    done: (changes) => (Object.keys(changes).length ? 'Клан обновлён' : undefined),
    failed: 'Ошибка обновления клана',
    onDone: onClose,
  })
  const { values } = form
  const chosen = choosing && PICTURES[choosing]
  return (
    <SubmitForm
      form={form}
      action={form.isChanged ? 'Сохранить изменения' : 'Без изменений'}
      busyAction="Сохранение..."
      onCancel={onClose}
      isBlocked={!values.name.trim()}
    >
      {chosen ? (
        <>
          <Group justify="space-between">
            <Text fw={700}>{chosen.heading}</Text>
            <Button variant="subtle" color="gray" onClick={() => setChoosing(undefined)}>
              ← Назад
            </Button>
          </Group>
          <PictureChoice
            label={chosen.heading}
            pictures={chosen.pictures}
            value={values[choosing]}
            onChange={(id) => {
              // This changes the form only. Clearing `choosing` straight after leads back to the
              // text fields, where the new picture is seen.
              form.set({ [choosing]: id })
              setChoosing(undefined)
            }}
            isRound={choosing === 'seal_id'}
            columns={2}
            withTexts
          />
        </>
      ) : (
        <>
          <Group gap="xl" justify="center">
            {(Object.keys(PICTURES) as PictureField[]).map((field) => {
              const { caption, pictures } = PICTURES[field]
              // If the stored id is not among the pictures, only the caption is drawn, and the
              // button still lets the head choose another.
              const picture = pictures.find(({ id }) => id === values[field])
              return (
                <UnstyledButton key={field} ta="center" onClick={() => setChoosing(field)}>
                  {picture && <img src={picture.picture} alt="" width={88} height={88} />}
                  <Text size="sm" c="dimmed">
                    {caption}
                  </Text>
                </UnstyledButton>
              )
            })}
          </Group>
          <TextInput
            label="Название клана"
            placeholder="Введите название"
            description={`${values.name.length}/${LONGEST_NAME}`}
            {...form.field('name', LONGEST_NAME)}
          />
          <Textarea
            label="Описание (девиз)"
            placeholder="Введите девиз или описание клана"
            autosize
            minRows={2}
            maxRows={5}
            description={`${values.description.length}/${LONGEST_MOTTO}`}
            {...form.field('description', LONGEST_MOTTO)}
          />
        </>
      )}
    </SubmitForm>
  )
}
