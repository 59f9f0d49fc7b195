import { type ReactNode, useDeferredValue } from 'react'

/** What stands below the first screen: drawn as soon as the rest can be seen. */
export const Later = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children
