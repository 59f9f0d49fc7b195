import { filterProfanity } from '../../chat-filter.ts'
import type { ChatMessage } from '../state/table-view.ts'
import classes from './Notices.module.css'

/** The latest word, for as long as it takes to read it; pressed, it opens the chat. */
export const SaidBubble = ({ said, onOpen }: { said: ChatMessage; onOpen: () => void }) => (
  <button key={said.id} type="button" className={classes.said} onClick={onOpen}>
    <b>{said.playerName}</b> <span>{filterProfanity(said.message).filtered}</span>
  </button>
)
