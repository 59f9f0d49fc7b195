import { type CSSVariablesResolver, createTheme, type MantineColorsTuple } from '@mantine/core'
import type { TouchEvent } from 'react'

/** From light to dark; the seventh is the colour itself, which buttons and badges are filled with. */
const shades = (...tuple: MantineColorsTuple) => tuple

const accent = shades(
  '#fff0ea',
  '#ffdccf',
  '#ffb79d',
  '#ff9470',
  '#ff8252',
  '#ff7643',
  '#ff6b35',
  '#e85a26',
  '#c74a1c',
  '#a33b14',
)
const live = shades(
  '#e6fbf0',
  '#c8f4dc',
  '#97eabd',
  '#63df9c',
  '#41d586',
  '#2fcb78',
  '#22c06b',
  '#17a258',
  '#0f8147',
  '#086136',
)
const warning = shades(
  '#fff7e0',
  '#ffecb8',
  '#ffdf87',
  '#ffd156',
  '#ffc633',
  '#ffbd1a',
  '#f9b208',
  '#d99a00',
  '#ad7b00',
  '#805b00',
)
const danger = shades(
  '#ffecec',
  '#ffd2d2',
  '#ffa8a8',
  '#ff8080',
  '#ff6464',
  '#fb5050',
  '#ef4444',
  '#d32f2f',
  '#ad2222',
  '#861818',
)
/** Text, quiet text, lines and surfaces of the dark theme. */
const dark = shades(
  '#f2f2f2',
  '#c9c9c9',
  '#a3a3a3',
  '#6b6b6b',
  '#3a3a3a',
  '#2a2a2a',
  '#1e1e1e',
  '#141414',
  '#0f0f0f',
  '#080808',
)

const text = '"Roboto Condensed", "Arial Narrow", system-ui, sans-serif'
const display = `"Bebas Neue", ${text}`

/**
 * The measures of every page; wall displays keep their own. The kit takes them by name (`gap="md"`), styles as
 * `var(--spacing-md)`, `var(--font-size-md)` and `var(--radius-md)`.
 */
const spacing = { xs: '0.25rem', sm: '0.5rem', md: '0.75rem', lg: '1rem', xl: '1.5rem' }
const fontSizes = { xs: '0.8rem', sm: '0.9rem', md: '1rem', lg: '1.2rem', xl: '1.6rem' }
/** For clocks and single figures that are read from afar, in the display font: `var(--figure-md)`. */
const figures = { md: '2.2rem', lg: '4rem' }
/** `md` for what is pressed or typed into, `lg` for what holds it. */
const radius = { md: '0.6rem', lg: '0.9rem' }

const named = (prefix: string, measures: Record<string, string>) =>
  Object.fromEntries(Object.entries(measures).map(([name, size]) => [`--${prefix}-${name}`, size]))

const closeButtonProps = { size: 44, iconSize: 20, 'aria-label': 'Закрыть' }
/** The cross itself, not the room around it, ends where the content does; what names the dialog ends before it. */
const head = {
  close: { marginRight: -10, outlineOffset: -2 },
  /** However long the title is, what follows stays below it. */
  header: { flex: 'none', gap: spacing.md },
  title: { fontSize: fontSizes.lg, fontWeight: 700, lineHeight: 1.3, overflowWrap: 'anywhere' },
}

/** The kit keeps an icon from its words, and a notice's from its edge, by its smallest spacing, which is smaller here. */
const besideText = { '--mantine-spacing-xs': spacing.sm }

