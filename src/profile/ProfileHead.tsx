/*
 * Draws the top of a profile from a single `Profile`: portrait, editable name, figures, rank and
 * the way to the next one. The data only flows down from the props, and nothing is loaded or kept
 * in state here. A press on the camera goes up to `onChooseAvatar`, so the caller decides how a
 * picture is picked. Sharing is handled on the spot by building a short text and giving it to the
 * clipboard helper.
 */
import { ActionIcon } from '@mantine/core'
import { Camera, Crown, Share2 } from 'lucide-react'
import { PlayerPortrait } from '@/player/ranks/PlayerPortrait.tsx'
import { RankBadge } from '@/player/ranks/RankBadge.tsx'
import { StatusProgressBar } from '@/player/ranks/StatusProgressBar.tsx'
import { copyText } from '@/ui/clipboard.ts'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/format.ts'
import { getDaysInSystem } from './form.ts'
import { NameEditor } from './NameEditor.tsx'
import classes from './ProfileHead.module.css'
import type { Profile } from './use-profile.ts'

interface ProfileHeadProps {
  profile: Profile
  /**
   * Follows the number directly, with no space between them, so a label that is a word has to
   * bring its own: the default turns 55 into `55%`.
   */
  winRateLabel?: string
  /** How far the bar stands, where that is more than the way to the next rank. */
  progress?: number
  onChooseAvatar: () => void
}

/** Who the player is: picture, name, rank and the figures that go with his name everywhere. */
export function ProfileHead({
  profile,
  winRateLabel = '%',
  progress = profile.progress,
  onChooseAvatar,
}: ProfileHeadProps) {
  // Without `next` the player stands at the top: the text turns to MAX and the bar's label changes
  // with it. The bar receives `progress` as it is, while the text rounds it, so 41.6 reads as 42%.
  const { player, stats, rank, isManual, next, winRate } = profile
  const share = () => {
    // One entry for each line of the copied text; the numbers go in plain, without `formatNumber`.
    const lines = [
      `🃏 ${player.name} | ${rank.name}`,
      `⭐ Рейтинг: ${stats.rating}`,
      `🏆 Побед: ${stats.wins}/${stats.gamesPlayed}`,
      'Tavrello Club',
    ]
    copyText(lines.join('\n'), 'Скопировано в буфер обмена')
  }
  return (
    <header className={classes.head} data-colour={rank.color}>
      <div className={classes.portrait}>
        <PlayerPortrait player={player} rank={rank} />
        <ActionIcon
          className={classes.camera}
          variant="filled"
          radius="xl"
          size={32}
          aria-label="Выбрать аватар"
          onClick={onChooseAvatar}
        >
          <Camera size={16} />
        </ActionIcon>
      </div>
      <div className={classes.about}>
        <NameEditor player={player} />
        <p className={classes.figures}>
          <b>{formatNumber(stats.rating)}</b>
          <span>{counted(stats.gamesPlayed, GAMES)}</span>
          <span>{counted(stats.wins, VICTORIES)}</span>
          <span>
            {winRate}
            {winRateLabel}
          </span>
          <span title="Дней в системе">{getDaysInSystem(player.created_at, new Date())}д</span>
        </p>
      </div>
      <ActionIcon className={classes.share} aria-label="Скопировать профиль текстом" onClick={share}>
        <Share2 size={20} />
      </ActionIcon>
      <div className={classes.rank}>
        <span>
          <RankBadge rank={rank} />
          {isManual && <Crown size={16} aria-label="Назначен вручную" />}
        </span>
        <span>{next ? `→ ${next.name} ${Math.round(progress)}%` : 'MAX ✦'}</span>
        <StatusProgressBar
          value={progress}
          color={rank.color}
          label={next ? `До статуса ${next.name}` : 'Высший статус'}
        />
      </div>
    </header>
  )
}
