import { Text } from '@mantine/core'
import { describeClubName } from './recognition.ts'

interface NameApartProps {
  name: string
  /** What tells him from others of his name. */
  apart?: string
  /** By which his club knows him, where he calls himself otherwise. */
  clubName?: string
}

export function NameApart({ name, apart, clubName }: NameApartProps) {
  const note = [describeClubName(clubName), apart].filter(Boolean).join(' · ')
  return (
    <>
      {name}
      {note && (
        <Text component="small" display="block" size="sm" c="dimmed">
          {note}
        </Text>
      )}
    </>
  )
}
