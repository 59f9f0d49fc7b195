import type { PublicClub } from '@/club/public-clubs.ts'
import { isFound, plainText } from '@/ui/lists/search.ts'
import { isColour } from '@/ui/theme/colour.ts'

const USUAL_COLOUR = '#6366f1'

/** A club always has a colour here: it is found by its pin. */
export const toMapClub = (club: PublicClub) => ({
  ...club,
  primary_color: isColour(club.primary_color) ? club.primary_color : USUAL_COLOUR,
})

export type MapClub = ReturnType<typeof toMapClub>

/** One that has told where it is. The others stand in the list only. */
export type PlacedClub = MapClub & { latitude: number; longitude: number }

export const isPlaced = (club: MapClub): club is PlacedClub =>
  club.latitude !== null && club.longitude !== null

export const isSameCity = (one: string | null, other: string | null) =>
  plainText(one ?? '') === plainText(other ?? '')

/** Each once, however clubs write it: with a capital where one of them does. */
export function citiesOf(clubs: readonly Pick<MapClub, 'city'>[]) {
  const names = clubs.flatMap(({ city }) => city?.trim() || [])
  const written = names.filter((name) => name !== name.toLowerCase())
  return [...written, ...names].filter(
    (name, index, all) => all.findIndex((one) => isSameCity(one, name)) === index,
  )
}

export const findClubs = (clubs: readonly MapClub[], city: string | null, sought: string) =>
  clubs.filter((club) => (!city || isSameCity(club.city, city)) && isFound(sought, club.name, club.address))
