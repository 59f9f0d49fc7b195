/*
 * Shows a player's tickets for live tournaments, or asks him to sign in when there is no player
 * id. The count of active tickets decides between a heading with the number and a prompt that
 * leads to the satellites; the list of tickets follows either.
 */
import { Button } from '@mantine/core'
import { Ticket } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import PlayerTickets from '@/profile/tickets/PlayerTickets.tsx'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { plural } from '@/ui/text/format.ts'

/**
 * Russian plural forms in the order one, few, many: 1 активный билет, 2 активных билета, 5
 * активных билетов.
 */
const ACTIVE_TICKETS = ['активный билет', 'активных билета', 'активных билетов'] as const

interface TicketsTabProps {
  playerId: string
  toSatellites: () => void
}

/** What the player has won for live tournaments. */
export function TicketsTab({ playerId, toSatellites }: TicketsTabProps) {
  // Hooks must run in the same order on every render, so they come before the return for a missing
  // player id.
  const { data: tickets } = useTournamentTickets(playerId)
  // The tickets are undefined until they are read, so the prompt below tests them as well as the
  // count. The list is left out only when it is known to be empty: three tickets with none active
  // show both the prompt and the list.
  const active = countActiveTickets(tickets, useNow())
  if (!playerId) return <EmptyState icon={Ticket} title="Войдите, чтобы увидеть билеты" />
  return (
    <>
      {active > 0 && (
        <SectionHeading
          title={`${active} ${plural(active, ACTIVE_TICKETS)}`}
          caption="Используйте билеты для участия в живых офлайн-турнирах. Каждый билет — ваш пропуск за покерный стол!"
        />
      )}
      {tickets && active === 0 && (
        <EmptyState
          icon={Ticket}
          title="Нет активных билетов"
          text="Участвуйте в бесплатных сателлитах, чтобы выиграть билеты на живые турниры"
        >
          <Button variant="default" onClick={toSatellites}>
            К сателлитам
          </Button>
        </EmptyState>
      )}
      {tickets?.length !== 0 && <PlayerTickets playerId={playerId} />}
    </>
  )
}
