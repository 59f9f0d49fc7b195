import { AccountMenu } from './AccountMenu.tsx'
import { ClanInvitationsBell } from './family/ClanInvitationsBell.tsx'

/** What a header holds for who is signed in. */
export default function OwnTools() {
  return (
    <>
      <ClanInvitationsBell />
      <AccountMenu />
    </>
  )
}
