/*
 * Draws one club of the catalogue as a card: photos or a coloured cover, rating, owner, address,
 * next tournament and amenities. Everything comes from the club it is given, so the card reads
 * nothing from the backend itself. The optional index only affects how the card stands out: the
 * first place gets an accent and a shimmer, and the first three get a marked rating.
 */
import { ArrowRight, Crown, Images, Trophy, Users } from 'lucide-react'
import { AmenityBadges } from '@/club/AmenityBadges.tsx'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { PublicClub } from '@/club/public-clubs.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { Shimmer } from '@/ui/marks/Shimmer.tsx'
import { Photos } from '@/ui/pictures/Photos.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime, formatNumber, formatRubles } from '@/ui/text/format.ts'
import classes from './ClubCatalogueCard.module.css'
import { ClubCover } from './ClubCover.tsx'
import { useCounted } from './use-counted.ts'

interface ClubCatalogueCardProps {
  club: PublicClub
  /** Its place among the highest rated, from 0; without one they are ordered by something else. */
  index?: number
  /**
   * The parent decides what opening means; the catalogue puts the club's id into the address,
   * which opens the preview.
   */
  onOpen: () => void
}

/**
 * Compared with an index from 0, so places 0, 1 and 2 are marked and 3 is not.
 */
const PODIUM = 3

/** A club as somebody compares it with others; a press looks into it without leaving the list. */
export function ClubCatalogueCard({ club, index, onOpen }: ClubCatalogueCardProps) {
  const { t } = useTranslation()
  const count = useCounted()
  // The photos at hand may be fewer than photoCount, so the count is passed on and shown
  // separately instead of being taken from the array's length.
  const { next, photos, photoCount } = club
  // A missing index is not 0, so no card is accented while the list is ordered by members or
  // tournaments.
  const isBest = index === 0
  // React writes a false data attribute out as the text "false", which a selector for the bare
  // attribute would still match. Turning false into undefined leaves data-high out altogether.
  return (
    <Card
      title={club.name}
      caption={
        <>
          {club.description && <span className={classes.line}>{club.description}</span>}
          <div className={classes.fact}>
            <Crown size={15} aria-label="Владелец" /> {club.owner?.name ?? t('common.unknown')}
          </div>
        </>
      }
      leading={<ClubMark club={club} />}
      actions={
        <div className={classes.rating} data-high={(index !== undefined && index < PODIUM) || undefined}>
          <b>{formatNumber(club.total_rating)}</b>
          <small>RPS</small>
        </div>
      }
      cover={
        photos.length ? <Photos pictures={photos} total={photoCount} isBand /> : <ClubCover club={club} />
      }
      tone={isBest ? 'accent' : undefined}
      to={`/club/${club.id}`}
      onOpen={onOpen}
      footer={
        <>
          <span className={classes.fact}>
            <Users size={16} aria-hidden /> {count(club.members, 'clubs.playersCount')}
          </span>
          <span className={classes.fact}>
            <Trophy size={16} aria-hidden /> {formatNumber(club.active)} {t('clubs.tournShort')}
          </span>
          {photos.length > 0 && (
            <span className={classes.fact}>
              <Images size={16} aria-label="Фото" /> {photoCount}
            </span>
          )}
          <span className={classes.way}>
            Перейти в клуб <ArrowRight size={16} aria-hidden />
          </span>
        </>
      }
    >
      {club.address && <ClubAddress address={club.address} />}
      {next && (
        <div className={classes.next}>
          <div>
            <b className={classes.line}>{next.name}</b>
            <small>
              {formatDateTime(next.start_time)}
              {entryFee(next) > 0 && ` • ${formatRubles(entryFee(next))}`}
            </small>
          </div>
          <TournamentStatusBadge status="scheduled">Скоро</TournamentStatusBadge>
        </div>
      )}
      <AmenityBadges amenities={club.amenities} />
      {isBest && <Shimmer />}
    </Card>
  )
}
