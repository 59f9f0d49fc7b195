/*
 * Turns a club's amenity keys into a row of labelled icons, skipping keys that have no badge.
 */
import { Group } from '@mantine/core'
import { AMENITY_BADGES } from './amenities.ts'

/**
 * An own-property check keeps out inherited names such as toString, which the in operator would
 * accept.
 */
const isKnown = (key: string) => Object.hasOwn(AMENITY_BADGES, key)

/** What a club has besides its tables. */
export function AmenityBadges({ amenities }: { amenities: readonly string[] }) {
  // Each key also serves as a React key below, so duplicates are dropped first.
  const known = [...new Set(amenities)].filter(isKnown)
  if (!known.length) return null
  return (
    <Group gap="md">
      {known.map((key) => {
        const { label, icon: Icon, color } = AMENITY_BADGES[key] as (typeof AMENITY_BADGES)[string]
        return (
          <Group key={key} component="span" gap="xs" fz="sm">
            <Icon size={16} color={`var(--mantine-color-${color}-5)`} aria-hidden /> {label}
          </Group>
        )
      })}
    </Group>
  )
}
