import { Button, Loader, Skeleton } from '@mantine/core'
import { Inbox, type LucideIcon, TriangleAlert, WifiOff } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './States.module.css'

interface StateProps {
  title: string
  /** What the person can do about it. */
  text?: ReactNode
  icon?: LucideIcon
  /** Usually the button that ends this state. */
  children?: ReactNode
  /** Centred on the whole screen. */
  full?: boolean
  /** 1 where it stands in place of a page's content. */
  level?: 1 | 2
}

/** Nothing here yet, and what to do next. */
export function EmptyState(props: StateProps) {
  const { title, text, icon: Icon = Inbox, children, full, level = full ? 1 : 2 } = props
  const Title = `h${level}` as const
  // It takes the place of the page, unless it fills a dialog.
  const Frame = full && level === 1 ? 'main' : 'div'
  return (
    <Frame className={classes.state} data-full={full || undefined}>
      <div className={classes.icon}>
        <Icon size={26} aria-hidden />
      </div>
      <Title className={classes.title}>{title}</Title>
      {text && <p className={classes.text}>{text}</p>}
      {children}
    </Frame>
  )
}

/** It could not be read; trying again is the way out. */
export function FailedState({
  title = 'Не удалось загрузить данные',
  text = 'Проверьте подключение и попробуйте ещё раз.',
  onRetry,
  ...place
}: Partial<Pick<StateProps, 'title' | 'text' | 'full' | 'level'>> & { onRetry?: () => void }) {
  return (
    <EmptyState title={title} text={text} icon={TriangleAlert} {...place}>
      {onRetry && (
        <Button variant="default" onClick={onRetry}>
          Повторить
        </Button>
      )}
    </EmptyState>
  )
}

/** There is no connection, and the device holds no copy. It opens by itself. */
export const AwayState = ({ full }: Pick<StateProps, 'full'>) => (
  <EmptyState
    icon={WifiOff}
    title="Нет связи с сервером"
    text="Сохранённой копии на этом устройстве нет. Всё появится само, как только связь вернётся."
    full={full}
  />
)

export function WaitingState({
  title,
  text = 'Загрузка…',
  full,
}: Partial<Pick<StateProps, 'title' | 'full'>> & { text?: string }) {
  return (
    <div className={classes.state} data-full={full || undefined} role="status">
      <Loader />
      {title && <h2 className={classes.title}>{title}</h2>}
      <p className={classes.text}>{text}</p>
    </div>
  )
}

interface WaitingRowsProps {
  count?: number
  /** Of each. */
  height?: string
  label?: string
}

/** Holds the room of a list or table that is still being read, or of one large thing. */
export const WaitingRows = ({ count = 6, height = '4rem', label = 'Загрузка…' }: WaitingRowsProps) => (
  <div className={classes.rows} role="status" aria-label={label}>
    {Array.from({ length: count }, (_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
      <Skeleton key={index} height={height} radius="md" />
    ))}
  </div>
)
