/*
 * Offers the look of the hero banner and of the sidebar as cards to pick from, a switch for the
 * metric grid, and some advice. Both sets of cards go through StyleChoice, which is told the
 * form's key and the possible styles. The chosen card isn't remembered here: it follows from the
 * form's value.
 */
import { List, Stack } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { LookSwitch } from './LookSwitch.tsx'
import type { LookForm, LookText } from './use-look-form.ts'

/**
 * The id is what gets stored; name and about are only shown.
 */
const HERO_STYLES = [
  { id: 'minimal', name: '◻ Minimal', about: 'Чистый и лаконичный' },
  { id: 'premium', name: '◈ Premium', about: 'Акцентный градиент' },
  { id: 'cinematic', name: '◉ Cinematic', about: 'Атмосфера большого турнира' },
]

const SIDEBAR_THEMES = [
  { id: 'default', name: 'Стандарт', about: 'Системная тема' },
  { id: 'dark', name: 'Dark', about: 'Тёмный фон' },
  { id: 'accent', name: 'Accent', about: 'Цвет клуба' },
]

/**
 * Each sentence is its own key in the list, so none may occur twice.
 */
const ADVICE = [
  'Стиль «Cinematic» + фоновое изображение создаёт атмосферу мирового турнира',
  'Акцентный цвет + тема сайдбара «Accent» для фирменного брендинга клуба',
  'Сетка метрик усиливает доверие и показывает активность сообщества',
]

interface StyleChoiceProps {
  form: LookForm
  name: LookText
  /**
   * The themes fit this type too, since both lists have entries of the same shape with plain
   * string ids.
   */
  styles: typeof HERO_STYLES
}

/**
 * A text that matches no id leaves every card unselected. Clicking the selected card sets the same
 * id again, so a choice can be changed but not taken back.
 */
const StyleChoice = ({ form, name, styles }: StyleChoiceProps) => (
  <CardGrid items={styles} minWidth="12rem">
    {({ id, name: title, about }) => (
      <Card
        title={title}
        caption={about}
        isSelected={form.values[name] === id}
        onClick={() => form.set({ [name]: id })}
      />
    )}
  </CardGrid>
)

export const StyleFields = ({ form }: { form: LookForm }) => (
  <Stack gap="lg">
    <Card title="Стиль Hero-баннера" caption="Визуальный стиль приветствия, как у больших серий">
      <StyleChoice form={form} name="desktop_hero_style" styles={HERO_STYLES} />
    </Card>
    <Card title="Сетка метрик">
      <LookSwitch
        form={form}
        name="desktop_show_metric_grid"
        label="Показывать"
        description="Карточки с статистикой: игроки, турниры, топ рейтинг, Live"
      />
    </Card>
    <Card title="Тема сайдбара">
      <StyleChoice form={form} name="desktop_sidebar_theme" styles={SIDEBAR_THEMES} />
    </Card>
    <Card title="Как у больших серий">
      <List>
        {ADVICE.map((one) => (
          <List.Item key={one}>{one}</List.Item>
        ))}
      </List>
    </Card>
  </Stack>
)
