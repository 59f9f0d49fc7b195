import { Stack } from '@mantine/core'
import { Suspense } from 'react'
import { useClubContentEditor } from '@/club/content.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { WaitingState } from '@/ui/States.tsx'
import { CONTENT_TAB_SECTIONS } from './sections.ts'

/** What the club's site and app say about it. Nothing can be saved over what could not be read. */
export default function ClubContentManager({ club }: { club: Tables<'clans'> }) {
  const store = useClubContentEditor(club.id)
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
            tabs={CONTENT_TAB_SECTIONS.map(({ id, label, Screen }) => ({
              id,
              label,
              content: (
                <Suspense fallback={<WaitingState />}>
                  <Screen club={club} store={store} />
                </Suspense>
              ),
            }))}
          />
        )}
      </QueryState>
    </Stack>
  )
}
