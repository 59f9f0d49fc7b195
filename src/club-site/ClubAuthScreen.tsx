import { Anchor, Button, Divider } from '@mantine/core'
import { Smartphone } from 'lucide-react'
import { lazy, Suspense, useCallback, useState } from 'react'
import { Link } from 'react-router'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { TelegramRoad } from '@/core/sign-in/vouched/TelegramRoad.tsx'
import { useSocialAuth } from '@/core/sign-in/vouched/use-social-auth.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './ClubAuthScreen.module.css'

const EmailRoad = lazy(() => import('./EmailRoad.tsx'))
const NextAtClub = lazy(() => import('./NextAtClub.tsx'))

/** The sign-in of a club's site, in the club's look. Afterwards the visitor is on the page that he has opened. */
export function ClubAuthScreen({ club }: { club: ClubRecord }) {
  const { isClubSite } = useSite()
  const { loading, authenticateWithTelegram } = useSocialAuth(club.id)
  /** Undefined until the form was first opened, and only then fetched. */
  const [hasEmail, setHasEmail] = useState<boolean>()
  const byPhone = useSignInAddress('phone')
  const openEmail = useCallback(() => setHasEmail((before) => before ?? true), [])
  return (
    <main className={classes.page}>
      <header className={classes.club}>
        <ClubMark club={club} size={72} />
        <SectionHeading level={1} title={club.name} caption={`${platformName()} · Вход в клуб`} />
      </header>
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
            variant="subtle"
            color="gray"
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
      <Suspense>
        <NextAtClub club={club} />
      </Suspense>
      {!isClubSite && (
        <Anchor component={Link} to="/" ta="center">
          На главную
        </Anchor>
      )}
      <p className={classes.maker}>Powered by {platformName()}</p>
    </main>
  )
}
