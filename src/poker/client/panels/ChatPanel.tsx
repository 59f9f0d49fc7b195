import { MessageCircle } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { filterProfanity } from '../../chat-filter.ts'
import { ChatInput } from '../../table-kit/ChatInput.tsx'
import type { ChatMessage } from '../state/table-view.ts'
import classes from './ChatPanel.module.css'
import { SidePanel } from './SidePanel.tsx'

interface ChatPanelProps {
  isOpen: boolean
  onClose: () => void
  messages: readonly ChatMessage[]
  /** Null for an onlooker, who reads only. */
  ownId: string | null
  onSend: (text: string) => void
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
  // A refused message stays in the field, so that it can be changed and sent again.
  useEffect(() => {
    if (said) setTyped('')
  }, [said])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that somebody speaks
  useEffect(() => {
    end.current?.scrollIntoView()
  }, [last])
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
        <div className={classes.input}>
          <ChatInput typed={typed} onType={setTyped} onSend={onSend} refusal={refusal} />
        </div>
      )}
    </>
  )
}
