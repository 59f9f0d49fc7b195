/*
 * Edits the logo and the two colours of the mini app, with a live preview under the fields.
 */
import { SimpleGrid } from '@mantine/core'
import { PictureField } from '@/core/files/PictureField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { ColourField } from '@/ui/inputs/ColourField.tsx'
import { logoPlace } from '../content/ClubLogoField.tsx'
import { MiniAppPreview } from './MiniAppPreview.tsx'
import type { Club, TelegramForms } from './use-telegram-settings.ts'

/**
 * The form's values are spread straight into the preview, so their names must match its props, and
 * unsaved choices show at once. The logo is placed by the same logoPlace that the club's logo
 * field exports. Saving is blocked until something has changed.
 */
export const BrandingStep = ({ club, form }: { club: Club; form: TelegramForms['branding'] }) => (
  <SubmitForm form={form} action="Сохранить брендинг" isBlocked={!form.isChanged}>
    <PictureField
      label="Логотип (URL)"
      hint="PNG, SVG, JPEG или WebP до 2MB, лучше квадратный"
      ratio="1"
      addressPlaceholder="https://example.com/logo.png"
      place={logoPlace(club.id)}
      {...form.field('logo_url')}
    />
    <SimpleGrid cols={2}>
      <ColourField label="Основной цвет" {...form.field('primary_color')} />
      <ColourField label="Фон" {...form.field('secondary_color')} />
    </SimpleGrid>
    <MiniAppPreview name={club.name} {...form.values} />
  </SubmitForm>
)
