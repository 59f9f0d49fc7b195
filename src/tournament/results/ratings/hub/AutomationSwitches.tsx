/*
 * Maps each automation setting to a switch by looping over one table of key, label and
 * description. The component holds no state of its own: it reads the given settings, and a click
 * hands a complete new settings object to the parent through onChange, then shows a toast. One
 * switch is locked for clubs.
 */
import { Stack, Switch } from '@mantine/core'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { RatingAutomation } from './automation.ts'

const SWITCHES: [keyof RatingAutomation, label: string, description: string][] = [
  [
    'auto_calculate',
    'Автоматический расчёт при завершении',
    'Турнир, завершённый на этом устройстве, сразу получает результаты',
  ],
  ['auto_publish', 'Автопубликация на сайт', 'После расчёта результаты видны всем'],
  [
    'auto_update_leaderboard',
    'Автообновление лидерборда',
    'После расчёта рейтинги всех игроков складываются заново',
  ],
  [
    'send_notifications',
    'Уведомления об изменениях',
    'После полной обработки игроки клуба узнают свои места и рейтинг',
  ],
]

interface AutomationSwitchesProps {
  isClub: boolean
  automation: RatingAutomation
  onChange: (automation: RatingAutomation) => void
}

export const AutomationSwitches = ({ isClub, automation, onChange }: AutomationSwitchesProps) => (
  <Card
    title="Система RPS (Pool System)"
    caption="Настройте автоматические процессы для обработки турниров (1000₽ = 100 очков)"
  >
    <Stack gap="lg">
      {SWITCHES.map(([key, label, description]) => {
        // For a club, calculation on completion is shown as on and can't be changed, whatever the
        // stored setting says. The locked value is display only: moving another switch passes the
        // stored auto_calculate on as it was.
        const isFixed = isClub && key === 'auto_calculate'
        return (
          <Switch
            key={key}
            label={label}
            description={isFixed ? 'Турниры клуба всегда завершаются вместе с результатами' : description}
            disabled={isFixed}
            checked={isFixed || Boolean(automation[key])}
            onChange={(event) => {
              // The spread carries over the other settings, since the parent takes this object as
              // the whole new value.
              onChange({ ...automation, [key]: event.currentTarget.checked })
              toast.success('Настройки сохранены', 'Настройки рейтинговой системы обновлены')
            }}
          />
        )
      })}
    </Stack>
  </Card>
)
