/*
 * Puts the language switch next to one button that depends on the session: signing out for those
 * who are in, signing in for guests. The caller can hold back the sign-in button, and a site
 * without an `/auth` screen has none.
 */
import { ActionIcon, Button } from '@mantine/core'
import { LogOut } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { LanguageToggle } from '@/core/shell/LanguageToggle.tsx'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { useSite } from '@/core/site/site.ts'
import classes from './SiteTools.module.css'

/** Language, and the way in or out, for pages without the sidebar. The phone's bar may offer the way in already. */
export function SiteTools({ hidesSignIn }: { hidesSignIn?: boolean }) {
  const { t } = useTranslation()
  const { hasScreen } = useSite()
  const signIn = useSignInAddress()
  // Until the session is known, a visitor counts as not authenticated, so `loading` keeps the
  // sign-in button from flashing up before someone who turns out to be signed in.
  const { isAuthenticated, loading, signOut } = useAuth()
  return (
    <div className={classes.tools}>
      <LanguageToggle />
      {isAuthenticated && (
        <ActionIcon aria-label={t('nav.signOut')} title={t('nav.signOut')} onClick={signOut}>
          <LogOut size={20} />
        </ActionIcon>
      )}
      {!isAuthenticated && !loading && !hidesSignIn && hasScreen('/auth') && (
        <Button component={Link} to={signIn} variant="default">
          {t('nav.signIn')}
        </Button>
      )}
    </div>
  )
}
