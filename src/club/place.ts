import { readNumber } from '@/ui/inputs/typed-number.ts'

interface Place {
  latitude: number | null
  longitude: number | null
}

/** As map services show and copy them: «55.7558, 37.6173». */
export const formatPlace = ({ latitude, longitude }: Place) =>
  latitude === null || longitude === null ? '' : `${latitude}, ${longitude}`

/** Null for an empty text; undefined when it names no place on earth. */
export function readPlace(text: string): { latitude: number; longitude: number } | null | undefined {
  if (!text.trim()) return null
  // The comma between the numbers has a space behind it or a decimal point before it. Others are decimal commas.
  const parts = text
    .trim()
    .replace(/(\.\d+)\s*[,;]/g, '$1, ')
    .split(/\s*[,;]\s+|\s+/)
  const [latitude, longitude] = parts.map(readNumber)
  if (parts.length !== 2 || latitude === undefined || longitude === undefined) return undefined
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : undefined
}
