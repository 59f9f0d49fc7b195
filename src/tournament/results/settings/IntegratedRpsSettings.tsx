/*
 * Puts the rating rules and the payouts of the selected tournament on one page of tabs. A single
 * useTournamentRps state feeds the tabs, the heading and the buttons below, so a change made in
 * one tab shows in the others and is saved or reset together with them. Without a tournament the
 * page still opens: the rules can be viewed, while the prizes and integration tabs ask for a
 * tournament to be chosen.
 */
import { Badge, Box, Button, Stack } from '@mantine/core'
import { Eye, LayoutDashboard, Link2, TrendingUp, Trophy } from 'lucide-react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { formatName } from '../../record/formats.ts'
import type { Tournament } from '../../record/queries.ts'
import { ModifierSettings } from './ModifierSettings.tsx'
import { PayoutSettings } from './PayoutSettings.tsx'
import { PointsPreview } from './PointsPreview.tsx'
import { PointsSettings } from './PointsSettings.tsx'
import { RpsLinks } from './RpsLinks.tsx'
import { RpsOverview } from './RpsOverview.tsx'
import { useTournamentRps } from './use-tournament-rps.ts'

/** How all tournaments are rated, and what the selected one pays. */
export function IntegratedRpsSettings({
  selectedTournament: tournament,
}: {
  selectedTournament?: Tournament
}) {
  // Called once here and handed down. A tab that called the hook for itself would not be sure to
  // see the edits made in the others.
  const rps = useTournamentRps(tournament)
  // Stands before the early return below, because React needs the same hooks in the same order on
  // every render.
  useUnsavedWork(rps.isChanged)
  if (rps.isLoading) return <WaitingState text="Загрузка настроек..." />
  // The preview tab takes only the scenarios; the other tabs get this whole pair.
  const shared = { tournament, rps }
  // Both buttons are off while a save is running, so it cannot be started twice or reset halfway,
  // and also while nothing has changed.
  return (
    <Stack gap="md">
      <SectionHeading
        title="Интегрированные настройки турнира и RPS"
        caption={
          tournament
            ? `${tournament.name} • ${counted(rps.players, PLAYERS)}`
            : 'Выберите турнир для настройки интегрированных параметров'
        }
      >
        {rps.activeProfile && <Badge variant="default">{rps.activeProfile.name}</Badge>}
        {tournament && <Badge>{formatName(tournament.tournament_format)}</Badge>}
      </SectionHeading>
      <PanelTabs
        label="Настройки RPS"
        tabs={[
          { id: 'overview', label: 'Обзор', icon: LayoutDashboard, content: <RpsOverview {...shared} /> },
          {
            id: 'rating',
            label: 'Рейтинги',
            icon: TrendingUp,
            content: (
              <>
                <PointsSettings {...shared} />
                <ModifierSettings {...shared} />
              </>
            ),
          },
          { id: 'prizes', label: 'Призы', icon: Trophy, content: <PayoutSettings {...shared} /> },
          { id: 'integration', label: 'Интеграция', icon: Link2, content: <RpsLinks {...shared} /> },
          {
            id: 'preview',
            label: 'Предпросмотр',
            icon: Eye,
            content: <PointsPreview scenarios={rps.scenarios} />,
          },
        ]}
      />
      <ActionBar
        about={
          <Box visibleFrom="xs">
            <strong>Сохранение настроек</strong>
            <br />
            Применить все изменения к рейтинговой системе и призовой структуре
          </Box>
        }
      >
        <Button variant="default" disabled={rps.isSaving || !rps.isChanged} onClick={rps.resetEditedSettings}>
          Сбросить
        </Button>
        <Button disabled={rps.isSaving || !rps.isChanged} onClick={rps.saveIntegratedSettings}>
          {rps.isSaving ? 'Сохранение...' : 'Сохранить всё'}
        </Button>
      </ActionBar>
    </Stack>
  )
}
