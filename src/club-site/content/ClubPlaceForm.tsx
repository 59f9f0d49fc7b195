/*
 * Edits the city and coordinates on the club record itself, not among its content entries. Both
 * coordinates are typed as one text, which is formatted from the record, checked while editing and
 * read back into two numbers on saving.
 */
import { TextInput } from '@mantine/core'
import { formatPlace, readPlace } from '@/club/place.ts'
import { updateClub } from '@/club/update-club.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

/** Where the map of clubs shows this one. Without coordinates it stands in the list beside it. */
export function ClubPlaceForm({ club }: { club: Tables<'clans'> }) {
  // Reading the text has to tell undefined from null. Undefined means it cannot be read and is
  // refused with a message; null passes and clears both coordinates.
  const form = useSubmitForm({
    stored: { city: club.city ?? '', place: formatPlace(club) },
    validate: {
      place: (text) => (readPlace(text) === undefined ? 'Два числа через запятую: 55.7558, 37.6173' : null),
    },
    // An untouched field is undefined here and is left out of the update. Comparing with
    // undefined, not by truth, lets an emptied city through, and it is stored as null.
    submit: ({ city, place }) =>
      updateClub(club.id, {
        ...(city !== undefined && { city: city.trim() || null }),
        ...(place !== undefined && (readPlace(place) ?? { latitude: null, longitude: null })),
      }),
    reloads: [USER_CLUB_KEY],
    done: 'Сохранено!',
    failed: 'Не удалось сохранить место',
  })
  return (
    <Card level={2} title="Место на карте" caption="По нему игроки находят клуб на карте портала">
      <SubmitForm form={form} action="Сохранить место" isBlocked={!form.isChanged}>
        <FieldRow least="12rem">
          <TextInput label="Город" placeholder="Москва" {...form.field('city', 100)} />
          <TextInput
            label="Координаты"
            description="Скопируйте их в любой карте"
            inputWrapperOrder={['label', 'input', 'description', 'error']}
            placeholder="55.7558, 37.6173"
            {...form.field('place')}
          />
        </FieldRow>
      </SubmitForm>
    </Card>
  )
}
