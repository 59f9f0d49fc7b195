import { createElement, Fragment } from 'react'
import type { Block, ShownProfile } from './block.ts'

/** Their order never changes, so that none of them needs a key. */
export const Blocks = ({ blocks, shown }: { blocks: readonly Block[]; shown: ShownProfile }) =>
  createElement(Fragment, null, ...blocks.map((block) => block(shown)))
