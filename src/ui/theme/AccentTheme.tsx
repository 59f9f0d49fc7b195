import {
  darken,
  defaultCssVariablesResolver,
  lighten,
  luminance,
  type MantineColorsTuple,
  MantineThemeProvider,
  mergeMantineTheme,
  useMantineTheme,
} from '@mantine/core'
import { type CSSProperties, type ReactNode, useId, useMemo } from 'react'
import { createPortal } from 'react-dom'
import { isColour } from './colour.ts'
import { cssVariables } from './theme.ts'

/** Words in a darker accent could not be read on the dark surfaces. */
const LEAST_LUMINANCE = 0.23

function shadesOf(color: string): MantineColorsTuple {
  let base = color
  while (luminance(base) < LEAST_LUMINANCE) base = lighten(base, 0.1)
  const lighter = [0.9, 0.78, 0.6, 0.4, 0.25, 0.12].map((share) => lighten(base, share))
  const darker = [0.1, 0.25, 0.4].map((share) => darken(base, share))
  return [...lighter, base, ...darker] as unknown as MantineColorsTuple
}

/**
 * Gives what is inside it the accent of its club, with the dialogs and lists that open from there. Around it,
 * and beside it for another club, nothing changes. Anything but a colour leaves the accent as it is.
 */
export function AccentTheme({ color, children }: { color?: string | null; children: ReactNode }) {
  const around = useMantineTheme()
  const id = useId()
  const own = isColour(color) ? color : undefined
  const [theme, variables] = useMemo(() => {
    const accent = own ? shadesOf(own) : around.colors.accent
    // Dialogs are drawn at the end of the page, where the colour has to be given once more.
    const overlays = { defaultProps: { target: `[data-overlays="${id}"]` } }
    const theme = { colors: { accent }, components: { Portal: overlays } }
    const merged = mergeMantineTheme(around, theme)
    const [kit, house] = [defaultCssVariablesResolver(merged), cssVariables(merged)]
    const all = { ...kit.variables, ...kit.dark, ...house.variables, ...house.dark }
    const touched = Object.entries(all).filter((entry) => /accent|primary/.test(entry.join()))
    return [theme, Object.fromEntries(touched) as CSSProperties]
  }, [own, around, id])
  return (
    <MantineThemeProvider theme={theme}>
      <div data-accent={own} style={{ display: 'contents', ...variables }}>
        {children}
      </div>
      {createPortal(<div data-accent={own} data-overlays={id} style={variables} />, document.body)}
    </MantineThemeProvider>
  )
}
