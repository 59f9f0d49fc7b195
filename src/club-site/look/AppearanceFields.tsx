/*
 * Edits the accent colour, the page background and the sidebar's first state, all of them texts in
 * the look form that is handed in. Most inputs are bound by form.field, while the reset button and
 * the ready gradients set one key directly. The gradient's text decides the error, the strip and
 * the pressed swatch together, so typing and picking stay in step. Choosing another kind of
 * background hides these inputs but doesn't clear their text.
 */
import { Button, ColorSwatch, Group, Stack, TextInput } from '@mantine/core'
import { isGradient } from '@/club/desktop-look.ts'
import { ChoiceField } from '@/ui/inputs/ChoiceField.tsx'
import { ColourField } from '@/ui/inputs/ColourField.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './look.module.css'
import type { LookForm } from './use-look-form.ts'

/**
 * 'gradient' opens the inputs below. 'image' opens nothing here: for that style usePageGround
 * takes the hero banner, which has its field among the hero's.
 */
const BACKGROUNDS = [
  { value: 'default', label: 'Стандартный' },
  { value: 'gradient', label: 'Градиент' },
  { value: 'image', label: 'Изображение' },
]

/**
 * Each text is key, swatch background and stored value at once, so no two may be equal. A swatch
 * is pressed only on an exact match: one more space in the field releases it.
 */
const GRADIENTS = [
  'linear-gradient(135deg, #0a0a0a 0%, #1a1a2e 100%)',
  'linear-gradient(135deg, #0d0d0d 0%, #1a0a2e 100%)',
  'linear-gradient(180deg, #141414 0%, #0a1628 100%)',
]

const SIDEBAR = [
  { value: 'open', label: 'Развёрнутый' },
  { value: 'collapsed', label: 'Свёрнутый' },
]

/**
 * Fills the strip as long as isGradient refuses the text.
 */
const PLAIN = '#141414'

/** Colours of the page around what it shows. */
export function AppearanceFields({ form, brand }: { form: LookForm; brand: string }) {
  // An empty accent means the club's own colour: it shows as placeholder and swatch, and there is
  // no reset button. A gradient of nothing but spaces gives no error, since trim() leaves an empty
  // text and the check ends there.
  const { desktop_accent_color: accent, desktop_bg_gradient: gradient } = form.values
  return (
    <Stack gap="lg">
      <Card
        title="Акцентный цвет"
        caption="Переопределяет основной цвет для десктопной версии. Оставьте пустым для использования цвета брендинга."
      >
        <Group align="end" gap="sm">
          <ColourField
            aria-label="Акцентный цвет"
            placeholder={brand}
            leftSection={!accent && <ColorSwatch color={brand} size={18} />}
            {...form.field('desktop_accent_color')}
          />
          {accent && (
            <Button variant="default" onClick={() => form.set({ desktop_accent_color: '' })}>
              Сбросить
            </Button>
          )}
        </Group>
      </Card>
      <Card title="Фон страницы">
        <ChoiceField label="Вид фона" options={BACKGROUNDS} {...form.field('desktop_bg_style')} />
        {form.values.desktop_bg_style === 'gradient' && (
          <>
            <TextInput
              label="Градиент"
              placeholder="linear-gradient(135deg, #0a0a0a, #1a1a2e)"
              {...form.field('desktop_bg_gradient', 300)}
              error={gradient.trim() && !isGradient(gradient) && 'Такой градиент браузер не покажет'}
            />
            <div className={classes.strip} style={{ background: isGradient(gradient) ? gradient : PLAIN }} />
            <Group gap="sm">
              {GRADIENTS.map((one, index) => (
                <button
                  key={one}
                  type="button"
                  className={classes.swatch}
                  style={{ background: one }}
                  aria-label={`Готовый градиент ${index + 1}`}
                  aria-pressed={one === gradient}
                  onClick={() => form.set({ desktop_bg_gradient: one })}
                />
              ))}
            </Group>
          </>
        )}
      </Card>
      <Card title="Сайдбар по умолчанию">
        <ChoiceField label="При открытии" options={SIDEBAR} {...form.field('desktop_sidebar_default')} />
      </Card>
    </Stack>
  )
}
