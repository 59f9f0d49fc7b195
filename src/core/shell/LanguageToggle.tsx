/*
 * Shows the current language on a button that changes to the other one, with tighter spacing and a
 * smaller icon when compact.
 */
import { Button } from '@mantine/core'
import { Globe } from 'lucide-react'
import { useTranslation } from '../texts/texts.ts'
import { useOtherLanguage } from '../texts/use-other-language.ts'

/** Switches between Russian and English. */
export function LanguageToggle({ compact }: { compact?: boolean }) {
  const { i18n } = useTranslation()
  const { name, choose } = useOtherLanguage()
  // The code itself is the label: 'ru' shows as RU. Screen readers also get the other language's
  // name.
  const current = i18n.language.toUpperCase()
  return (
    <Button
      variant="subtle"
      color="gray"
      c="dimmed"
      px={compact ? 2 : 12}
      leftSection={<Globe size={compact ? 16 : 20} aria-hidden />}
      styles={{ section: { marginInlineEnd: compact ? 4 : 12 } }}
      aria-label={`${current}, ${name}`}
      onClick={choose}
    >
      {current}
    </Button>
  )
}
