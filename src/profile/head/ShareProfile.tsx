/*
 * Turns a profile into a short text and hands it to `shareText` on a click. There are two
 * variants, an icon with four lines and a labelled button with two, and both mark a club's own
 * rating through `isOfClub`.
 */
import { ActionIcon, Button } from '@mantine/core'
import { Share2 } from 'lucide-react'
import { shareText } from '@/core/device/share-text.ts'
import { platformName } from '@/core/site/platform-name.ts'
import type { Profile } from '../use-profile.ts'

/** A club's own rating is named as on its pages. */
const isOfClub = ({ player }: Profile) => player.rating === 'club'

/** The player in a few lines, for a chat. */
export function ShareProfile({ profile }: { profile: Profile }) {
  const { player, rank, stats } = profile
  // A club rating of 1500 reads as "1500 Club RPS", any other as plain "1500".
  const rating = isOfClub(profile) ? `${stats.rating} Club RPS` : stats.rating
  const lines = [
    `🃏 ${player.name} | ${rank.name}`,
    `⭐ Рейтинг: ${rating}`,
    `🏆 Побед: ${stats.wins}/${stats.gamesPlayed}`,
    `${platformName()} Club`,
  ]
  return (
    <ActionIcon
      aria-label="Поделиться профилем"
      onClick={() => shareText(lines.join('\n'), { done: 'Скопировано в буфер обмена' })}
    >
      <Share2 size={20} />
    </ActionIcon>
  )
}

/** The same in the words of a club's page. */
export function ShareClubProfile({ profile }: { profile: Profile }) {
  const { player, rank, stats } = profile
  // Only "Club" is added here, because the line below appends "RPS" to both kinds: 1500 becomes
  // "1500 Club RPS" or "1500 RPS".
  const rating = isOfClub(profile) ? `${stats.rating} Club` : stats.rating
  const figures = `📊 Рейтинг: ${rating} RPS | 🎮 Игр: ${stats.gamesPlayed} | 🏆 Побед: ${stats.wins}`
  return (
    <Button
      variant="default"
      leftSection={<Share2 size={18} />}
      onClick={() =>
        shareText(`🃏 ${player.name} | ${rank.name}\n${figures}`, {
          title: 'Мой профиль',
          done: 'Скопировано!',
        })
      }
    >
      Поделиться
    </Button>
  )
}
