import { useState } from 'react'
import { useSearchParams } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { IsInRussian } from '@/core/texts/texts.ts'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { useRootClass } from '@/ui/theme/use-root-class.ts'
import { CLUB_CHOICE, MINI_APP, miniAppOf } from './addresses.ts'
import { ClubSelector } from './ClubSelector.tsx'
import { MiniApp } from './MiniApp.tsx'
import { TelegramAuthGate } from './TelegramAuthGate.tsx'
import classes from './TelegramMiniApp.module.css'
import { useLateIdentity } from './use-telegram-sign-in.ts'
import {
  useLinksInMiniApp,
  useNoZoom,
  useOpenPlace,
  useTelegramAccent,
  useTelegramBack,
} from './use-web-view.ts'

/** Whoever the gate has let in passes it until the page is loaded anew. */
let hasPassed = false

interface TelegramMiniAppProps {
  /** Opened by a club's own bot or link. */
  isClubMode?: boolean
}

/** The mini app of the club that the address names, or of all; before it the gate, and beside it the choice of a club. */
export default function TelegramMiniApp({ isClubMode = false }: TelegramMiniAppProps) {
  const { user } = useAuth()
  const [isKnown, setIsKnown] = useState(hasPassed)
  const [search] = useSearchParams()
  const openPlace = useOpenPlace()
  const accent = useTelegramAccent()
  const followLink = useLinksInMiniApp()
  const clubId = search.get('club')
  useTelegramBack(clubId && CLUB_CHOICE)
  useNoZoom()
  useRootClass(classes.app)

  const pass = (isIn: boolean) => {
    hasPassed = isIn
    setIsKnown(isIn)
  }
  useLateIdentity(isKnown, () => pass(false))
  return (
    <IsInRussian value={true}>
      <AccentTheme color={accent}>
        <div className={classes.page} onClickCapture={followLink}>
          {!isKnown || !user ? (
            <TelegramAuthGate clubId={clubId} onAuthComplete={() => pass(true)} />
          ) : search.has('choose') ? (
            <ClubSelector
              onSelectClub={({ id }) => openPlace(miniAppOf(id))}
              onContinueWithoutClub={() => openPlace(MINI_APP)}
            />
          ) : (
            <MiniApp clubId={clubId} isClubMode={isClubMode} />
          )}
        </div>
      </AccentTheme>
    </IsInRussian>
  )
}
