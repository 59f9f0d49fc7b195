/*
 * Gathers the voice screens into tabs and gives each the part of the selected tournament it needs.
 * The assistant and the tests take the whole row, analytics and notifications only its id, and the
 * settings nothing, as they belong to the account.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import type { OnVoiceAction } from '../use-voice-assistant.ts'
import { VoiceAnalytics } from './VoiceAnalytics.tsx'
import { VoiceAssistantPanel } from './VoiceAssistantPanel.tsx'
import { VoiceAssistantTestTab } from './VoiceAssistantTestTab.tsx'
import { VoiceNotifications } from './VoiceNotifications.tsx'
import { VoiceSettingsUI } from './VoiceSettingsUI.tsx'

interface VoicePanelProps {
  /** Kept current by the page. */
  selectedTournament: Tables<'tournaments'> | undefined
  onVoiceAction: OnVoiceAction
}

/** Everything about the voice of a tournament: commands, their record, and how it speaks. */
export function VoicePanel({ selectedTournament, onVoiceAction }: VoicePanelProps) {
  // Undefined without a selection; analytics and notifications then widen to all that may be read
  // instead of going blank.
  const tournamentId = selectedTournament?.id
  // The key on the assistant mounts it anew when the tournament changes, so a half-typed phrase
  // cannot be sent to another tournament.
  const tabs = [
    {
      id: 'control',
      label: 'Управление',
      content: (
        <VoiceAssistantPanel
          key={tournamentId}
          selectedTournament={selectedTournament}
          onStatusChange={onVoiceAction}
        />
      ),
    },
    {
      id: 'test',
      label: 'Тестирование',
      content: <VoiceAssistantTestTab selectedTournament={selectedTournament} />,
    },
    { id: 'analytics', label: 'Аналитика', content: <VoiceAnalytics tournamentId={tournamentId} /> },
    {
      id: 'notifications',
      label: 'Уведомления',
      content: <VoiceNotifications tournamentId={tournamentId} />,
    },
    { id: 'settings', label: 'Настройки', content: <VoiceSettingsUI /> },
  ]
  return <PanelTabs tabs={tabs} label="Голосовое управление" />
}
