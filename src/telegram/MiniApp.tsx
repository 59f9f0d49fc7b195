/*
 * Opens the player's app for one club or for all clubs, depending on the id it is given. MiniApp
 * turns the id into a club record and deals with waiting and failure; Tabs then picks the tabs,
 * the bar and the header that go with the record or with its absence. A single club's app also
 * gets that club's colour and stands inside its consent gate.
 */
import { type ClubRecord, useClubRecord } from '@/club/club.ts'
import { ClubPlayerApp } from '@/club-app/ClubPlayerApp.tsx'
import { CLUB_APP_TAB_BAR, CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { useClubMembership } from '@/club-app/use-club-membership.ts'
import ClubConsentGate from '@/club-site/consent/ClubConsentGate.tsx'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { PanelStrip } from '@/core/panel/PanelStrip.tsx'
import { FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { MiniAppHeader } from './MiniAppHeader.tsx'
import { TELEGRAM_TAB_BAR, TELEGRAM_TABS } from './tabs.ts'

interface MiniAppProps {
  clubId: string | null
  isClubMode: boolean
}

/** Where no club has the id, as where none is named, the mini app shows all clubs. */
export function MiniApp({ clubId, isClubMode }: MiniAppProps) {
  // A hook must run on every render, so it is called with an empty id as well; the next line tests
  // `clubId` first and does not depend on what that call yields.
  const { data: club, isError, refetch } = useClubRecord(clubId ?? '')
  // Null means that there is no such club, undefined that no answer has come yet. A loose
  // comparison would show the app for all clubs while the record is still loading.
  if (!clubId || club === null) return <Tabs club={null} />
  if (club)
    return (
      <AccentTheme color={club.primary_color}>
        <ClubConsentGate club={club}>
          <Tabs club={club} isJoining={isClubMode} />
        </ClubConsentGate>
      </AccentTheme>
    )
  return isError ? (
    <FailedState title="Сервер не отвечает" onRetry={refetch} full />
  ) : (
    <WaitingState text="Загрузка..." full />
  )
}

interface TabsProps {
  club: ClubRecord | null
  /** Whoever looks at one club after the other joins none of them. */
  isJoining?: boolean
}

function Tabs({ club, isJoining }: TabsProps) {
  const isComing = useClubMembership(isJoining ? club : null)
  const tabs = club ? CLUB_APP_TABS : TELEGRAM_TABS
  const openTab = useTabInAddress(tabs, { around: ['club'] })
  const isWide = useScreen('desktop')
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (isComing) return <WaitingState text={club?.name} full />
  return (
    <ClubPlayerApp
      club={club}
      tabs={tabs}
      bar={club ? CLUB_APP_TAB_BAR : TELEGRAM_TAB_BAR}
      openTab={openTab}
      header={
        <MiniAppHeader club={club}>
          {isWide && <PanelStrip tabs={tabs} openTab={openTab} label="Разделы" />}
        </MiniAppHeader>
      }
    />
  )
}
