/*
 * Offers a button that opens the ICM calculator for a running tournament. The entrants from the
 * live data give the players and chips, and their number goes to both findPrizes and poolLeft, so
 * prizes and remaining pool are worked out for the same field. Proposing a deal only shows a
 * message.
 */
import { Button } from '@mantine/core'
import { Calculator } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { IcmDealCalculator } from '../../tournaments/deal/IcmDealCalculator.tsx'
import { findPrizes, poolLeft } from '../../tournaments/prizes.ts'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { useTournamentLiveData } from './use-tournament-live-data.ts'

interface DealTabProps {
  tournament: OnlineTournament
  /**
   * Held by the parent: opening and closing both just ask for a change through onChange.
   */
  isOpen: boolean
  onChange: (isOpen: boolean) => void
}

/** Calculates a deal between all players who are left. It is neither sent to them nor paid. */
export function DealTab({ tournament, isOpen, onChange }: DealTabProps) {
  // Prizes of 0 are filtered out below, so the calculator gets only places that pay.
  const { entrants } = useTournamentLiveData(tournament)
  return (
    <>
      <EmptyState icon={Calculator} title="ICM калькулятор неактивен">
        <Button onClick={() => onChange(true)}>Открыть ICM Deal</Button>
      </EmptyState>
      <IcmDealCalculator
        isOpen={isOpen}
        onClose={() => onChange(false)}
        players={entrants.map(({ player_id, player_name, avatarUrl, chips }) => ({
          id: player_id,
          name: player_name,
          avatarUrl,
          chips,
        }))}
        payoutStructure={findPrizes(tournament, entrants.length).filter(({ amount }) => amount > 0)}
        prizePoolRemaining={poolLeft(tournament, entrants.length)}
        onProposeDeal={() => toast.success('Сделка предложена', 'Игрокам ничего не отправлено')}
      />
    </>
  )
}
