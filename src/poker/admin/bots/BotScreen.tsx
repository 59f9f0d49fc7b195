/*
 * Lays out one full-window dialog for a bot manager: a header with state and tools, then the
 * controls, the tables and the console in a row. It fetches nothing and keeps no state of its own:
 * `bots` brings in what the bots are doing, and live mode, reloading and closing go back to the
 * caller through callbacks. `bots.view` feeds the badge and the counts, while `bots.log` feeds
 * both the console and the saved file.
 */
import { ActionIcon, Badge, Button, CloseButton, Switch } from '@mantine/core'
import { Download, RefreshCw } from 'lucide-react'
import type { ReactNode } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { HANDS } from '../../hands/words.ts'
import { BotConsole } from './BotConsole.tsx'
import classes from './BotScreen.module.css'
import { downloadBotLog } from './bot-log.ts'
import { BOTS, type Bots } from './use-bots.ts'

interface BotScreenProps {
  title: string
  /** Stands below the title. */
  caption: ReactNode
  /** Stands beside what is said of the bots. */
  badge?: ReactNode
  bots: Bots
  /** What the saved log is called. */
  logName: string
  /** Whether the screen follows what changes. */
  isLive: boolean
  /**
   * Gets the state the switch should take, not a bare signal to flip. The switch is controlled, so
   * it moves once the caller hands the new `isLive` back.
   */
  onLive: (isLive: boolean) => void
  /**
   * Shows a spinner on the reload button, which takes no presses while it turns.
   */
  isBusy: boolean
  onReload: () => void
  onClose: () => void
  controls: ReactNode
  /** The tables. */
  children: ReactNode
}

/** A manager of bots over the whole window: what can be done, the tables, and the log. */
export function BotScreen(props: BotScreenProps) {
  const { title, caption, badge, bots, logName, isLive, isBusy, onClose } = props
  const { isActive, connected, hands } = bots.view
  const isPhone = useScreen('phone')
  // Reads the log at the press and not while drawing, so the file also holds lines written since
  // this screen last rendered.
  const saveLog = () => downloadBotLog(bots.log.read(), logName)
  // The dialog is open as long as it is mounted, so the caller hides it by no longer rendering it.
  // `data-autofocus` puts the first focus on the close button of the header, which stands in for
  // the dialog's own.
  return (
    <Modal
      opened
      fullScreen
      withCloseButton={false}
      padding={0}
      // Closing the screen disconnects its bots: a stray Escape mustn't.
      closeOnEscape={false}
      // One below other dialogs: its own questions open above it.
      zIndex={199}
      onClose={onClose}
      attributes={{ content: { 'aria-label': title } }}
    >
      <div className={classes.screen}>
        <header className={classes.header}>
          <SectionHeading level={1} title={title} caption={caption} />
          <div className={classes.tools}>
            <div>
              {badge}
              {isActive && (
                <Badge color="live" leftSection={<LiveDot />}>
                  Боты активны
                </Badge>
              )}
              <span className={classes.counts}>
                {counted(connected.size, BOTS)} · {counted(hands, HANDS)}
              </span>
            </div>
            <div>
              <Switch
                label="Авто"
                checked={isLive}
                onChange={({ currentTarget }) => props.onLive(currentTarget.checked)}
              />
              <ActionIcon title="Обновить" aria-label="Обновить" loading={isBusy} onClick={props.onReload}>
                <RefreshCw size={18} />
              </ActionIcon>
              {isPhone ? (
                <ActionIcon title="Логи" aria-label="Логи" onClick={saveLog}>
                  <Download size={18} />
                </ActionIcon>
              ) : (
                <Button variant="default" leftSection={<Download size={18} aria-hidden />} onClick={saveLog}>
                  Логи
                </Button>
              )}
            </div>
          </div>
          <CloseButton size={44} iconSize={20} aria-label="Закрыть" data-autofocus onClick={onClose} />
        </header>
        <div className={classes.columns}>
          <div className={classes.column}>{props.controls}</div>
          <div className={classes.column}>{props.children}</div>
          <BotConsole log={bots.log} />
        </div>
      </div>
    </Modal>
  )
}
