/*
 * Holds the dialogs that lie over a profile, each opened by its own value in the address and
 * closed by clearing it. The result card is built from the profile already loaded, so nothing is
 * fetched for it here.
 */
import { useInAddress } from '@/core/site/in-address.ts'
import type { Player } from '@/player/own-player.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { useProfileChanges } from './actions.ts'
import { AvatarSelector } from './avatar/AvatarSelector.tsx'
import { LobbyInAddress } from './lobby/LobbyInAddress.tsx'
import { toResultCard } from './result-card/card.ts'
import { ResultCardDialog } from './result-card/ResultCardDialog.tsx'
import type { Profile } from './use-profile.ts'

/** What the address opens over a profile: the choice of a picture, a tournament's lobby, a result to show off. */
export default function OpenedOverProfile({ player, profile }: { player: Player; profile: Profile }) {
  const result = useInAddress('result')
  const avatar = useInAddress('avatar')
  const { saveAvatar } = useProfileChanges(player.id)
  // The card is looked up by this value, while `result.value` decides whether the dialog is open,
  // so the contents don't hang on the address alone as it closes.
  const shownResult = useLast(result.value)
  // An id that isn't among the profile's results finds nothing, and the dialog then stays closed.
  const told = profile.results.find(({ id }) => id === shownResult)
  return (
    <>
      <LobbyInAddress playerId={player.id} />
      <EditorDialog
        opened={avatar.value !== null}
        onClose={avatar.close}
        title="Выберите аватар"
        text="Выберите аватар, который будет отображаться в вашем профиле и рейтинге"
      >
        <AvatarSelector playerId={player.id} onSelect={saveAvatar} onClose={avatar.close} />
      </EditorDialog>
      <ResultCardDialog
        card={told && { ...toResultCard(profile.player, told), globalRank: profile.place }}
        opened={Boolean(result.value && told)}
        onClose={result.close}
      />
    </>
  )
}
