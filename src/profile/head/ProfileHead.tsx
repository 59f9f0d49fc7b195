/*
 * Lays out the top of a profile: the portrait with a camera button, the editable name, and two
 * slots that the page fills. The slots let pages put different share buttons and figures into the
 * same frame. Choosing an avatar is left to the page through `onChooseAvatar`.
 */
import { ActionIcon } from '@mantine/core'
import { Camera } from 'lucide-react'
import type { ReactNode } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { PlayerPortrait } from '@/player/ranks/PlayerPortrait.tsx'
import type { Profile } from '../use-profile.ts'
import { NameEditor } from './NameEditor.tsx'
import classes from './ProfileHead.module.css'

interface ProfileHeadProps {
  profile: Profile
  onChooseAvatar: () => void
  /** Beside the name. */
  share: ReactNode
  /** Below it: the player's figures and his way to the next rank. */
  children: ReactNode
}

/** Who the player is, in the colours of his rank. */
export function ProfileHead({ profile, onChooseAvatar, share, children }: ProfileHeadProps) {
  const { user } = useAuth()
  // Comes from the session and not from `profile`, so the line under the name belongs to whoever
  // is signed in. Without a user or a Telegram name the line is left out.
  const telegramName = user?.user_metadata.telegram_username
  return (
    <header className={classes.head} data-colour={profile.rank.color}>
      <div className={classes.portrait}>
        <PlayerPortrait player={profile.player} rank={profile.rank} />
        <ActionIcon
          className={classes.camera}
          variant="filled"
          radius="xl"
          size={32}
          aria-label="Выбрать аватар"
          onClick={onChooseAvatar}
        >
          <Camera size={16} />
        </ActionIcon>
      </div>
      <div className={classes.name}>
        <div>
          <NameEditor player={profile.player} />
          {telegramName && <small>@{telegramName}</small>}
        </div>
        {share}
      </div>
      {children}
    </header>
  )
}
