import { List } from '@mantine/core'
import { CircleCheck, CircleMinus } from 'lucide-react'
import { useAutomation } from '../ratings/hub/automation.ts'
import type { TournamentRps } from './use-tournament-rps.ts'

/** Whether the tournament's money will become ratings. */
export function RpsChecks({ rps }: { rps: TournamentRps }) {
  const [automation] = useAutomation()
  const checks = [
    ['Связь RPS ↔ Призы', rps.rows.length > 0 && rps.pool > 0],
    ['Автоматический расчёт рейтинга', automation.auto_calculate],
    ['Синхронизация с турниром', rps.isCurrent],
  ] as const
  return (
    <List spacing="sm" center>
      {checks.map(([label, isMet]) => (
        <List.Item
          key={label}
          icon={
            isMet ? (
              <CircleCheck size={18} color="var(--live)" aria-label="да" />
            ) : (
              <CircleMinus size={18} color="var(--text-quiet)" aria-label="нет" />
            )
          }
        >
          {label}
        </List.Item>
      ))}
    </List>
  )
}
