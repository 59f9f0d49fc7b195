import { type ReactNode, useState } from 'react'
import type { ClubRecord } from '@/club/club.ts'
import { WaitingState } from '@/ui/States.tsx'
import { ConsentPage } from './ConsentPage.tsx'
import { useMissingConsents } from './queries.ts'

interface ClubConsentGateProps {
  club: ClubRecord
  children: ReactNode
}

/** Where a club requires it, its documents are read and accepted first; a new wording is asked for again. */
export function ClubConsentGate({ club, children }: ClubConsentGateProps) {
  const { data: missing = [], isLoading } = useMissingConsents(club)
  const [accepted, setAccepted] = useState(0)
  if (isLoading) return <WaitingState full />
  const document = missing[accepted]
  if (!document) return children
  return (
    <ConsentPage
      key={document.id}
      club={club}
      document={document}
      place={accepted + 1}
      count={missing.length}
      onAccepted={() => setAccepted(accepted + 1)}
    />
  )
}
