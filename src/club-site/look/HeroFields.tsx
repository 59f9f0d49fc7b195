/*
 * Edits the welcome banner: its layout, words, switches, two buttons and background picture. Every
 * input reads and writes a text of the look form, and the preview below is drawn from the same
 * values, so it follows each change before anything is saved. Turning the banner off takes its
 * inputs away but keeps their texts, which are back once it is turned on again.
 */
import { Input, Select, Stack, TextInput } from '@mantine/core'
import { PictureField } from '@/core/files/PictureField.tsx'
import { CountedInput } from '@/core/forms/CountedInput.tsx'
import { ChoiceField } from '@/ui/inputs/ChoiceField.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { HeroPreview } from './HeroPreview.tsx'
import { LookSwitch } from './LookSwitch.tsx'
import { DESKTOP_SECTIONS } from './sections.ts'
import type { LookForm } from './use-look-form.ts'

/**
 * The value reaches the preview as its data-layout attribute, so a new layout also needs a rule in
 * the preview's styles.
 */
const LAYOUTS = [
  { value: 'left', label: 'Слева' },
  { value: 'center', label: 'Центр' },
  { value: 'split', label: 'Разделённый' },
]

/**
 * The key becomes part of two field names: 'primary' gives desktop_cta_primary_label and
 * desktop_cta_primary_tab. "as const" keeps it a literal type; as a plain string it would no
 * longer give names that the form's types know.
 */
const BUTTONS = [
  { title: 'Основная', key: 'primary', placeholder: 'Турниры' },
  { title: 'Вторичная', key: 'secondary', placeholder: 'Рейтинг' },
] as const

/** The banner that greets at a desk. */
export function HeroFields({ form, clubId }: { form: LookForm; clubId: string }) {
  // These are the edited values, not the stored ones. The preview gets the whole set, as it also
  // needs the switches and the picture.
  const { values } = form
  // Only 'false' hides the inputs, the same test that LookSwitch makes, so switch and inputs can't
  // disagree. The preview stands outside this condition and stays visible. The club's id serves
  // only as the folder for the uploaded picture; the buttons may lead just to the sections that
  // the sidebar knows.
  return (
    <Stack gap="lg">
      <Card title="Приветственный баннер" caption="Встречает на главной, пока турниров нет">
        <LookSwitch form={form} name="desktop_show_welcome" label="Показывать баннер" />
        {values.desktop_show_welcome !== 'false' && (
          <>
            <ChoiceField label="Расположение" options={LAYOUTS} {...form.field('desktop_hero_layout')} />
            <CountedInput
              label="Заголовок"
              placeholder="Название клуба"
              {...form.counted('desktop_hero_title', 60)}
            />
            <CountedInput
              label="Подзаголовок"
              placeholder="Добро пожаловать"
              {...form.counted('desktop_hero_subtitle', 120)}
            />
            <FieldRow>
              <LookSwitch
                form={form}
                name="desktop_show_stats"
                label="Статистика"
                description="Видна только в предпросмотре"
              />
              <LookSwitch form={form} name="desktop_show_live_badge" label="Live-бейдж" />
            </FieldRow>
            <Input.Wrapper label="CTA-кнопки" description="Видны только в предпросмотре" labelElement="div">
              <FieldRow least="14rem">
                {BUTTONS.map(({ title, key, placeholder }) => (
                  <Stack key={key} gap="sm">
                    <TextInput
                      label={title}
                      placeholder={placeholder}
                      {...form.field(`desktop_cta_${key}_label`, 40)}
                    />
                    <Select
                      aria-label={`${title}: куда ведёт`}
                      data={DESKTOP_SECTIONS.map(({ id, label }) => ({ value: id, label }))}
                      allowDeselect={false}
                      {...form.field(`desktop_cta_${key}_tab`)}
                    />
                  </Stack>
                ))}
              </FieldRow>
            </Input.Wrapper>
            <PictureField
              label="Фоновое изображение"
              hint="1920×400, JPG/PNG"
              ratio="1920 / 400"
              done="Баннер загружен"
              place={{
                bucket: 'club-pwa-icons',
                folder: clubId,
                prefix: 'desktop-banner',
              }}
              {...form.field('desktop_hero_banner')}
            />
          </>
        )}
      </Card>
      <HeroPreview values={values} />
    </Stack>
  )
}
