import { List, Stack } from '@mantine/core'
import { Card } from '@/ui/Card.tsx'
import { CardGrid } from '@/ui/CardGrid.tsx'
import { LookChoice, LookSwitch } from './fields.tsx'
import type { LookForm } from './use-look-form.ts'

const HERO_STYLES = [
  { id: 'minimal', name: '◻ Minimal', about: 'Чистый и лаконичный' },
  { id: 'premium', name: '◈ Premium', about: 'Акцентный градиент' },
  { id: 'cinematic', name: '◉ Cinematic', about: 'Атмосфера большого турнира' },
]

const SIDEBAR_THEMES = [
  { value: 'default', label: 'Стандарт' },
  { value: 'dark', label: 'Dark' },
  { value: 'accent', label: 'Accent' },
]

const ADVICE = [
  'Стиль «Cinematic» + фоновое изображение создаёт атмосферу мирового турнира',
  'Акцентный цвет + тема сайдбара «Accent» для фирменного брендинга клуба',
  'Сетка метрик усиливает доверие и показывает активность сообщества',
]

export const StyleFields = ({ form }: { form: LookForm }) => (
  <Stack gap="lg">
    <Card title="Стиль Hero-баннера" caption="Визуальный стиль приветствия, как у больших серий">
      <CardGrid items={HERO_STYLES} minWidth="12rem">
        {({ id, name, about }) => (
          <Card
            title={name}
            caption={about}
            isSelected={form.values.desktop_hero_style === id}
            onClick={() => form.set({ desktop_hero_style: id })}
          />
        )}
      </CardGrid>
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
      <LookChoice form={form} name="desktop_sidebar_theme" label="Фон навигации" options={SIDEBAR_THEMES} />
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
