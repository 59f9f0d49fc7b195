import { useQueryClient } from '@tanstack/react-query'
import { Suspense, useEffect, useState } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { connectDemand, type StrictClub, WANTS_CONSENT } from '@/core/writing/demands.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { missingConsentsKey } from './queries.ts'

/** Few clubs require it, and whoever opens their site has accepted it there. */
const ClubConsentGate = lazyPart(() => import('./ClubConsentGate.tsx'))

interface Asked {
  club: StrictClub
  answer(isAccepted: boolean): void
}

/** Shows a club's documents to whoever enters, joins or accepts a role from elsewhere; mounted once by the application. */
export function ConsentHost() {
  const queries = useQueryClient()
  const [asked, setAsked] = useState<Asked>()
  useEffect(() => {
    connectDemand(WANTS_CONSENT, async ({ details }) => {
      const club: StrictClub = JSON.parse(details)
      // What was read earlier says that nothing is missing.
      await queries.invalidateQueries({ queryKey: missingConsentsKey(club.id), refetchType: 'all' })
      return new Promise((resolve) =>
        setAsked({
          club,
          answer(isAccepted) {
            setAsked(undefined)
            resolve(isAccepted)
          },
        }),
      )
    })
  }, [queries])
  if (!asked) return null
  return (
    <AccentTheme color={asked.club.primary_color}>
      <Modal
        opened
        fullScreen
        withCloseButton={false}
        padding={0}
        attributes={{ content: { 'aria-label': `Условия клуба «${asked.club.name}»` } }}
        onClose={() => asked.answer(false)}
      >
        <Suspense fallback={<WaitingState full />}>
          <ClubConsentGate
            club={{ ...asked.club, require_legal_consent: true }}
            onRefuse={() => asked.answer(false)}
          >
            <Accepted onShown={() => asked.answer(true)} />
          </ClubConsentGate>
        </Suspense>
      </Modal>
    </AccentTheme>
  )
}

/** Stands behind the gate: seen, it has been passed. */
function Accepted({ onShown }: { onShown: () => void }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is passed once
  useEffect(onShown, [])
  return null
}
