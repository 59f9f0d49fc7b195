import { ActionIcon, Button } from '@mantine/core'
import {
  Bot,
  Check,
  CircleX,
  type LucideIcon,
  PlugZap,
  SquareTerminal,
  Trash2,
  TriangleAlert,
  Zap,
} from 'lucide-react'
import { memo, useState, useSyncExternalStore } from 'react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './BotConsole.module.css'
import { type BotLog, type BotLogEntry, type BotLogType, readDetails } from './bot-log.ts'

const ICONS: Record<BotLogType, LucideIcon> = {
  success: Check,
  error: CircleX,
  warning: TriangleAlert,
  action: Zap,
  ws: PlugZap,
  bot: Bot,
  info: SquareTerminal,
}

/** How many of the newest lines are drawn, and how many more each press on «Показать раньше» adds. */
const LATEST = 200
const MORE = 500
const AT_END = Number.POSITIVE_INFINITY

/** What a manager and its bots do, line by line. It stays at its end unless somebody reads further up. */
export function BotConsole({ log }: { log: BotLog }) {
  const entries = useSyncExternalStore(log.subscribe, log.read)
  /** The first line shown to a reader who has scrolled up; at the end only the newest lines are kept. */
  const [wanted, setWanted] = useState(AT_END)
  const first = Math.min(wanted, Math.max(0, entries.length - LATEST))
  const clear = () => {
    setWanted(AT_END)
    log.clear()
  }
  return (
    <section className={classes.console}>
      <SectionHeading level={3} title={`Консоль (${formatNumber(entries.length)})`}>
        <ActionIcon title="Очистить" aria-label="Очистить консоль" onClick={clear}>
          <Trash2 size={18} />
        </ActionIcon>
      </SectionHeading>
      <div
        className={classes.lines}
        role="log"
        aria-live="off"
        // The list is laid out in reverse, so `scrollTop` is 0 at its end and negative above it.
        onScroll={({ currentTarget }) => setWanted(currentTarget.scrollTop < -1 ? first : AT_END)}
      >
        <div>
          {first > 0 && (
            <Button
              variant="subtle"
              color="gray"
              fullWidth
              onClick={() => setWanted(Math.max(0, first - MORE))}
            >
              Показать раньше ({formatNumber(first)})
            </Button>
          )}
          <ul>
            {entries.slice(first).map((entry) => (
              <Line key={entry.id} {...entry} />
            ))}
          </ul>
        </div>
      </div>
    </section>
  )
}

const Line = memo(({ type, timestamp, message, details }: BotLogEntry) => {
  const Icon = ICONS[type]
  return (
    <li data-type={type}>
      <Icon size={14} aria-hidden />
      <time>{timestamp.toLocaleTimeString('ru')}</time>
      <span>{message}</span>
      {Boolean(details) && <pre>{readDetails(details)}</pre>}
    </li>
  )
})
