import { useMediaQuery } from '@mantine/hooks'
import { type Screen, screens } from './screens.ts'

/** Whether the screen is that wide, known from the first drawing on. */
export const useScreen = (screen: Screen) =>
  useMediaQuery(screens[screen], undefined, { getInitialValueInEffect: false }) ?? false
