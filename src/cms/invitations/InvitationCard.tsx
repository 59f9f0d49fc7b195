/*
 * Draws a tournament invitation as a card in one of three shapes: a page, a square or a story. All
 * take the same fields, but the shape decides the heading level, where the tournament mark stands
 * and how the structure is shown. The page and the square share `Structure`, which leaves out
 * empty facts, while the story uses shorter text lines. Only the logo needs a query; the other
 * contents come from the invitation and the platform name.
 */
import type { ReactNode } from 'react'
import { resolveImageUrl } from '@/core/files/images.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import classes from './InvitationCard.module.css'
import { contactOf, type InvitationFields, plainTitle } from './invitation.ts'
import { useInvitingClub } from './queries.ts'

interface InvitationCardProps {
  invitation: InvitationFields
  /** A page of its own, or the preview of what social networks show: a large square or a phone's whole screen. */
  shape: 'page' | 'square' | 'story'
  /**
   * Set on the article itself, not on the frame around it, so whoever looks it up gets the card
   * without its surroundings.
   */
  id?: string
}

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className={classes.fact}>
    <small>{label}</small>
    {children}
  </div>
)

/**
 * The time is split at the space before an opening bracket, and the lookahead keeps the bracket:
 * "20:00 (Владивосток)" gives "20:00" and "(Владивосток)". A plain "20:00" leaves `city`
 * undefined, and its line is left out.
 */
export function InvitationCard({ invitation, shape, id }: InvitationCardProps) {
  const { data: club } = useInvitingClub(invitation.club)
  // Without a host the card carries the platform's own logo and name. With one, the logo depends
  // on the club's data, so until that arrives `resolveImageUrl` is given undefined.
  const logo = invitation.host ? resolveImageUrl(club?.logo_url) : BRAND_LOGO
  const isStory = shape === 'story'
  // Only the page shape uses the top heading; the previews take a lower one, as they stand inside
  // another page.
  const Title = shape === 'page' ? 'h1' : 'h4'
  // 20:00 (Владивосток)
  const [time, city] = invitation.time.split(/ (?=\()/)
  // Made once and placed by shape: in the header for page and square, below the title for the
  // story. The two conditions exclude each other, so it appears exactly once.
  const kind = <span className={classes.kind}>Tournament</span>
  return (
    <div className={classes.frame} data-shape={shape}>
      <article className={classes.card} id={id}>
        <header>
          <span className={classes.logo}>
            <StorageImage src={logo} alt="" crossOrigin="anonymous" loading="eager" />
          </span>
          <div className={classes.brand}>
            <strong>{invitation.host || `${platformName()} POKER`}</strong>
            <span>Спортивный покер</span>
          </div>
          {!isStory && kind}
        </header>
        <Title>{plainTitle(invitation)}</Title>
        {isStory && kind}
        <p>{invitation.description}</p>
        <div className={classes.pair}>
          <Fact label="Date & Time">
            {invitation.date}
            <strong>{time}</strong>
            {city && <em>{city}</em>}
          </Fact>
          <Fact label="Location">{invitation.location}</Fact>
        </div>
        <hr />
        <div className={classes.pair}>
          <Fact label="Buy-in">
            <strong>{invitation.buyIn}</strong>
          </Fact>
          <Fact label="Prize Pool">
            <strong>{invitation.prizePool}</strong>
          </Fact>
        </div>
        <div className={classes.three}>
          <Fact label="Players">{invitation.maxPlayers}</Fact>
          <Fact label={isStory ? 'Stack' : 'Starting Stack'}>{invitation.startingChips}</Fact>
          <Fact label="Format">{invitation.format}</Fact>
        </div>
        {isStory ? (
          <StoryStructure invitation={invitation} />
        ) : (
          <Structure invitation={invitation} hasLevels={shape === 'square'} />
        )}
        <footer>
          <Fact label="Registration">
            <strong>{contactOf(invitation)}</strong>
          </Fact>
        </footer>
      </article>
    </div>
  )
}

/** The card's address carries no levels: there an offer stands alone, elsewhere only together with its level. */
function Structure({ invitation, hasLevels }: { invitation: InvitationFields; hasLevels: boolean }) {
  // An empty `value` is the sign to drop the fact. With levels on, a rebuy of "1000" without a
  // level becomes empty and disappears; with levels off, the same rebuy stays, and its note is
  // false, which renders nothing.
  const offer = (label: string, info: string, level: string) => ({
    label,
    value: hasLevels && !level ? '' : info,
    note: hasLevels && level,
  })
  // Each inner array is one line of the card. Empty facts go first and then the lines left without
  // any, so a missing rebuy lets the addon stand alone in its line. Late registration is itself a
  // level, so it shows only where levels do. The first label left serves as the line's key, so
  // labels must stay unique across lines.
  const rows = [
    [
      { label: 'Level Duration', value: invitation.timerDuration, note: '' },
      { label: 'Break', value: invitation.breakInfo, note: '' },
    ],
    [
      offer('Rebuy', invitation.rebuyInfo, invitation.rebuyEndLevel),
      offer('Addon', invitation.addonInfo, invitation.addonLevel),
    ],
    [{ label: 'Late Registration', value: hasLevels ? invitation.lateRegEndLevel : '', note: '' }],
  ]
    .map((row) => row.filter(({ value }) => value))
    .filter((row) => row.length)
  // Without this, an invitation with no structure would still show the rule and the section title
  // above nothing.
  if (!rows.length) return null
  return (
    <>
      <hr />
      <div className={classes.section}>Tournament Structure</div>
      {rows.map((row) => (
        <div key={row[0]?.label} className={classes.pair}>
          {row.map(({ label, value, note }) => (
            <Fact key={label} label={label}>
              {value}
              {note && <em>{note}</em>}
            </Fact>
          ))}
        </div>
      ))}
    </>
  )
}

function StoryStructure({ invitation }: { invitation: InvitationFields }) {
  const { timerDuration, rebuyInfo, rebuyEndLevel, addonInfo, addonLevel } = invitation
  // Rebuy and addon need both their text and their level here. With a duration of "20 min" and a
  // rebuy lacking its level, only "Levels: 20 min" is left. The differing prefixes keep the lines
  // distinct, which matters because each line is its own key.
  const lines = [
    timerDuration && `Levels: ${timerDuration}`,
    rebuyInfo && rebuyEndLevel && `Rebuy: ${rebuyInfo} ${rebuyEndLevel}`,
    addonInfo && addonLevel && `Addon: ${addonInfo} ${addonLevel}`,
  ].filter(Boolean)
  // Leaves out the rule and the title together with the lines.
  if (!lines.length) return null
  return (
    <>
      <hr />
      <div className={classes.section}>Tournament Info</div>
      {lines.map((line) => (
        <div key={line}>{line}</div>
      ))}
    </>
  )
}
