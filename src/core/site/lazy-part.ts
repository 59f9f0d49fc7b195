import { type ComponentType, lazy } from 'react'
import { insist } from '../pause.ts'

/** A part of a screen, such as its charts: its code is asked for until it comes, and the rest does without it meanwhile. */
export const lazyPart = <Props extends object = object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
) => lazy(() => insist(load))
