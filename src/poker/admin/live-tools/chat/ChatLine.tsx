/*
 * Shows one chat message and, unless it is the moderator's own, the actions on it and its author.
 * It changes nothing itself: the actions call the moderation object it is given, and the new state
 * comes back through props. Message actions go by the message's id, player actions by the author's
 * id, so a mute or warning shows on all lines of that player.
 */
import { ActionIcon, Badge, Menu } from '@mantine/core'
import { Flag, MicOff } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { formatTime } from '@/ui/text/format.ts'
import { filterProfanity } from '../../../chat-filter.ts'
import classes from './TournamentChat.module.css'
import type { ChatMessage, ChatModeration } from './use-chat-moderation.ts'

interface ChatLineProps {
  message: ChatMessage
  /**
   * Supplies both the player statuses to show and the functions behind the menu.
   */
  chat: ChatModeration
  /**
   * Affects display alone: the stored message keeps its wording, so turning the filter off brings
   * it back.
   */
  isFiltered: boolean
  isOwn: boolean
}

/**
 * In minutes; each becomes a menu item.
 */
const MUTES = [1, 5, 30]

/** One message, with what a moderator can do about it. */
export function ChatLine({ message, chat, isFiltered, isOwn }: ChatLineProps) {
  // A message has no reportCount until it is first reported, hence the 0.
  const { id, playerId, playerName, moderationReason, reportCount = 0 } = message
  // A player with no mute or warning yet has no entry, and the empty object covers that. A mute is
  // recognised by mutedUntil being set, not by comparing it with the clock, so it relies on the
  // hook clearing the value when the time is up.
  const { mutedUntil, warningCount = 0 } = chat.playerStatuses[playerId] ?? {}

  function mute(minutes: number) {
    // mutePlayer takes seconds: 5 minutes are passed as 300.
    chat.mutePlayer(playerId, minutes * 60)
    toast.success(`Игрок заглушен на ${minutes} мин.`)
  }
  function report() {
    chat.reportMessage(id)
    toast.info('Жалоба отправлена')
  }

  // A deleted message stays in place with its text; moderationReason marks it and adds the reason
  // below. The flag and the menu are left out for own messages.
  return (
    <li className={classes.message} data-reported={reportCount > 0 || undefined}>
      <PlayerAvatar player={{ id: playerId, name: playerName, avatar_url: null }} size={32} />
      <div>
        <p className={classes.about}>
          <b data-type={message.type} data-muted={Boolean(mutedUntil) || undefined}>
            {mutedUntil && <MicOff size={14} aria-label="Заглушен" />} {playerName}
          </b>
          {warningCount > 0 && (
            <Badge variant="filled" size="sm" color="warning">
              {warningCount}⚠
            </Badge>
          )}
          <time>{formatTime(message.timestamp)}</time>
        </p>
        <p
          className={classes.text}
          data-type={message.type}
          data-deleted={Boolean(moderationReason) || undefined}
        >
          {isFiltered ? filterProfanity(message.message).filtered : message.message}
        </p>
        {moderationReason && <small>Удалено: {moderationReason}</small>}
      </div>
      {!isOwn && (
        <span className={classes.tools}>
          <ActionIcon aria-label={`Пожаловаться: ${playerName}`} title="Пожаловаться" onClick={report}>
            <Flag size={18} />
          </ActionIcon>
          <RowMenu name={playerName}>
            <Menu.Item onClick={() => chat.deleteMessage(id, 'Rule violation')}>Удалить</Menu.Item>
            <Menu.Item onClick={() => chat.warnPlayer(playerId, 'Пожалуйста, соблюдайте правила чата')}>
              Предупредить
            </Menu.Item>
            <Menu.Divider />
            {MUTES.map((minutes) => (
              <Menu.Item key={minutes} onClick={() => mute(minutes)}>
                Мут {minutes} мин
              </Menu.Item>
            ))}
            <Menu.Divider />
            <Menu.Item color="danger" onClick={() => chat.banPlayer('Chat abuse')}>
              Забанить
            </Menu.Item>
          </RowMenu>
        </span>
      )}
    </li>
  )
}
