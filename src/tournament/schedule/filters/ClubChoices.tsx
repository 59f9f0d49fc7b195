import { ClubFilter } from '@/club/ClubFilter.tsx'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ListedTournament } from '../queries.ts'
import { clubsOf } from './filters.ts'

interface ClubChoicesProps {
  tournaments: readonly ListedTournament[]
  clubId: string | null
  onChange: (clubId: string | null) => void
}

/** One of the clubs that play, or all; nothing to choose where only one does. */
export function ClubChoices({ tournaments, clubId, onChange }: ClubChoicesProps) {
  const clubs = clubsOf(tournaments)
  if (clubs.length < 2) return null
  return (
    <ClubFilter
      label="Клуб"
      clubs={clubs}
      allLabel="Все клубы"
      icon={(club) => <ClubLogo club={club} size={22} />}
      value={clubId}
      onChange={(chosen) => onChange(chosen === clubId ? null : chosen)}
    />
  )
}
