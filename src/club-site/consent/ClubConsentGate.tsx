import { type ReactNode, useState } from 'react'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { ConsentPage } from './ConsentPage.tsx'
import { type ClubWithDocuments, useMissingConsents } from './queries.ts'

interface ClubConsentGateProps {
  club: ClubWithDocuments
  /** For whoever can still go back. */
  onRefuse?: () => void
  children: ReactNode
}

/** Where a club requires it, its documents are read and accepted first; a new wording is asked for again. */
export default function ClubConsentGate({ club, onRefuse, children }: ClubConsentGateProps) {
  const { data: missing = [], isLoading } = useMissingConsents(club)
  // What has been accepted leaves the list, and still counts.
  const [most, setMost] = useState(0)
  const count = missing.length && Math.max(most, missing.length)
  if (count !== most) setMost(count)
  if (isLoading) return <WaitingState full />
  const [document] = missing
  if (!document) return children
  return (
    <ConsentPage
      key={`${document.id} ${document.version}`}
      club={club}
      document={document}
      place={count - missing.length + 1}
      count={count}
      onRefuse={onRefuse}
    />
  )
}
