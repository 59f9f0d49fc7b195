/*
 * Turns the first few tournaments into a carousel of posters. The outer component cuts the list
 * and passes the shared look on; each slide reads the player's own state through `useEntry` and
 * decides from it what its button says. A page can supply `entry` to put its own control on the
 * slide, and the plain details button is then handed to that function as a fallback.
 */
import { Button } from '@mantine/core'
import { Clock } from 'lucide-react'
import type { ReactNode } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useNow } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { Poster } from '@/ui/pictures/Poster.tsx'
import { Slides } from '@/ui/scrolling/Slides.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatRubles } from '@/ui/text/format.ts'
import { resolveTournamentBackground } from '../../record/backgrounds.ts'
import { entryFee } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'
import { isAhead, isLive } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { formatField, startFacts } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'
import { useEntry } from '../use-entry.ts'
import classes from './TournamentSlides.module.css'

/**
 * The look is picked from the slide's props by name, so a new slide option reaches the slides once
 * its name is added here.
 */
interface TournamentSlidesProps
  extends Pick<TournamentSlideProps, 'hidesClub' | 'clubPictures' | 'invitation' | 'entry'> {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
  /** How many of them, from the first. */
  count?: number
  /** Seconds until the next one comes. */
  pace?: number
}

/** The next tournaments, one after the other. */
export const TournamentSlides = (props: TournamentSlidesProps) => {
  // `look` is what remains after the named props, and is spread onto the slides. `slice` copes
  // with fewer tournaments than `count`.
  const { tournaments, onOpen, count = 3, pace = 5, ...look } = props
  return (
    <Slides
      label="Ближайшие турниры"
      items={tournaments.slice(0, count)}
      pace={pace}
      isBinding={Boolean(look.entry)}
    >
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
  /** What the button says while people can enter. It only opens the details. */
  invitation?: string
  /** In its place, what lets people enter at once; it gets the button for when nobody can. */
  entry?: (tournament: ListedTournament, details: ReactNode) => ReactNode
  onClick: () => void
}

/**
 * A component of its own because it calls hooks per tournament, which the render callback above
 * may not do.
 */
function TournamentSlide(props: TournamentSlideProps) {
  const { tournament, hidesClub, clubPictures, invitation, entry, onClick } = props
  const { t } = useTranslation()
  const now = useNow()
  const { state, isReading } = useEntry(tournament)
  // While the player's entry is still being read, the slide acts as if closed. Otherwise it could
  // invite someone to sign up who is already in.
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
  // The fallback for a tournament without its own picture. Once `clubPictures` is given, a club
  // missing from it yields `undefined` and the format pictures aren't tried, which leaves the
  // poster to the colour.
  const usual = clubPictures
    ? clubPictures.get(club?.id ?? '')
    : (resolveTournamentBackground(format) ?? resolveTournamentBackground('default'))
  // Someone already entered gets the details button, which then says so, instead of the page's
  // control.
  const canEnterHere = entry && status === 'registration' && step !== 'entered'
  // Filled just when a place is open and no `entry` was passed. A full field or a queue leaves the
  // quieter button.
  const invites = step === 'open' && !entry && !isLive(status)
  // Whatever it says, a press only calls `onClick`. Live wins over entered: a player in a running
  // tournament reads the words for watching, not for being signed up.
  const details = (
    <Button variant={invites ? 'filled' : 'default'} onClick={onClick}>
      {invites
        ? (invitation ?? t('home.signUp'))
        : t(isLive(status) ? 'home.watchLive' : step === 'entered' ? 'home.signedUp' : 'home.details')}
    </Button>
  )
  return (
    <Poster
      picture={resolveTournamentBackground(background) ?? usual}
      colour={club?.primary_color}
      top={
        <>
          <TournamentStatusBadge status={status}>
            {isAhead(status) && status !== 'registration' ? 'Скоро' : undefined}
          </TournamentStatusBadge>
          {countdown && (
            <span className={classes.countdown}>
              <Clock size={14} aria-hidden /> {countdown}
            </span>
          )}
        </>
      }
    >
      {!hidesClub && club && (
        <div className={classes.club}>
          <ClubLogo club={club} size={28} /> {club.name}
        </div>
      )}
      <h3 className={classes.name}>
        <PressArea onClick={onClick}>{name}</PressArea>
      </h3>
      <p className={classes.facts}>
        <FactLine
          facts={[
            `${day}, ${time}`,
            formatRubles(entryFee(tournament)),
            formatField(tournament),
            counts.rps_pool > 0 && formatRps(counts.rps_pool),
          ]}
        />
      </p>
      {canEnterHere ? entry(tournament, details) : details}
    </Poster>
  )
}
