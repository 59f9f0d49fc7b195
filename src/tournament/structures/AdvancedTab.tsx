/*
 * Shows the on/off settings of a tournament form, followed by a fixed list of integrations. It
 * holds no state: the switches read their values from the form passed in, and a flip reports a
 * partial form with that one field, which the parent has to merge and pass back before the switch
 * moves.
 */
import { Badge, Switch } from '@mantine/core'
import { ChartColumn, Send, Trophy } from 'lucide-react'
import classes from './AdvancedTab.module.css'
import type { TournamentForm } from './tournament-form.ts'

interface AdvancedTabProps {
  form: TournamentForm
  onChange: (change: Partial<TournamentForm>) => void
}

/**
 * With "as const" the field names stay literal types, so form[field] is checked against the form.
 * A further row here needs a boolean field of TournamentForm, as its value goes straight into
 * "checked".
 */
const SWITCHES = [
  { field: 'voice_control_enabled', label: 'Голосовое управление', text: 'Управление турниром голосом' },
  { field: 'is_published', label: 'Публикация', text: 'Опубликовать турнир сразу' },
] as const

/** What every tournament is connected with; there is nothing to set. */
const INTEGRATIONS = [
  { name: 'KLD Rating', state: 'Подключено', icon: Trophy },
  { name: 'Telegram', state: 'Доступно', icon: Send },
  { name: 'Аналитика', state: 'Включено', icon: ChartColumn },
]

export function AdvancedTab({ form, onChange }: AdvancedTabProps) {
  return (
    <>
      <h3>Дополнительные настройки</h3>
      {SWITCHES.map(({ field, label, text }) => (
        <Switch
          key={field}
          labelPosition="left"
          label={label}
          description={text}
          classNames={{ root: classes.switch, body: classes.switchBody }}
          checked={form[field]}
          onChange={(event) => onChange({ [field]: event.currentTarget.checked })}
        />
      ))}
      <h4>Интеграции</h4>
      <ul className={classes.integrations}>
        {INTEGRATIONS.map(({ name, state, icon: Icon }) => (
          <li key={name}>
            <Icon size={18} aria-hidden />
            {name}
            <Badge variant="light" color="live">
              {state}
            </Badge>
          </li>
        ))}
      </ul>
    </>
  )
}
