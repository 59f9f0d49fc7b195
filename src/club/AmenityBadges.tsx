import { Badge, Group } from '@mantine/core'
import { AMENITY_BADGES } from './amenities.ts'

const isKnown = (key: string) => Object.hasOwn(AMENITY_BADGES, key)

/** What a club has besides its tables. */
export function AmenityBadges({ amenities }: { amenities: readonly string[] }) {
  const known = [...new Set(amenities)].filter(isKnown)
  if (!known.length) return null
  return (
    <Group gap="xs">
      {known.map((key) => {
        const { label, icon: Icon, color } = AMENITY_BADGES[key] as (typeof AMENITY_BADGES)[string]
        return (
          <Badge key={key} color={color} tt="none" leftSection={<Icon size={14} aria-hidden />}>
            {label}
          </Badge>
        )
      })}
    </Group>
  )
}
