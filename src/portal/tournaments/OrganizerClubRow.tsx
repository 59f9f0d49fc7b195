/*
 * Draws one organizer as a numbered row with its logo, its counts and a bar for its share.
 * Selection lives in the parent, which gets each press.
 */
import { Progress, Text } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { counted, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import type { Organizer } from './organizers.ts'

interface OrganizerClubRowProps {
  /**
   * Names just the club fields needed here, so any club type that has them fits.
   */
  organizer: Organizer<{ id: string; name: string; logo_url: string | null; primary_color: string | null }>
  /** In the list, from 1. */
  place: number
  isSelected: boolean
  onClick: () => void
}

/** A club with its part of the schedule, which a press narrows to it. */
export const OrganizerClubRow = ({ organizer, place, isSelected, onClick }: OrganizerClubRowProps) => {
  // `share` has to be a percentage, since `Progress` counts to 100: 25 fills a quarter. The bar is
  // hidden from screen readers, which get the counts.
  const { club, tournaments, players, share } = organizer
  return (
    <Row
      leading={
        <>
          <Text span c="dimmed" className="figures">
            {place}
          </Text>
          <ClubLogo club={club} />
        </>
      }
      title={club.name}
      caption={
        <>
          {counted(tournaments, TOURNAMENTS)} · {counted(players, PLAYERS)}
          <Progress value={share} size="xs" w="100%" mt={4} aria-hidden />
        </>
      }
      isSelected={isSelected}
      hasArrow
      onClick={onClick}
    />
  )
}
