/*
 * Keeps a chat's messages, the mutes and warnings of its players and the auto-moderation setting
 * in React state. Messages are appended or marked but not removed. Player statuses are stored by
 * player id, apart from the messages. A single timer waits for the mute that ends first; clearing
 * that mute leads to the next one.
 */
import { useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { randomId } from '@/core/random-id.ts'
import { toast } from '@/ui/feedback/toast.ts'

export interface ChatMessage {
  id: string
  /** "system" for messages that no player has written. */
  playerId: string
  playerName: string
  message: string
  /**
   * In milliseconds, from the backend's clock.
   */
  timestamp: number
  type: 'chat' | 'system' | 'warning'
  /** Why it was deleted; it stays in the list. */
  moderationReason?: string
  reportCount?: number
}

interface PlayerModerationStatus {
  /**
   * The end of the mute on that same clock; undefined once it is over.
   */
  mutedUntil?: number
  warningCount?: number
}

const SYSTEM = 'system'

/**
 * Adds the id and the time, so callers give just the author, the text and the type.
 */
const write = (message: Pick<ChatMessage, 'playerId' | 'playerName' | 'message' | 'type'>): ChatMessage => ({
  id: randomId(),
  timestamp: backendNow(),
  ...message,
})

const warn = (playerName: string, message: string) =>
  write({ playerId: SYSTEM, playerName, message, type: 'warning' })

const WELCOME = {
  playerId: SYSTEM,
  playerName: 'System',
  message: 'Добро пожаловать в турнирный чат! Соблюдайте правила.',
  type: 'system',
} as const

/** The messages of a tournament's chat and what moderators have done about them. All of it lives on this screen. */
export function useChatModeration(currentPlayerId: string) {
  // Given as a function, so the welcome message isn't written anew on each render.
  const [messages, setMessages] = useState<ChatMessage[]>(() => [write(WELCOME)])
  const [statuses, setStatuses] = useState<Record<string, PlayerModerationStatus>>({})
  const [autoModEnabled, setAutoModEnabled] = useState(true)

  // Like the two helpers below, it builds on the state before it, so several changes in one event
  // don't overwrite each other.
  const add = (message: ChatMessage) => setMessages((before) => [...before, message])
  const change = (id: string, changed: (message: ChatMessage) => Partial<ChatMessage>) =>
    setMessages((before) =>
      before.map((message) => (message.id === id ? { ...message, ...changed(message) } : message)),
    )
  // Merges into what is known: a player with 2 warnings who gets muted keeps them.
  const note = (player: string, changed: (status: PlayerModerationStatus) => PlayerModerationStatus) =>
    setStatuses((before) => ({
      ...before,
      [player]: { ...before[player], ...changed(before[player] ?? {}) },
    }))

  // The earliest end comes first. With mutes ending in 1 and 5 minutes the first is picked; once
  // it is cleared, flatMap skips it and the other takes its place. Without mutes both values are
  // undefined.
  const [nextEnd, muted] =
    Object.entries(statuses)
      .flatMap(([player, { mutedUntil }]) => (mutedUntil ? [[mutedUntil, player] as const] : []))
      .sort(([one], [other]) => one - other)[0] ?? []
  // Needs the player as a dependency too: if two mutes end at the same moment, nextEnd stays equal
  // and only muted changes. An end already past gives a delay of zero or less, which fires at
  // once.
  useEffect(() => {
    if (!nextEnd || !muted) return
    const timer = setTimeout(() => {
      setStatuses((before) => ({ ...before, [muted]: { ...before[muted], mutedUntil: undefined } }))
      toast.info('Мут истёк')
    }, nextEnd - backendNow())
    return () => clearTimeout(timer)
  }, [nextEnd, muted])

  return {
    messages,
    playerStatuses: statuses,
    autoModEnabled,
    // Stores the text as it is given; auto-moderation has to be applied before this call.
    sendMessage: (message: string) =>
      add(write({ playerId: currentPlayerId, playerName: 'You', message, type: 'chat' })),
    deleteMessage: (id: string, moderationReason: string) => change(id, () => ({ moderationReason })),
    reportMessage: (id: string) => change(id, ({ reportCount = 0 }) => ({ reportCount: reportCount + 1 })),
    // Counts from now and replaces an earlier end: 300 seconds set during a running mute end 300
    // seconds from now, not after the old one.
    mutePlayer: (player: string, seconds: number) =>
      note(player, () => ({ mutedUntil: backendNow() + seconds * 1000 })),
    banPlayer(reason: string) {
      add(warn('System', `Player has been banned: ${reason}`))
      toast.success('Игрок заблокирован')
    },
    // Raises the player's count and also puts the warning into the chat as a message of its own.
    warnPlayer(player: string, reason: string) {
      note(player, ({ warningCount = 0 }) => ({ warningCount: warningCount + 1 }))
      add(warn('Модератор', `⚠️ Предупреждение: ${reason}`))
      toast.info('Предупреждение отправлено')
    },
    // Just stores the setting for the input to read; messages already in the list stay as they
    // are.
    toggleAutoMod(isOn: boolean) {
      setAutoModEnabled(isOn)
      toast.success(isOn ? 'Авто-модерация включена' : 'Авто-модерация выключена')
    },
  }
}

/**
 * Derived from the hook, so the components that take it follow any change to what it returns.
 */
export type ChatModeration = ReturnType<typeof useChatModeration>
