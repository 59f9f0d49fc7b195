/*
 * Stores the address of the club's logo on the club record as soon as a picture is chosen or
 * removed. Choosing, removing and undoing a removal share one store function and one set of
 * messages, and differ only in the address they pass.
 */
import { updateClub } from '@/club/update-club.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { MEGABYTE } from '@/core/files/file-rules.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useWrite } from '@/core/writing/use-write.ts'

/** Large enough for the icon of an installed app. */
export const LOGO_SIZE = 512

const LOGOS = {
  kinds: { 'image/png': 'png', 'image/svg+xml': 'svg', 'image/jpeg': 'jpg', 'image/webp': 'webp' },
  largest: 2 * MEGABYTE,
  wrongKind: 'Допустимы форматы: PNG, SVG, JPEG, WebP',
  tooLarge: 'Максимальный размер файла: 2MB',
}

/**
 * Each club has a folder of its own, named by its id, and the file rules travel with the place.
 */
export const logoPlace = (clubId: string) => ({
  bucket: 'club-pwa-icons' as const,
  folder: clubId,
  prefix: 'logo',
  rules: LOGOS,
  square: LOGO_SIZE,
})

/** The club's logo; a chosen one is stored, and shown everywhere, at once. */
export function ClubLogoField({ club }: { club: Pick<Tables<'clans'>, 'id' | 'logo_url'> }) {
  // Null clears the logo.
  const store = (address: string | null) => updateClub(club.id, { logo_url: address })
  const messages = {
    reloads: [USER_CLUB_KEY],
    done: 'Логотип обновлён!',
    failed: 'Не удалось сохранить логотип',
    line: `logo of ${club.id}`,
  }
  const [save] = useWrite(store, messages)
  const offerBack = useOfferBack(store, messages)
  // The former address is taken from the club as drawn now, before the removal, so the undo still
  // has it to put back. Spreading the shared messages first lets the texts below replace them.
  const [remove] = useWrite(() => store(null), {
    ...messages,
    isUndoable: true,
    done: ['Логотип удалён', '', offerBack(club.logo_url)],
    failed: 'Ошибка удаления',
  })
  return (
    <PictureField
      label="Логотип клуба"
      hint="Отображается в хедере Mini App и на странице «О клубе». Рекомендуемый размер: 200×200px."
      ratio="1"
      place={logoPlace(club.id)}
      value={club.logo_url ?? ''}
      onChange={(address) => (address ? save(address) : remove())}
    />
  )
}
