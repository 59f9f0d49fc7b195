/*
 * Draws the sign-in page of one club: its photo, name and address, then the ways in by Telegram,
 * phone and email. Telegram sign-in is handled here through `useSocialAuth`, the phone button
 * leads to another address, and the email form unfolds in place. `hasEmail` ties these together:
 * both the button and Telegram's `onMissing` can open the form. Parts that not every visitor needs
 * are fetched lazily, each inside its own Suspense, so that a slow one doesn't blank the whole
 * page.
 */
import { Anchor, Button, Divider } from '@mantine/core'
import { Smartphone } from 'lucide-react'
import { Suspense, useCallback, useState } from 'react'
import { Link } from 'react-router'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { TelegramRoad } from '@/core/sign-in/vouched/TelegramRoad.tsx'
import { useSocialAuth } from '@/core/sign-in/vouched/use-social-auth.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { ownColour } from '@/ui/theme/colour.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './ClubAuthScreen.module.css'

const EmailRoad = lazyPart(() => import('./EmailRoad.tsx'))
const NextAtClub = lazyPart(() => import('./NextAtClub.tsx'))
/**
 * The module exports the component by name, while a lazy part needs it as `default`, so it is
 * wrapped here.
 */
const TournamentInAddress = lazyPart(async () => {
  const { TournamentInAddress } = await import('@/tournament/schedule/details/TournamentInAddress.tsx')
  return { default: TournamentInAddress }
})

/** A club's door: what waits behind it, and the ways in. Afterwards the visitor is on the page that he has opened. */
export function ClubAuthScreen({ club }: { club: ClubRecord }) {
  const { isClubSite } = useSite()
  const { loading, authenticateWithTelegram } = useSocialAuth(club.id)
  /** Undefined until the form was first opened, and only then fetched. */
  const [hasEmail, setHasEmail] = useState<boolean>()
  const byPhone = useSignInAddress('phone')
  // Opens the form only if it was never touched: undefined becomes true, but false stays false, so
  // a form that the visitor has folded away doesn't spring open again. The updater reads the
  // latest state, which lets the callback keep one identity with no dependencies.
  const openEmail = useCallback(() => setHasEmail((before) => before ?? true), [])
  // Decides where the club's next games stand: beside the name on a wide screen, below the ways in
  // on a narrow one. The two conditions exclude each other, so the part is mounted once.
  const isWide = useScreen('desktop')
  // A hidden club shows only the tournament that the link names.
  const next = club.is_public && (
    <Suspense>
      <NextAtClub clubId={club.id} />
    </Suspense>
  )
  // The email form has three states. Undefined renders nothing and fetches nothing; the first
  // click gives true and mounts it; a further click gives false, which keeps it mounted with
  // `isOpen` off, so the component isn't thrown away by folding.
  return (
    <main className={classes.page} style={ownColour(club.primary_color)}>
      <div className={classes.club}>
        <StorageImage
          className={classes.photo}
          src={safeLink(club.door?.photo, location.href)}
          alt=""
          loading="eager"
        />
        <div className={classes.about}>
          <header className={classes.name}>
            <ClubMark club={club} size={72} />
            <div>
              <SectionHeading level={1} title={club.name} caption={`${platformName()} · Вход в клуб`} />
              {club.door?.address && <ClubAddress address={club.door.address} />}
            </div>
          </header>
          {isWide && next}
        </div>
      </div>
      <div className={classes.roads}>
        <TelegramRoad
          clubId={club.id}
          onAuth={authenticateWithTelegram}
          loading={loading}
          onMissing={openEmail}
        />
        <Button component={Link} to={byPhone} variant="default" leftSection={<Smartphone size={18} />}>
          Войти по номеру телефона
        </Button>
        <Divider
          // The line contains a button, which a separator must not.
          role="presentation"
          attributes={{ root: { 'aria-orientation': undefined } }}
          label={
            <Button
              variant="default"
              aria-expanded={Boolean(hasEmail)}
              onClick={() => setHasEmail(!hasEmail)}
            >
              {hasEmail ? 'Скрыть' : 'Войти через Email'}
            </Button>
          }
        />
        {hasEmail !== undefined && (
          <Suspense fallback={<WaitingState />}>
            <EmailRoad isOpen={hasEmail} />
          </Suspense>
        )}
        {!isClubSite && (
          <Anchor component={Link} to="/" ta="center">
            На главную
          </Anchor>
        )}
        {!isWide && next}
        <p className={classes.maker}>Powered by {platformName()}</p>
      </div>
      <Suspense>
        <TournamentInAddress hidesClub />
      </Suspense>
    </main>
  )
}
