/*
 * Connects the voice panel to the page: an action goes to handleVoiceAction together with the
 * clock, the selected tournament and a way to open tabs.
 */
import { VoicePanel } from '../clock/voice/panel/VoicePanel.tsx'
import type { DirectorPanel, DirectorTab } from './tabs.ts'
import { handleVoiceAction } from './voice-actions.ts'

export default function VoiceTab({ selectedTournament, clock, openTab }: DirectorPanel) {
  // Without a part the tab opens with no details at all.
  const show = (tab: DirectorTab, part?: string) => openTab.open(tab, part ? { part } : undefined)
  return (
    <VoicePanel
      selectedTournament={selectedTournament}
      onVoiceAction={(action, details) =>
        handleVoiceAction({ clock, tournament: selectedTournament, show }, action, details)
      }
    />
  )
}
