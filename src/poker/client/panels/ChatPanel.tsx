/*
 * Shows the table's chat in a side panel, with a field for those who have a player here. The
 * player's own words that aren't in the chat yet come from `unheard` and are drawn after the
 * received messages. The field is emptied only when `sendChatMessage` reports success, and words
 * the table refused come back into it through `unsaid`.
 */
import { MessageCircle } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { filterProfanity } from '../../chat-filter.ts'
import { ChatInput } from '../../table-kit/ChatInput.tsx'
import type { GameServerTable } from '../use-game-table.ts'
import classes from './ChatPanel.module.css'
import { SidePanel } from './SidePanel.tsx'

interface ChatPanelProps {
  isOpen: boolean
  onClose: () => void
  game: GameServerTable
}

/** What is said at the table. */
export const ChatPanel = ({ isOpen, onClose, game }: ChatPanelProps) => (
  <SidePanel
    isOpen={isOpen}
    onClose={onClose}
    title="Чат стола"
    icon={<MessageCircle size={20} aria-hidden />}
  >
    <Chat game={game} />
  </SidePanel>
)

function Chat({ game }: Pick<ChatPanelProps, 'game'>) {
  const { chatMessages, unheard, unsaid, myPlayer: me } = game
  const [typed, setTyped] = useState('')
  const list = useRef<HTMLOListElement>(null)
  // The line at the bottom, since unheard words are drawn last. When they arrive as a chat
  // message, this becomes another object and the list scrolls again.
  const last = unheard.at(-1) ?? chatMessages.at(-1)
  // What the table didn't take can be changed and said again, unless the next words are being written.
  useEffect(() => {
    // The updater sees the current text: an empty field takes the refused message, while a
    // half-written one is kept.
    if (unsaid) setTyped((next) => next || unsaid.message)
  }, [unsaid])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that somebody speaks
  useEffect(() => {
    // A no-op for the list's position when it already ends in view.
    list.current?.lastElementChild?.scrollIntoView()
  }, [last])
  return (
    <>
      <ol ref={list} className={classes.lines} aria-live="polite">
        {chatMessages.map(({ id, playerId, playerName, message }) => (
          <li key={id} data-own={playerId === me?.playerId || undefined}>
            <b>{playerName}</b> {filterProfanity(message).filtered}
          </li>
        ))}
        {unheard.map(({ message }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they leave in their order
          <li key={at} data-own data-unheard aria-hidden>
            <b>{me?.name}</b> {filterProfanity(message).filtered}
          </li>
        ))}
        {!last && <li className={classes.empty}>Пока никто ничего не написал</li>}
      </ol>
      {me && (
        <div className={classes.input}>
          <ChatInput
            typed={typed}
            onType={setTyped}
            onSend={(text) => game.sendChatMessage(text) && setTyped('')}
            refusal={game.error}
          />
        </div>
      )}
    </>
  )
}
