/*
 * Holds two tabs of the look form: links to the club's social networks, and a font with a live
 * sample. Both only bind inputs to the form and derive hints from its values.
 */
import { Stack, Text, TextInput } from '@mantine/core'
import { contactHint } from '@/club/contacts.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { LookForm } from './use-look-form.ts'

/**
 * Each contact completes a field name and also tells contactHint which network's rules to use.
 */
const NETWORKS = [
  { contact: 'telegram', label: 'Telegram', placeholder: '@pokerclub или https://t.me/pokerclub' },
  { contact: 'vk', label: 'ВКонтакте', placeholder: 'pokerclub или https://vk.com/pokerclub' },
  { contact: 'website', label: 'Сайт клуба', placeholder: 'https://club.example.com' },
] as const

export const SocialFields = ({ form }: { form: LookForm }) => (
  <Card title="Социальные сети" caption="Ссылки отображаются в сайдбаре десктопной версии">
    {NETWORKS.map(({ contact, label, placeholder }) => {
      // Without "as const" this would be a plain string, and form.values couldn't be read by it.
      const key = `desktop_social_${contact}` as const
      // The hint is worked out anew from the text being typed, and stands below the input.
      return (
        <TextInput
          key={key}
          label={label}
          placeholder={placeholder}
          inputMode="url"
          description={contactHint(contact, form.values[key])}
          inputWrapperOrder={['label', 'input', 'description', 'error']}
          {...form.field(key, 300)}
        />
      )
    })}
  </Card>
)

export function AdvancedFields({ form }: { form: LookForm }) {
  // Trimmed for the sample alone, so a name of mere spaces shows none; the field keeps what was
  // typed.
  const font = form.values.desktop_custom_font.trim()
  return (
    <Stack gap="lg">
      <Card title="Кастомный шрифт">
        <TextInput
          label="Название шрифта"
          description="Например: Playfair Display, Roboto Mono. Его увидят те, у кого он установлен."
          placeholder="Playfair Display"
          {...form.field('desktop_custom_font', 100)}
        />
        {font && (
          <Text size="lg" style={{ fontFamily: font }}>
            Пример текста с шрифтом «{font}»
          </Text>
        )}
      </Card>
      <Card
        title="💡 Совет"
        caption="Настройки применяются только для экранов ≥1024px. Мобильные используют Mini App."
      />
    </Stack>
  )
}
