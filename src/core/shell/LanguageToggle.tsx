import { Button } from '@mantine/core'
import { Globe } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { chooseLanguage } from '../texts/texts.ts'

/** Switches between Russian and English, at once and for the next visit. */
export function LanguageToggle({ compact }: { compact?: boolean }) {
  const { i18n } = useTranslation()
  const next = i18n.language === 'ru' ? 'en' : 'ru'
  return (
    <Button
      variant="subtle"
      color="gray"
      c="dimmed"
      px={compact ? 2 : 12}
      leftSection={<Globe size={compact ? 16 : 20} aria-hidden />}
      styles={{ section: { marginInlineEnd: compact ? 4 : 12 } }}
      aria-label={next === 'en' ? 'Switch to English' : 'Переключить на русский'}
      onClick={() => chooseLanguage(next)}
    >
      {i18n.language.toUpperCase()}
    </Button>
  )
}
