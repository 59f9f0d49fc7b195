import { SimpleGrid, Stack } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { ColourField } from '@/ui/inputs/ColourField.tsx'
import { ClubLogoField } from '../content/ClubLogoField.tsx'
import { MiniAppPreview } from './MiniAppPreview.tsx'
import type { Club, TelegramForms } from './use-telegram-settings.ts'

export const BrandingStep = ({ club, form }: { club: Club; form: TelegramForms['branding'] }) => (
  <Stack gap="lg">
    <ClubLogoField club={club} />
    <SubmitForm form={form} action="Сохранить брендинг" isBlocked={!form.isChanged}>
      <SimpleGrid cols={2}>
        <ColourField label="Основной цвет" {...form.field('primary_color')} />
        <ColourField label="Фон" {...form.field('secondary_color')} />
      </SimpleGrid>
      <MiniAppPreview
        club={club}
        primary={form.values.primary_color}
        background={form.values.secondary_color}
      />
    </SubmitForm>
  </Stack>
)
