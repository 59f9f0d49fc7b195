import { Button } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useNow } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { Poster } from '@/ui/pictures/Poster.tsx'
import { Slides } from '@/ui/scrolling/Slides.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { resolveTournamentBackground } from '../../record/backgrounds.ts'
import { entryFee } from '../../record/fields.ts'
import { isLive } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { formatField, startFacts } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { useEntry } from '../use-entry.ts'
import classes from './TournamentSlides.module.css'

interface TournamentSlidesProps extends Pick<TournamentSlideProps, 'hidesClub' | 'clubPictures'> {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
  /** How many of them, from the first. */
  count?: number
  /** Seconds until the next one comes. */
  pace?: number
}

/** The next tournaments, one after the other. They turn by themselves, so a press only ever opens the details. */
export const TournamentSlides = (props: TournamentSlidesProps) => {
  const { tournaments, onOpen, count = 3, pace = 5, ...look } = props
  return (
    <Slides label="Ближайшие турниры" items={tournaments.slice(0, count)} pace={pace}>
      {(tournament) => (
        <TournamentSlide tournament={tournament} onClick={() => onOpen(tournament)} {...look} />
      )}
    </Slides>
  )
}

interface TournamentSlideProps {
  tournament: ListedTournament
  hidesClub?: boolean
  /** By club, for tournaments without a picture of their own; where a club has none, its colour stands there. */
  clubPictures?: ReadonlyMap<string, string>
  onClick: () => void
}

function TournamentSlide({ tournament, hidesClub, clubPictures, onClick }: TournamentSlideProps) {
  const { t } = useTranslation()
  const now = useNow()
  const { state, isReading } = useEntry(tournament)
  const step = isReading ? 'closed' : state.kind
  const {
    name,
    club,
    status,
    counts,
    background_image_url: background,
    tournament_format: format,
  } = tournament
  const [day, time, countdown] = startFacts(tournament, now)
  const usual = clubPictures
    ? clubPictures.get(club?.id ?? '')
    : (resolveTournamentBackground(format) ?? resolveTournamentBackground('default'))
  return (
    <Poster
      picture={resolveTournamentBackground(background) ?? usual}
      colour={club?.primary_color}
      top={
        <>
          <TournamentStatusBadge status={status} />
          {countdown}
        </>
      }
    >
      {!hidesClub && club && (
        <div className={classes.club}>
          <ClubLogo club={club} size={28} /> {club.name}
        </div>
      )}
      <h3>
        <PressArea onClick={onClick}>{name}</PressArea>
      </h3>
      <p className={classes.facts}>
        {[
          `${day}, ${time}`,
          formatRubles(entryFee(tournament)),
          formatField(tournament),
          counts.rps_pool > 0 && `${formatNumber(counts.rps_pool)} RPS`,
        ]
          .filter(Boolean)
          .join(' · ')}
      </p>
      <Button variant={step === 'open' ? 'filled' : 'default'} onClick={onClick}>
        {step === 'open' && t('home.signUp')}
        {step === 'entered' && t('home.entered')}
        {!['open', 'entered'].includes(step) && t(isLive(status) ? 'home.watchLive' : 'home.details')}
      </Button>
    </Poster>
  )
}
