/*
 * Lists the voice history in a card titled by the Card component. The entries are reversed in a
 * copy, and aria-live lets screen readers read out new ones politely.
 */
import { Bot, Info, User } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatTime } from '@/ui/text/format.ts'
import type { HistoryEntry } from '../use-voice-assistant.ts'
import classes from './CommandHistory.module.css'

/**
 * The keys match the types of HistoryEntry, which also reach the styles as data-type.
 */
const ICONS = { user: User, assistant: Bot, system: Info }

/** What was said to the assistant and what became of it, the latest first. */
export const CommandHistory = ({ entries }: { entries: HistoryEntry[] }) => (
  <Card title="История команд">
    <ol className={classes.entries} aria-live="polite">
      {entries.toReversed().map(({ type, content, timestamp }) => {
        // Capitalized because JSX takes a lowercase name for an HTML tag.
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
  </Card>
)
