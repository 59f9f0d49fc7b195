/*
 * Loads the club's content once and spreads it over tabs, one for each configured section. Each
 * section's screen receives the same store, so what one of them reloads is seen by the others.
 * Which tab is open is kept by the surrounding panel and not in local state.
 */
import { Stack } from '@mantine/core'
import { Suspense } from 'react'
import { useClubContentEditor } from '@/club/content.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CONTENT_TAB_SECTIONS } from './sections.ts'

interface ClubContentManagerProps {
  club: Tables<'clans'>
  openTab: Pick<OpenTab, 'details' | 'setDetails'>
}

/** What the club's site and app say about it. Nothing can be saved over what could not be read. */
export default function ClubContentManager({ club, openTab }: ClubContentManagerProps) {
  const store = useClubContentEditor(club.id)
  // Content with no entries still shows the tabs, because the first entries are made there. The
  // waiting state sits inside each tab, so a screen that is still loading leaves the tab bar in
  // place.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Контент Mini App"
        caption="Управление содержимым страницы «О клубе» в Telegram"
      />
      <QueryState query={store.query} isEmpty={() => false}>
        {() => (
          <PanelTabs
            label="Разделы контента"
            value={openTab.details.section}
            onChange={(section) => openTab.setDetails({ section })}
            tabs={CONTENT_TAB_SECTIONS.map((section) => ({
              id: section.id,
              label: section.label,
              content: (
                <Suspense fallback={<WaitingState />}>
                  <section.Screen club={club} store={store} section={section} />
                </Suspense>
              ),
            }))}
          />
        )}
      </QueryState>
    </Stack>
  )
}