/** The one place that knows colours, fonts and measures; a club's pages replace the accent. */
export const theme = createTheme({
  colors: { accent, live, warning, danger, dark },
  primaryColor: 'accent',
  primaryShade: 6,
  autoContrast: true,
  // Dark text on accent and red: white has a contrast of only 2.5 and 3.4 to 1 there.
  luminanceThreshold: 0.2,
  white: '#f2f2f2',
  black: '#141414',
  fontFamily: text,
  headings: { fontFamily: text, fontWeight: '700' },
  defaultRadius: 'md',
  cursorType: 'pointer',
  respectReducedMotion: true,
  spacing,
  fontSizes,
  radius: { xs: radius.md, sm: radius.md, ...radius, xl: radius.lg },
  // The widths of `screens.ts`, for all five names that the kit knows.
  breakpoints: { xs: '40em', sm: '40em', md: '64em', lg: '64em', xl: '80em' },
  components: {
    Button: { defaultProps: { size: 'md' }, styles: { section: besideText } },
    // The kit finds readable words only for a colour that is named.
    Badge: {
      defaultProps: { color: 'accent', variant: 'light' },
      styles: { root: { ...besideText, verticalAlign: 'middle' } },
    },
    ActionIcon: { defaultProps: { size: 44, variant: 'subtle', color: 'gray' } },
    InputWrapper: {
      styles: { label: { fontSize: fontSizes.sm }, description: { marginBottom: spacing.xs } },
    },
    TextInput: { defaultProps: { size: 'md' } },
    NumberInput: { defaultProps: { size: 'md' } },
    PasswordInput: {
      defaultProps: {
        size: 'md',
        rightSectionWidth: 44,
        visibilityToggleButtonProps: {
          'aria-label': 'Показать',
          // The kit would show the password to whoever scrolls from there. It takes a tap as a mouse's, too.
          onTouchEndCapture: (event: TouchEvent) => event.stopPropagation(),
        },
      },
      vars: () => ({ root: { '--psi-button-size': '44px' } }),
    },
    Textarea: { defaultProps: { size: 'md' } },
    ColorInput: { defaultProps: { size: 'md' } },
    FileInput: { defaultProps: { size: 'md' } },
    Select: { defaultProps: { size: 'md', comboboxProps: { shadow: 'md' } } },
    Switch: { defaultProps: { size: 'md' } },
    Checkbox: { defaultProps: { size: 'md', radius: '0.3rem' } },
    Pagination: { defaultProps: { 'data-stepper': true }, styles: { control: { minWidth: 44, height: 44 } } },
    Tabs: { styles: { tab: { minHeight: 44 } } },
    Menu: {
      // As large as there is room for: dozens can have one name.
      defaultProps: { middlewares: { flip: { padding: 8 }, size: { padding: 8 } } },
      styles: {
        dropdown: { overflowY: 'auto' },
        item: { minHeight: 44, fontSize: fontSizes.md },
        itemSection: besideText,
      },
    },
    Drawer: { defaultProps: { closeButtonProps, padding: 'lg' }, styles: head },
    Modal: {
      defaultProps: {
        closeButtonProps,
        padding: 'lg',
        radius: 'lg',
        centered: true,
        overlayProps: { backgroundOpacity: 0.7, blur: 2 },
      },
      styles: head,
    },
    Notification: { defaultProps: { closeButtonProps }, styles: { root: besideText } },
    // Under the dialog that its button opens: Safari takes it away only when the mouse moves.
    Tooltip: { defaultProps: { withArrow: true, openDelay: 400, zIndex: 199 } },
  },
})

/** The same names for hand-written styles: `var(--surface)`. */
export const cssVariables: CSSVariablesResolver = () => ({
  variables: {
    ...named('spacing', spacing),
    ...named('font-size', fontSizes),
    ...named('radius', radius),
    ...named('figure', figures),
    '--font-display': display,
    '--accent': 'var(--mantine-color-accent-6)',
    '--live': live[6],
    '--warning': warning[6],
    '--danger': danger[6],
  },
  light: {},
  dark: {
    '--background': dark[7],
    '--surface': dark[6],
    '--surface-raised': dark[5],
    '--line': dark[4],
    '--text': dark[0],
    '--text-quiet': dark[2],
    '--mantine-color-dimmed': dark[2],
    // The kit's own are too dark to be read, or to be told from the surface they lie on.
    '--mantine-color-placeholder': '#8c8c8c',
    '--mantine-color-error': danger[4],
    '--mantine-color-disabled': dark[5],
    // And the words of its unfilled buttons and badges so light that red looks white.
    '--mantine-color-danger-light-color': danger[3],
    '--mantine-color-danger-outline': danger[3],
    '--mantine-color-gray-light': dark[5],
    '--mantine-color-gray-light-hover': dark[4],
  },
})
