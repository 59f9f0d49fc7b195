import { ActionIcon } from '@mantine/core'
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
import { memo, useSyncExternalStore } from 'react'
import { formatNumber } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { Stretches } from '@/ui/Stretches.tsx'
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

/** What a manager and its bots do, line by line. It stays at its end unless somebody reads further up. */
export function BotConsole({ log }: { log: BotLog }) {
  const entries = useSyncExternalStore(log.subscribe, log.read)
  return (
    <section className={classes.console}>
      <SectionHeading level={3} title={`Консоль (${formatNumber(entries.length)})`}>
        <ActionIcon title="Очистить" aria-label="Очистить консоль" onClick={log.clear}>
          <Trash2 size={18} />
        </ActionIcon>
      </SectionHeading>
      <div className={classes.lines} role="log" aria-live="off">
        <div>
          <Stretches rows={entries} rowHeight={28}>
            {(entry) => <Line key={entry.id} {...entry} />}
          </Stretches>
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
