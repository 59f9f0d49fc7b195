/*
 * Shows a club in detail within the preview panel: photos, figures, amenities, description, next
 * tournament, owner, members and video. It starts from the club that the catalogue has already
 * read and asks for the club's content by its id. Photos and description have a value from the
 * catalogue to fall back on, while the video comes only from the content. Sections without
 * anything to show are mostly left out, but the owner's always stands.
 */
import { Anchor, Badge } from '@mantine/core'
import { Crown, ExternalLink, Trophy, Users, Video } from 'lucide-react'
import { AmenityBadges } from '@/club/AmenityBadges.tsx'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { ClubMark } from '@/club/ClubMark.tsx'
import { useClubContent } from '@/club/content.ts'
import { galleryOf } from '@/club/gallery.ts'
import type { PublicClub } from '@/club/public-clubs.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RATINGS } from '@/player/ratings.ts'
import { entryFee } from '@/tournament/record/fields.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { TOURNAMENT_PARAMETER } from '@/tournament/schedule/details/tournament-address.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime, formatNumber, formatRubles } from '@/ui/text/format.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'
import { ClubCover } from './ClubCover.tsx'
import { ClubMembers } from './ClubMembers.tsx'
import classes from './ClubPreview.module.css'
import { ClubSlides } from './ClubSlides.tsx'

/** What the catalogue knows of a club stands there at once; its other photos, its words and members follow. */
export function ClubPreview({ club }: { club: PublicClub }) {
  // The two getters are used before the content has arrived as well, so what they find can change
  // from one render to the next.
  const { query, getByType, getByKey } = useClubContent(club.id)
  const { photos: all, video } = galleryOf(getByType)
  // Decided by whether data is there, not by how many photos it has. Until then, and also if the
  // read fails, the catalogue's photos stay.
  const photos = query.data ? all : club.photos
  // A description of blanks alone is trimmed to an empty string, and || passes over that to the
  // catalogue's text, where ?? would keep it and hide the section.
  const about = getByKey('contact', 'description')?.content_value?.trim() || club.description
  // Both can be missing, with different results: without a next tournament its section is left
  // out, while a missing owner still gets a row that says "Неизвестно". That row therefore has a
  // fixed key instead of an id.
  const { next, owner } = club
  // While the content is pending, the total is the catalogue's count: with 3 photos at hand out of
  // 12, there are 12 slides, 9 of them with a loader. Once the query has settled, the total is the
  // number of photos really held, so after a failed read those 9 go away instead of loading for
  // ever.
  return (
    <>
      {club.photoCount ? (
        <ClubSlides photos={photos} total={query.isPending ? club.photoCount : photos.length} />
      ) : (
        <div className={classes.band}>
          <ClubCover club={club} />
        </div>
      )}
      <div className={classes.about}>
        <header className={classes.head}>
          <ClubMark club={club} />
          <div>
            <h2>{club.name}</h2>
            <p>
              <b>{formatRps(club.total_rating)}</b>
              <span>
                <Users size={16} aria-label="Участники" /> {formatNumber(club.members)}
              </span>
              <span>
                <Trophy size={16} aria-label="Турниры" /> {formatNumber(club.active)}
              </span>
            </p>
          </div>
        </header>
        {club.address && <ClubAddress address={club.address} />}
        {club.amenities.length > 0 && (
          <section>
            <SectionHeading level={3} title="Удобства" />
            <AmenityBadges amenities={club.amenities} />
          </section>
        )}
        {about && (
          <section>
            <SectionHeading level={3} title="О клубе" />
            <p translate="yes" className={classes.text}>
              <TypedText>{about}</TypedText>
            </p>
          </section>
        )}
        {next && (
          <section>
            <SectionHeading level={3} title="Ближайший турнир" />
            <RowList rows={[next]}>
              {({ id, name, start_time }) => (
                <Row
                  key={id}
                  to={`/tournaments?${TOURNAMENT_PARAMETER}=${id}`}
                  title={name}
                  caption={formatDateTime(start_time)}
                  figure={
                    entryFee(next) > 0 && (
                      <Badge size="lg" variant="default">
                        {formatRubles(entryFee(next))}
                      </Badge>
                    )
                  }
                />
              )}
            </RowList>
          </section>
        )}
        <section>
          <SectionHeading level={3} title="Владелец" />
          <RowList rows={[owner]}>
            {(owner) => (
              <Row
                key="owner"
                leading={<PlayerAvatar player={owner} />}
                title={
                  <>
                    {owner?.name ?? 'Неизвестно'} <Crown size={16} aria-hidden />
                  </>
                }
                figure={owner && `${formatNumber(owner.elo_rating)} ${RATINGS.earned.unit}`}
              />
            )}
          </RowList>
        </section>
        {club.members > 0 && <ClubMembers clubId={club.id} count={club.members} />}
        {video && (
          <Anchor href={video} target="_blank" rel="noopener noreferrer">
            <Video size={18} aria-hidden /> Смотреть видео клуба <ExternalLink size={16} aria-hidden />
          </Anchor>
        )}
      </div>
    </>
  )
}
