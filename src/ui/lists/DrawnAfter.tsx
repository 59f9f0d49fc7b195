import { type ReactNode, useDeferredValue } from 'react'

/**
 * Long lists and tables follow a moment after the rest of the screen: a press, a typed letter and the clock never wait for
 * them. What somebody types into belongs outside.
 */
export const DrawnAfter = ({ children }: { children: ReactNode }) => useDeferredValue(children)
