import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useLayersWithoutEntry } from '@/ui/dialogs/layers.ts'
import { useHasUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { putOffNewVersion, useNewVersion } from './new-version.ts'

/** Nobody stands in front of the hall's display who could answer, and at a poker table the offer would hide players. */
const UNASKED = /^\/(external-timer$|table\/)/

/** Tells of a newer version where it covers no clock, and where nobody is in the middle of something. */
export function NewVersionOffer() {
  const isWaiting = useNewVersion()
  const isBusy = useHasUnsavedWork()
  const isCovered = useLayersWithoutEntry().length > 0
  const { pathname } = useLocation()
  const isOffered = isWaiting && !isBusy && !isCovered && !UNASKED.test(pathname)
  useEffect(() => {
    if (!isOffered) return
    const offer = import('./offer-new-version.tsx').then(({ offerNewVersion }) =>
      offerNewVersion(putOffNewVersion),
    )
    return () => {
      offer.then((withdraw) => withdraw())
    }
  }, [isOffered])
  return null
}
