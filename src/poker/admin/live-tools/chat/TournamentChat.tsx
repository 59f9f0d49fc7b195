/*
 * Shows the tournament chat with its settings, its messages and an input, or just a button while
 * it is folded. Messages and moderation come from the chat object passed in. What is kept here
 * concerns the view alone: folded or not, the word filter, and whether to list reported messages
 * only. New text goes from the input to chat.sendMessage and returns as part of chat.messages.
 */
import { ActionIcon, Badge, Button, Stack, Switch } from '@mantine/core'
import { MessageCircle, Minus, Settings } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Popover } from '@/ui/dialogs/Popover.tsx'
import { WaitingCount } from '@/ui/marks/WaitingCount.tsx'
import { ChatLine } from './ChatLine.tsx'
import { ModeratedInput } from './ModeratedInput.tsx'
import classes from './TournamentChat.module.css'
import type { ChatModeration } from './use-chat-moderation.ts'

interface TournamentChatProps {
  chat: ChatModeration
  /**
   * Compared with each message's author to tell which lines are the reader's own.
   */
  currentPlayerId: string
}

/** A tournament's chat as its moderator has it. */
export function TournamentChat({ chat, currentPlayerId }: TournamentChatProps) {
  // Folding swaps the section for a button inside the same component, so the filter choices below
  // survive it.
  const [isOpen, setIsOpen] = useState(true)
  const [isChoosing, setIsChoosing] = useState(false)
  // Separate from auto-moderation: this one masks words as lines are drawn, also in messages
  // already there, while auto-moderation changes new text before it is sent.
  const [isFiltered, setIsFiltered] = useState(true)
  const [onlyReports, setOnlyReports] = useState(false)
  // Null while the chat is folded, so the scrolling below then does nothing.
  const list = useRef<HTMLUListElement>(null)
  // Leaves out messages with no reportCount or with 0. Its length is also the number on the folded
  // button.
  const reported = chat.messages.filter(({ reportCount }) => reportCount)
  // Deleting a message or reporting it in the full list leaves the length as it was, so neither
  // makes the list jump to its end. With reports only, a first report adds a line to this list.
  const shown = onlyReports ? reported : chat.messages

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new message is to be seen
  useEffect(() => {
    list.current?.scrollTo({ top: list.current.scrollHeight })
  }, [shown.length, isOpen])

  // The chat opens again at its newest message, because isOpen is among the effect's dependencies.
  if (!isOpen)
    return (
      <Button
        variant="default"
        leftSection={<MessageCircle size={18} />}
        rightSection={<WaitingCount count={reported.length} />}
        onClick={() => setIsOpen(true)}
      >
        Чат
      </Button>
    )
  return (
    <section className={classes.chat} aria-label="Турнирный чат">
      <header>
        <b>Турнирный чат</b>
        {chat.autoModEnabled && <Badge>Auto</Badge>}
        <Popover opened={isChoosing} onChange={setIsChoosing} position="bottom-end">
          <Popover.Target>
            <ActionIcon aria-label="Настройки чата" onClick={() => setIsChoosing(!isChoosing)}>
              <Settings size={20} />
            </ActionIcon>
          </Popover.Target>
          <Popover.Dropdown>
            <Stack gap="md">
              <Switch
                label="Авто-модерация"
                checked={chat.autoModEnabled}
                onChange={({ currentTarget }) => chat.toggleAutoMod(currentTarget.checked)}
              />
              <Switch
                label="Фильтр мата"
                checked={isFiltered}
                onChange={({ currentTarget }) => setIsFiltered(currentTarget.checked)}
              />
              <Switch
                label="Только жалобы"
                checked={onlyReports}
                onChange={({ currentTarget }) => setOnlyReports(currentTarget.checked)}
              />
            </Stack>
          </Popover.Dropdown>
        </Popover>
        <ActionIcon aria-label="Свернуть чат" onClick={() => setIsOpen(false)}>
          <Minus size={20} />
        </ActionIcon>
      </header>
      <ul ref={list} className={classes.messages}>
        {shown.map((message) => (
          <ChatLine
            key={message.id}
            message={message}
            chat={chat}
            isFiltered={isFiltered}
            isOwn={message.playerId === currentPlayerId}
          />
        ))}
        {!shown.length && <li className={classes.empty}>{onlyReports ? 'Нет жалоб' : 'Нет сообщений'}</li>}
      </ul>
      <ModeratedInput onSendMessage={chat.sendMessage} autoModEnabled={chat.autoModEnabled} />
    </section>
  )
}
