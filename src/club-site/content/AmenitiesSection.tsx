/*
 * Shows one switch for each known amenity and stores the answer as the presence of a content
 * entry: on saves the entry, off deletes it. The list reads the club's amenity entries once and
 * tells each row whether its key is among them. A row writes through its own instant form and
 * names the club's content to be reloaded.
 */
import { Stack, Switch } from '@mantine/core'
import { AMENITY_BADGES } from '@/club/amenities.ts'
import { clubContentKey, deleteClubContent, saveClubContent } from '@/club/content.ts'
import { useInstantForm } from '@/core/forms/use-instant-form.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ContentSectionProps } from './sections.ts'

const AMENITIES = Object.entries(AMENITY_BADGES).map(([key, amenity]) => ({ key, ...amenity }))

/** What the club has besides its tables: each switch counts at once. */
export default function ClubAmenitiesEditor({ club, store }: ContentSectionProps) {
  const offered = store.getByType('amenity')
  return (
    <Stack gap="lg">
      <SectionHeading
        title="Удобства клуба"
        caption="Отметьте, что доступно в вашем клубе. Отображается на карточке в каталоге."
      />
      <RowList rows={AMENITIES}>
        {(amenity) => (
          <Amenity
            key={amenity.key}
            clubId={club.id}
            amenity={amenity}
            isOffered={offered.some(({ content_value }) => content_value === amenity.key)}
          />
        )}
      </RowList>
    </Stack>
  )
}

interface AmenityProps {
  clubId: string
  amenity: (typeof AMENITIES)[number]
  isOffered: boolean
}

function Amenity({ clubId, amenity: { key, label, description, sign }, isOffered }: AmenityProps) {
  // Saving and deleting must name the same entry, so both take its identity from here. A key such
  // as wifi would give the content key amenity_wifi, while the stored value stays wifi, which is
  // what the list compares to decide whether the switch is on.
  const known = { content_type: 'amenity', content_key: `amenity_${key}` } as const
  const form = useInstantForm({
    of: key,
    stored: { isOffered },
    submit: (_, values) =>
      values.isOffered
        ? saveClubContent(clubId, [{ ...known, content_value: key, title: label }])
        : deleteClubContent(clubId, known),
    done: (values) => [values.isOffered ? 'Удобство добавлено' : 'Удобство убрано', label],
    failed: 'Ошибка сохранения',
    reloads: [clubContentKey(clubId)],
  })
  return (
    <Row
      leading={<span aria-hidden>{sign}</span>}
      title={label}
      caption={description}
      actions={<Switch aria-label={label} {...form.field('isOffered')} />}
    />
  )
}
