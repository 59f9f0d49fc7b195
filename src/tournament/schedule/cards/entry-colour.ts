import { luminance, useMantineTheme } from '@mantine/core'

/** For «Записаться»: the accent, deep enough for white words. On a light one, such as gold, dark words are read better. */
export function useEntryColour() {
  const { colors, luminanceThreshold } = useMantineTheme()
  return luminance(colors.accent?.[8] ?? '') < luminanceThreshold ? 'accent.8' : 'accent'
}
