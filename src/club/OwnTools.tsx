import { AccountMenu } from '@/player/AccountMenu.tsx'
import { ClanInvitationsBell } from './ClanInvitationsBell.tsx'

/** What a header holds for who is signed in. */
export function OwnTools() {
  return (
    <>
      <ClanInvitationsBell />
      <AccountMenu />
    </>
  )
}
