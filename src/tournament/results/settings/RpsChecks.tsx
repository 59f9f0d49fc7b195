import { CircleCheck, CircleMinus } from 'lucide-react'
import { Facts } from '@/ui/figures/Facts.tsx'
import { useAutomation } from '../ratings/hub/automation.ts'
import type { TournamentRps } from './use-tournament-rps.ts'

interface RpsChecksProps {
  rps: TournamentRps
  /** What the checks are called: prizes become points, by themselves, from the figures of this moment. */
  labels: readonly [linked: string, automatic: string, current: string]
}

const Mark = ({ isMet }: { isMet: boolean }) =>
  isMet ? (
    <CircleCheck size={18} color="var(--live)" aria-label="да" />
  ) : (
    <CircleMinus size={18} color="var(--text-quiet)" aria-label="нет" />
  )

/** Whether the tournament's money will become ratings. */
export function RpsChecks({ rps, labels: [linked, automatic, current] }: RpsChecksProps) {
  const [automation] = useAutomation()
  return (
    <Facts
      items={[
        [linked, <Mark key="linked" isMet={rps.rows.length > 0 && rps.pool > 0} />],
        [automatic, <Mark key="automatic" isMet={automation.auto_calculate} />],
        [current, <Mark key="current" isMet={rps.isCurrent} />],
      ]}
    />
  )
}
