/*
 * Turns the head of a tournament list into slides, each with a picture, the time left until the
 * start, a line of facts and the entry button. Pressing the name opens the tournament through the
 * callback, while the button handles entry by itself.
 */
import { useNow } from '@/core/device/use-now.ts'
import { formatRubles } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { PressArea } from '@/ui/PressArea.tsx'
import { Slides } from '@/ui/Slides.tsx'
import { entryFee } from '../record/fields.ts'
import { isLive } from '../record/statuses.ts'
import { resolveTournamentBackground } from '../structures/backgrounds.ts'
import { EntryButton } from './EntryButton.tsx'
import { formatField, startFacts } from './facts.ts'
import type { ListedTournament } from './queries.ts'
import classes from './TournamentSlides.module.css'

/**
 * Taken from the front of the list as it comes. Nothing here sorts, so the caller must put the
 * nearest first.
 */
const SHOWN = 3
const PACE_S = 5

interface TournamentSlidesProps {
  tournaments: readonly ListedTournament[]
  onOpen: (tournament: ListedTournament) => void
  hidesClub?: boolean
}

/** The next three tournaments, one after the other, each with its way in. */
export const TournamentSlides = ({ tournaments, onOpen, hidesClub }: TournamentSlidesProps) => (
  <Slides label="Ближайшие турниры" items={tournaments.slice(0, SHOWN)} pace={PACE_S}>
    {(tournament) => (
      <TournamentSlide tournament={tournament} hidesClub={hidesClub} onClick={() => onOpen(tournament)} />
    )}
  </Slides>
)

interface TournamentSlideProps {
  tournament: ListedTournament
  hidesClub?: boolean
  onClick: () => void
}

function TournamentSlide({ tournament, hidesClub, onClick }: TournamentSlideProps) {
  // Feeds the countdown, which is worked out anew whenever this value changes.
  const now = useNow()
  const { name, club, status, background_image_url: background, tournament_format: format } = tournament
  const [day, time, countdown] = startFacts(tournament, now)
  // Tries the tournament's own picture, then one for its format, then the default. Each step is
  // taken only when the one before gives null or undefined; if all do, the slide has no picture.
  const picture =
    resolveTournamentBackground(background) ??
    resolveTournamentBackground(format) ??
    resolveTournamentBackground('default')
  // A live tournament shows its mark in place of the countdown, and an empty countdown gives way
  // to «Скоро». The picture's `alt` is empty since it only decorates.
  return (
    <article className={classes.slide}>
      {picture && <img className={classes.picture} src={picture} alt="" />}
      <p className={classes.when}>
        {isLive(status) ? (
          <>
            <LiveDot /> Идёт сейчас
          </>
        ) : (
          countdown || 'Скоро'
        )}
      </p>
      <h3>
        <PressArea onClick={onClick}>{name}</PressArea>
      </h3>
      <p className={classes.facts}>
        {[
          !hidesClub && club?.name,
          `${day}, ${time}`,
          formatRubles(entryFee(tournament)),
          formatField(tournament),
        ]
          .filter(Boolean)
          .join(' · ')}
      </p>
      <EntryButton tournament={tournament} />
    </article>
  )
}
