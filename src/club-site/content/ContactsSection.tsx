/*
 * Stacks two independent forms: contacts, saved as content entries, and the place on the map,
 * saved on the club record.
 */
import { Stack } from '@mantine/core'
import { ClubContactsEditor } from './ClubContactsEditor.tsx'
import { ClubPlaceForm } from './ClubPlaceForm.tsx'
import type { ContentSectionProps } from './sections.ts'

export default function ContactsSection({ club, store }: ContentSectionProps) {
  return (
    <Stack gap="md">
      <ClubContactsEditor clubId={club.id} getByType={store.getByType} />
      <ClubPlaceForm club={club} />
    </Stack>
  )
}
