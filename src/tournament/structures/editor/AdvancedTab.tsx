/*
 * Draws two lists of rows: switches bound to boolean fields of the tournament form, and
 * integrations that merely show a fixed state. The tab keeps no state; a switch reports its one
 * field through onChange and is redrawn from the form that comes back. The integrations are built
 * once, when the module loads, so the platform's name is read at that moment.
 */
import { Badge, Switch } from '@mantine/core'
import { ChartColumn, Send, Trophy } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { TournamentForm } from './tournament-form.ts'

interface AdvancedTabProps {
  form: TournamentForm
  /**
   * Takes just the fields that changed; the owner of the form has to merge them into the rest.
   */
  onChange: (change: Partial<TournamentForm>) => void
}

/**
 * The const assertion keeps each `field` as a literal name. Without it the type would widen to
 * string, and form[field] could no longer be read as the boolean that the switch needs. A further
 * switch needs just an entry here, provided that its field is a boolean of the form.
 */
const SWITCHES = [
  {
    field: 'voice_control_enabled',
    label: 'Голосовое управление',
    text: 'Управление турниром голосом. Это пометка: сам помощник включается в разделе «Голос»',
  },
  { field: 'is_published', label: 'Публикация', text: 'Опубликовать турнир сразу' },
] as const

/** What every tournament is connected with; there is nothing to set. */
const INTEGRATIONS = [
  { name: `${platformName()} Rating`, state: 'Подключено', icon: Trophy },
  { name: 'Telegram', state: 'Доступно', icon: Send },
  { name: 'Аналитика', state: 'Включено', icon: ChartColumn },
]

export function AdvancedTab({ form, onChange }: AdvancedTabProps) {
  return (
    <>
      <SectionHeading level={3} title="Дополнительные настройки" />
      <RowList rows={SWITCHES}>
        {({ field, label, text }) => (
          <Row
            key={field}
            title={label}
            caption={text}
            actions={
              <Switch
                aria-label={label}
                checked={form[field]}
                onChange={(event) => onChange({ [field]: event.currentTarget.checked })}
              />
            }
          />
        )}
      </RowList>
      <SectionHeading level={4} title="Интеграции" />
      <RowList rows={INTEGRATIONS}>
        {({ name, state, icon: Icon }) => (
          <Row
            key={name}
            leading={<Icon size={18} aria-hidden />}
            title={name}
            figure={<Badge color="live">{state}</Badge>}
          />
        )}
      </RowList>
    </>
  )
}
