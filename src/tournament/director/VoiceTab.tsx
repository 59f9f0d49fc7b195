import { VoicePanel } from '../clock/voice/VoicePanel.tsx'
import type { DirectorPanel } from './tabs.ts'
import { handleVoiceAction } from './voice-actions.ts'

export default function VoiceTab({ selectedTournament, clock, openTab }: DirectorPanel) {
  return (
    <VoicePanel
      selectedTournament={selectedTournament}
      onVoiceAction={(action, details) => handleVoiceAction({ clock, openTab }, action, details)}
    />
  )
}
