import { useRootClass } from '@/ui/theme/use-root-class.ts'

/** The page behind a table lets the table's own background through. */
export const usePokerImmersive = () => useRootClass('poker-immersive')
