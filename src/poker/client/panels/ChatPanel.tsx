import { ActionIcon, TextInput } from '@mantine/core'
import { MessageCircle, Send } from 'lucide-react'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { filterProfanity } from '../../table-kit/chat-filter.ts'
import type { ChatMessage } from '../state/table-view.ts'
import classes from './ChatPanel.module.css'
import { SidePanel } from './SidePanel.tsx'

const LONGEST = 200

interface ChatPanelProps {
  isOpen: boolean
  onClose: () => void
  messages: readonly ChatMessage[]
  /** Null for an onlooker, who reads only. */
  ownId: string | null
  /** False when it couldn't be sent. */
  onSend: (text: string) => boolean
  /** Why the server didn't take it. */
  refusal: string | null
}

/** What is said at the table. */
export const ChatPanel = ({ isOpen, onClose, ...chat }: ChatPanelProps) => (
  <SidePanel
    isOpen={isOpen}
    onClose={onClose}
    title="Чат стола"
    icon={<MessageCircle size={20} aria-hidden />}
  >
    <Chat {...chat} />
  </SidePanel>
)

function Chat({ messages, ownId, onSend, refusal }: Omit<ChatPanelProps, 'isOpen' | 'onClose'>) {
  const [typed, setTyped] = useState('')
  const end = useRef<HTMLLIElement>(null)
  const last = messages.at(-1)
  const said = messages.findLast(({ playerId }) => playerId === ownId)?.id
  // What was refused stays to be sent again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that one's own words arrive
  useEffect(() => setTyped(''), [said])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that somebody speaks
  useEffect(() => {
    end.current?.scrollIntoView()
  }, [last])
  function send(event: FormEvent) {
    event.preventDefault()
    const text = typed.trim()
    if (text) onSend(text)
  }
  return (
    <>
      <ol className={classes.lines} aria-live="polite">
        {messages.map(({ id, playerId, playerName, message }) => (
          <li key={id} ref={id === last?.id ? end : undefined} data-own={playerId === ownId || undefined}>
            <b>{playerName}</b> {filterProfanity(message).filtered}
          </li>
        ))}
        {!last && <li className={classes.empty}>Пока никто ничего не написал</li>}
      </ol>
      {ownId && (
        <form className={classes.input} onSubmit={send}>
          <TextInput
            aria-label="Сообщение"
            placeholder="Сообщение..."
            maxLength={LONGEST}
            value={typed}
            error={refusal}
            onChange={({ currentTarget }) => setTyped(currentTarget.value)}
          />
          <ActionIcon
            type="submit"
            variant="filled"
            size="input-md"
            aria-label="Отправить"
            disabled={!typed.trim()}
          >
            <Send size={18} />
          </ActionIcon>
        </form>
      )}
    </>
  )
}
