/*
 * Shows two template lists under one set of tabs and hands the same clanId to both, so that they
 * stay on the same club. The tournament templates open first; the choice of tab is not kept
 * outside, so a remount starts there again.
 */
import { Tabs } from '@mantine/core'
import { BlindStructureTemplates } from './BlindStructureTemplates.tsx'
import { TournamentTemplates } from './TournamentTemplates.tsx'

/** What recurring tournaments are made from: a club's, or the platform's without one. */
export function TemplatesTab({ clanId }: { clanId?: string }) {
  return (
    <Tabs defaultValue="tournaments" variant="pills" color="dark.5">
      <Tabs.List mb="lg">
        <Tabs.Tab value="tournaments">Шаблоны</Tabs.Tab>
        <Tabs.Tab value="structures">Структуры</Tabs.Tab>
      </Tabs.List>
      <Tabs.Panel value="tournaments">
        <TournamentTemplates clanId={clanId} />
      </Tabs.Panel>
      <Tabs.Panel value="structures">
        <BlindStructureTemplates clanId={clanId} />
      </Tabs.Panel>
    </Tabs>
  )
}
