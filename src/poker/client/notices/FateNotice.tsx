import { Button } from '@mantine/core'
import classes from './Notices.module.css'

interface FateNoticeProps {
  text: string | null
  onRead: () => void
}

/** What has happened to the player without his doing: it stays until he has read it. */
export const FateNotice = ({ text, onRead }: FateNoticeProps) =>
  text && (
    <div className={classes.fate} role="alert">
      <p>{text}</p>
      <Button size="sm" variant="default" onClick={onRead}>
        Понятно
      </Button>
    </div>
  )
