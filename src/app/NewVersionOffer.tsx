import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useLayersWithoutEntry } from '@/ui/dialogs/layers.ts'
import { useHasUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { putOffNewVersion, useNewVersion } from './new-version.ts'
import { offerNewVersion } from './offer-new-version.tsx'

/**
 * Nobody stands in front of the hall's display who could answer, at a poker table the offer would hide players, and in a
 * live tournament's lobby the clock.
 */
const UNASKED = /^\/external-timer\b|\/table\/|[?&]lobby=/

/** Tells of a newer version where it covers no clock, and where nobody is in the middle of something. */
export function NewVersionOffer() {
  const isWaiting = useNewVersion()
  const isBusy = useHasUnsavedWork()
  const isCovered = useLayersWithoutEntry().length > 0
  const { pathname, search } = useLocation()
  const isOffered = isWaiting && !isBusy && !isCovered && !UNASKED.test(pathname + search)
  useEffect(() => {
    // Fetched only now, its code would be one of the files that the new version has taken away.
    if (isOffered) return offerNewVersion(putOffNewVersion)
  }, [isOffered])
  return null
}
