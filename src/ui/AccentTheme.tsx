import { darken, lighten, luminance, type MantineColorsTuple, MantineProvider } from '@mantine/core'
import { type ReactNode, useMemo } from 'react'
import { cssVariables, theme } from './theme.ts'

const HEX = /^#[0-9a-f]{6}$/i

/** A darker accent could not be read on the dark surfaces. */
const LEAST_LUMINANCE = 0.15

function shadesOf(color: string): MantineColorsTuple {
  let base = color
  while (luminance(base) < LEAST_LUMINANCE) base = lighten(base, 0.1)
  const lighter = [0.9, 0.78, 0.6, 0.4, 0.25, 0.12].map((share) => lighten(base, share))
  const darker = [0.1, 0.25, 0.4].map((share) => darken(base, share))
  return [...lighter, base, ...darker] as unknown as MantineColorsTuple
}

/** Gives the pages inside it the accent of their club; anything but a colour leaves the house's own. */
export function AccentTheme({ color, children }: { color?: string | null; children: ReactNode }) {
  const ownTheme = useMemo(
    () =>
      color && HEX.test(color) ? { ...theme, colors: { ...theme.colors, accent: shadesOf(color) } } : theme,
    [color],
  )
  return (
    <MantineProvider theme={ownTheme} cssVariablesResolver={cssVariables} forceColorScheme="dark">
      {children}
    </MantineProvider>
  )
}
