/*
 * Puts a page heading above the tournament templates of the club whose panel is open and passes
 * its id to the shared list.
 */
import { Stack } from '@mantine/core'
import { TemplatesTab } from '@/tournament/structures/templates/TemplatesTab.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { ClubPanel } from './panel.ts'

const ClubTemplatesTab = ({ clubId }: ClubPanel) => (
  <Stack gap="lg">
    <SectionHeading level={1} title="Шаблоны" caption="Из них создаются новые турниры" />
    <TemplatesTab clubId={clubId} />
  </Stack>
)

export default ClubTemplatesTab
