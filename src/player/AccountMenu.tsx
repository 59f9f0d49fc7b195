/*
 * Draws the signed-in person's avatar as a button that opens a menu of links and actions. Hooks
 * supply the account, the player, the site and the language, and their answers decide which
 * entries appear; signing out is there in every case. All of them are called before anything is
 * drawn, since React needs hooks in the same order on each render.
 */
import { Avatar, UnstyledButton } from '@mantine/core'
import { Building2, Globe, LogOut, User } from 'lucide-react'
import { use } from 'react'
import { Link } from 'react-router'
import { useStaffClubs } from '@/core/session/own-clubs.ts'
import { accountName } from '@/core/session/player-record.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useLeave } from '@/core/session/use-leave.ts'
import { useSite } from '@/core/site/site.ts'
import { useWaysOut } from '@/core/site/use-ways-out.ts'
import { IsInRussian, useTranslation } from '@/core/texts/texts.ts'
import { useOtherLanguage } from '@/core/texts/use-other-language.ts'
import { Menu } from '@/ui/dialogs/Menu.tsx'
import { firstLetter } from '@/ui/text/first-letter.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './AccountMenu.module.css'
import { useOwnPlayer } from './own-player.ts'
import { PlayerAvatar } from './PlayerAvatar.tsx'

/** Who is signed in, and his ways from every page: to his profile, and out. */
export function AccountMenu() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { data: player } = useOwnPlayer()
  // The profile entry depends on this: a site without that screen gets no link to it.
  const { hasScreen } = useSite()
  const leave = useLeave()
  const runsClub = useStaffClubs().length > 0
  // An address for a plain anchor, not a router `Link`, so the browser itself loads the panel.
  const { panel } = useWaysOut()
  const language = useOtherLanguage()
  const isInRussian = use(IsInRussian)
  // The name stands in one place at a time: beside the avatar on a desktop screen, otherwise as
  // the label at the top of the menu. The button's `aria-label` has it either way.
  const showsName = useScreen('desktop')
  // Falls back from the player's name to the account's, then to the word for the profile, so the
  // button has a text even before the player has been read.
  const name = player?.name ?? (user && accountName(user)) ?? t('nav.profile')
  return (
    <Menu position="bottom-end">
      <Menu.Target>
        <UnstyledButton className={classes.button} aria-label={`${t('nav.profile')}: ${name}`}>
          {player ? (
            <PlayerAvatar player={player} size={34} />
          ) : (
            <Avatar size={34}>{firstLetter(name)}</Avatar>
          )}
          {showsName && <span>{name}</span>}
        </UnstyledButton>
      </Menu.Target>
      <Menu.Dropdown>
        {!showsName && <Menu.Label>{name}</Menu.Label>}
        {hasScreen('/profile') && (
          <Menu.Item component={Link} to="/profile" leftSection={<User size={18} />}>
            {t('nav.profile')}
          </Menu.Item>
        )}
        {runsClub && (
          <Menu.Item component="a" href={panel} leftSection={<Building2 size={18} />}>
            {t('nav.clubAdmin')}
          </Menu.Item>
        )}
        {!isInRussian && (
          <Menu.Item leftSection={<Globe size={18} />} onClick={language.choose}>
            {language.name}
          </Menu.Item>
        )}
        <Menu.Item leftSection={<LogOut size={18} />} onClick={leave}>
          {t('nav.signOut')}
        </Menu.Item>
      </Menu.Dropdown>
    </Menu>
  )
}
