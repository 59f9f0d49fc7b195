/*
 * Turns the clubs into a row of slides, each a poster with the club's photo, marks, next
 * tournament and amenities. `useHomeClubs` supplies both the query, which decides between waiting,
 * empty and ready, and the summaries that are drawn. Without clubs a welcome poster takes the
 * place of the slides. `UPCOMING` is exported so that the wide front page can ask for the same
 * number per club in its schedule.
 */
import { Badge, Button } from '@mantine/core'
import { ChevronRight, Images, MapPin, Trophy, Users } from 'lucide-react'
import { Link } from 'react-router'
import { AMENITY_BADGES } from '@/club/amenities.ts'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { portalName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { resolveTournamentBackground } from '@/tournament/record/backgrounds.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Poster } from '@/ui/pictures/Poster.tsx'
import { Slides } from '@/ui/scrolling/Slides.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { counted, formatDateTime, formatRubles, PARTICIPANTS, TOURNAMENTS } from '@/ui/text/format.ts'
import classes from './ClubCarousel.module.css'
import { type HomeClub, useHomeClubs } from './use-home-clubs.ts'

/**
 * The cut comes after the clubs have been ordered, so the order decides which ones get a slide.
 */
const SHOWN = 5
const SECONDS = 5
/** So many of a club's tournaments are counted and listed where there is room. */
export const UPCOMING = 3

/** The city's clubs as they look, those first where play is on. */
export function ClubCarousel() {
  // The render function below ignores its argument and draws `clubs`, because the summaries come
  // beside the query and not as its data.
  const { query, clubs } = useHomeClubs(UPCOMING)
  return (
    <QueryState query={query} waiting={<WaitingRows count={4} />} empty={<Welcome />}>
      {() => (
        <div className={classes.carousel}>
          <Slides label="Клубы" items={clubs.slice(0, SHOWN)} pace={SECONDS}>
            {(club) => <ClubSlide club={club} />}
          </Slides>
        </div>
      )}
    </QueryState>
  )
}

/**
 * Play that is on outranks what is planned: with `live` 2 and three upcoming, the mark reads "2
 * LIVE" and the count of tournaments is left out. With `live` 0 it counts `upcoming`, a list
 * already cut to `UPCOMING`, so a club with ten planned still shows 3.
 */
function ClubSlide({ club }: { club: HomeClub }) {
  const { name, address, live, upcoming, photos, photoCount, members, amenities } = club
  // Undefined for a club with nothing planned; the count and the line with name, start and fee
  // then both drop out.
  const [next] = upcoming
  // A club without photos gives no picture, only its colour. The number of photos is shown from
  // two on, since a single one is already in sight as the poster.
  return (
    <Poster
      picture={photos[0]?.url}
      colour={club.primary_color}
      top={
        <>
          <span className={classes.marks}>
            {live > 0 ? (
              <TournamentStatusBadge status="running" size="lg">{`${live} LIVE`}</TournamentStatusBadge>
            ) : (
              next && (
                <Badge size="lg" variant="default" leftSection={<Trophy size={14} aria-hidden />}>
                  {counted(upcoming.length, TOURNAMENTS)}
                </Badge>
              )
            )}
            {photoCount > 1 && (
              <Badge size="lg" variant="default" leftSection={<Images size={14} aria-hidden />}>
                {photoCount} фото
              </Badge>
            )}
          </span>
          <span className={classes.fact}>
            <Users size={16} aria-hidden /> {counted(members, PARTICIPANTS)}
          </span>
        </>
      }
    >
      <div className={classes.club}>
        <ClubLogo club={club} size={64} />
        <div>
          <h2>
            <PressArea to={`/club/${club.id}`}>{name}</PressArea>
          </h2>
          {address && (
            <p className={classes.fact}>
              <MapPin size={16} aria-hidden /> <span>{address}</span>
            </p>
          )}
        </div>
      </div>
      {next && (
        <p className={classes.next}>
          <b>{next.name}</b> {formatDateTime(next.start_time)} · {formatRubles(entryFee(next))}
        </p>
      )}
      <div className={classes.foot}>
        <ul className={classes.amenities}>
          {amenities.map((key) => {
            // The keys come with the club's data, so one may have no badge here; it is skipped, as
            // taking `icon` from undefined would throw.
            const amenity = AMENITY_BADGES[key]
            if (!amenity) return null
            // Renamed with a capital, because JSX reads a lowercase tag as an HTML element and not
            // as a component.
            const { icon: Icon, label } = amenity
            return (
              <li key={key}>
                <Icon size={14} aria-hidden /> {label}
              </li>
            )
          })}
        </ul>
        <b className={classes.fact}>
          Перейти в клуб <ChevronRight size={18} aria-hidden />
        </b>
      </div>
    </Poster>
  )
}

/** What stands there while the portal has no clubs. */
function Welcome() {
  // The button is left out on a site that doesn't have the catalogue page, so that it never leads
  // nowhere.
  const { hasScreen } = useSite()
  return (
    <Poster picture={resolveTournamentBackground('default')}>
      <h2>{portalName()}</h2>
      <p className={classes.next}>
        Агрегатор покерных клубов Москвы — расписание турниров, рейтинги игроков и результаты в реальном
        времени
      </p>
      {hasScreen('/clans') && (
        <Button component={Link} to="/clans" rightSection={<ChevronRight size={18} />}>
          Каталог клубов
        </Button>
      )}
    </Poster>
  )
}
