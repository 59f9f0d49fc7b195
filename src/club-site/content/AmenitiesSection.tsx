import { Stack, Switch } from '@mantine/core'
import { AMENITY_BADGES } from '@/club/amenities.ts'
import { clubContentKey, deleteClubContent, saveClubContent } from '@/club/content.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ContentSectionProps } from './sections.ts'

const AMENITIES = Object.entries(AMENITY_BADGES).map(([key, amenity]) => ({ key, ...amenity }))

/** What the club has besides its tables: each switch counts at once. */
export default function ClubAmenitiesEditor({ club, store }: ContentSectionProps) {
  const offered = store.getByType('amenity')
  const options = { reloads: [clubContentKey(club.id)], failed: 'Ошибка сохранения' }
  const [add, isAdding] = useWrite(
    ({ key, label }: (typeof AMENITIES)[number]) =>
      saveClubContent(club.id, [
        { content_type: 'amenity', content_key: `amenity_${key}`, content_value: key, title: label },
      ]),
    { ...options, done: 'Удобство добавлено' },
  )
  const [remove, isRemoving] = useWrite(deleteClubContent, { ...options, done: 'Удобство убрано' })
  return (
    <Stack gap="lg">
      <SectionHeading
        title="Удобства клуба"
        caption="Отметьте, что доступно в вашем клубе. Отображается на карточке в каталоге."
      />
      <RowList rows={AMENITIES}>
        {(amenity) => {
          const { key, label, description, sign } = amenity
          const stored = offered.find(({ content_value }) => content_value === key)
          return (
            <Row
              key={key}
              leading={<span aria-hidden>{sign}</span>}
              title={label}
              caption={description}
              actions={
                <Switch
                  aria-label={label}
                  checked={Boolean(stored)}
                  disabled={isAdding || isRemoving}
                  onChange={() => (stored ? remove(stored.id) : add(amenity))}
                />
              }
            />
          )
        }}
      </RowList>
    </Stack>
  )
}
