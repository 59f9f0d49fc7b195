import type { Dispatch, SetStateAction } from 'react'

/** The ticked rows by their ids, as `useState<ReadonlySet<string>>(new Set())` gives them. */
export type Selection = readonly [ReadonlySet<string>, Dispatch<SetStateAction<ReadonlySet<string>>>]
