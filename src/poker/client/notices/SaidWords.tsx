import { CloseButton } from '@mantine/core'
import { filterProfanity } from '../../chat-filter.ts'
import type { UnreadWords } from '../use-unread-words.ts'
import classes from './Notices.module.css'

/** The latest of the chat; pressed, it opens the whole. */
export const SaidWords = ({ words, close, onOpen }: UnreadWords & { onOpen: () => void }) =>
  words.length > 0 && (
    <div className={classes.said}>
      <button type="button" onClick={onOpen}>
        {words.toReversed().map(({ id, playerName, message }) => (
          <span key={id}>
            <b>{playerName}</b> {filterProfanity(message).filtered}
          </span>
        ))}
      </button>
      <CloseButton iconSize={14} aria-label="Скрыть сообщение" onClick={close} />
    </div>
  )
