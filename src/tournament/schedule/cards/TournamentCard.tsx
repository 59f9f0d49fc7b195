import { Badge, Group, Text } from '@mantine/core'
import { Flame } from 'lucide-react'
import { Link } from 'react-router'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Shimmer } from '@/ui/marks/Shimmer.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted } from '@/ui/text/format.ts'
import { ownColour } from '@/ui/theme/colour.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { resolveTournamentBackground } from '../../record/backgrounds.ts'
import { formatName } from '../../record/formats.ts'
import { isLive, isUnderWay } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { fewPlaces, fillsQuickly, formatField, PLACES, priceFigures } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { EntryButton } from './EntryButton.tsx'
import { FieldBar } from './FieldBar.tsx'
import { StartTime } from './StartTime.tsx'
import classes from './TournamentCard.module.css'

interface TournamentCardProps {
  tournament: ListedTournament
  /** Opens the details. */
  onClick: () => void
  /** On a club's own page everybody knows whose tournament it is. */
  hidesClub?: boolean
  /** How this page calls the formats; without a word of its own a format has the common one. */
  formatLabels?: Record<string, string>
  /** The first of its list, which a phone points out. */
  isFirst?: boolean
  /** Where there is room: what the entries come to, and which tournaments fill quickly. */
  isDetailed?: boolean
}

/** To players an announced tournament is one that comes. */
const STATES: Record<string, string> = { registration: 'Открыт', scheduled: 'Скоро', upcoming: 'Скоро' }

/** A tournament as players choose it: what, when, for how much, whether there is room, and the way in. */
export function TournamentCard(props: TournamentCardProps) {
  const { tournament, onClick, hidesClub, formatLabels, isFirst, isDetailed } = props
  const { name, status, club, tournament_format: format, background_image_url: background } = tournament
  const isWide = useScreen('desktop')
  const isPhone = useScreen('phone')
  const isPointedOut = isFirst && !isWide
  const left = fewPlaces(tournament)
  return (
    <Card
      title={name}
      above={
        !hidesClub &&
        club && (
          <>
            <span className={classes.club} style={ownColour(club.primary_color)}>
              <ClubLogo club={club} size={22} />
              <Link to={`/club/${club.id}`}>{club.name}</Link>
            </span>
            {club.address && <ClubAddress address={club.address} isShort={isPhone} />}
          </>
        )
      }
      caption={<StartTime tournament={tournament} isExact={isDetailed} />}
      actions={<TournamentStatusBadge status={status}>{STATES[status]}</TournamentStatusBadge>}
      picture={resolveTournamentBackground(background) ?? resolveTournamentBackground(format || 'default')}
      tone={isLive(status) ? 'live' : isPointedOut ? 'accent' : undefined}
      onClick={onClick}
      footer={<EntryButton tournament={tournament} isInList />}
    >
      {isPointedOut && <Shimmer />}
      {isUnderWay(status) && <span className={classes.live} aria-hidden />}
      <Group gap="sm">
        {format && <Badge variant="default">{formatLabels?.[format] ?? formatName(format)}</Badge>}
        {isDetailed && fillsQuickly(tournament) && (
          <Badge color="warning" leftSection={<Flame size={12} aria-hidden />}>
            Hot
          </Badge>
        )}
        <Text size="sm" className="figures">
          Игроков: {formatField(tournament)}
        </Text>
        {left && (
          <Text size="sm" fw={700} c="danger.3">
            Осталось {counted(left, PLACES)}
          </Text>
        )}
      </Group>
      <Figures isPlain items={priceFigures(tournament, isDetailed)} />
      {(isWide || status === 'registration') && <FieldBar tournament={tournament} isDetailed={isDetailed} />}
    </Card>
  )
}
