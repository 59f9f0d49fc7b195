import { useMediaQuery } from '@mantine/hooks'

/** Whether the screen is as the query says, known from the first drawing on. */
export const useScreen = (query: string) =>
  useMediaQuery(query, undefined, { getInitialValueInEffect: false }) ?? false
