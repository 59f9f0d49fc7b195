import { useTranslation } from '@/core/texts/texts.ts'
import { CLUBS, counted, formatNumber, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'

const WORDS = {
  'clubs.clubsCount': CLUBS,
  'clubs.playersCount': PLAYERS,
  'clubs.tournamentsCount': TOURNAMENTS,
} as const

/** «3 игрока»; languages other than Russian have one word for every number. */
export function useCounted() {
  const { t, i18n } = useTranslation()
  return (count: number, word: keyof typeof WORDS) =>
    i18n.language === 'ru' ? counted(count, WORDS[word]) : `${formatNumber(count)} ${t(word).toLowerCase()}`
}
