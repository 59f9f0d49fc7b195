/*
 * Draws the entries of the voice history as a list in a panel card. It reverses a copy, so the
 * caller's array keeps its own order.
 */
import { Bot, Info, User } from 'lucide-react'
import { formatTime } from '@/ui/format.ts'
import classes from './CommandHistory.module.css'
import type { HistoryEntry } from './use-voice-assistant.ts'
import panel from './VoicePanel.module.css'

/**
 * Looked up by an entry's type. A further type in HistoryEntry needs its icon here, or there would
 * be no component to draw.
 */
const ICONS = { user: User, assistant: Bot, system: Info }

/** What was said to the assistant and what became of it, the latest first. */
export const CommandHistory = ({ entries }: { entries: HistoryEntry[] }) => (
  <section className={panel.card}>
    <h2>История команд</h2>
    <ol className={classes.entries} aria-live="polite">
      {entries.toReversed().map(({ type, content, timestamp }) => {
        const Icon = ICONS[type]
        return (
          <li key={`${timestamp} ${content}`} data-type={type}>
            <Icon size={18} aria-hidden />
            <span>{content}</span>
            <time className="figures">{formatTime(timestamp)}</time>
          </li>
        )
      })}
    </ol>
  </section>
)
